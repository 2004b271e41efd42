// The form of one comparable: its data, its price with the adjustments, its photographs and maps. It writes into the list
// at each keystroke, and leaves saving and telling others to its owner.
#pragma once

#include "analysis/comparablelist.h"
#include "toolkit/forms/formview.h"

class ComparablePhoto;
class FormMap;

class ComparablePanel : public MyFormView {
    Q_OBJECT
public:
    explicit ComparablePanel(AnalyzaList &list);

    // Shows that comparable as it is now; none for a null id.
    void showComparable(const QUuid &id);
    // Null while none is shown.
    AnalyzaItem *item() const { return list.find(shownId); }
    // Puts the keyboard into its name.
    void beginTyping();

signals:
    void edited(bool repriced); // whether its adjusted unit price has changed
    void categoryChanged();

private:
    struct MapKind;

    void addDescription();
    void addPrice();
    void addAdjustments();
    void addNotes();
    void addFurtherPhotos();
    void addMaps();
    void addMap(const MapKind &kind);
    FormItem &addPhoto(int index, const QSize &size);

    void OnDataChanged(int id) override;
    void showStates();
    void OnCategoryMenu();
    void OnObec();

    AnalyzaList &list;
    QUuid shownId;
    std::vector<ComparablePhoto *> photos;
    std::vector<FormMap *> maps;
};
