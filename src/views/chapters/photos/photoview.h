// The photographs of the selected property, of the title page, or of a protocol, laid out as the report's pages:
//
//     new FotoDoc_View(FotoDoc_View::ProtocolPhotos, protocol.Poradi);
//
// The view makes the folders that it needs, and its list is saved when it is left and with the valuation.
#pragma once

#include "chapters/photoalbum.h"
#include "toolkit/forms/formview.h"
#include "toolkit/frame/documentview.h"

class PhotoSlot;

class FotoDoc_View : public MyFormView, public DocumentView {
    Q_OBJECT
public:
    enum Mode { PropertyPhotos, Introduction, ProtocolIntroduction, ProtocolPhotos };
    // The last two modes need the number of their protocol.
    explicit FotoDoc_View(Mode mode, quint32 protocol = 0, QWidget *parent = nullptr);

    void refresh() override;
    void OnActivateView(bool active) override;

protected:
    void closeEvent(QCloseEvent *event) override;

private:
    void addInsertButtons();
    void addPage(int first, int count);
    PhotoSlot *createSlot(int index);

    std::optional<PhotoPlace> presentPlace() const;
    void showPhotos();
    void save();
    void change(const std::function<void(PhotoAlbum &)> &action);

    void clipScreen();

    const Mode mode;
    const quint32 protocol;
    std::shared_ptr<PhotoAlbum> album; // null while no property is selected
    std::vector<PhotoSlot *> photoSlots;
    FormRange inserting;
};
