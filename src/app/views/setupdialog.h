// Where the program keeps its data: six folders, each in one of up to three places.
#pragma once

#include "foundation/text.h"
#include "toolkit/forms/dialog.h"

#include <array>

struct Master_Cfg;

class SetupDlg : public MyDialog {
    Q_OBJECT
public:
    // When folders with the user's data are away, the program can't go on: what is saved holds from its next start on, which
    // makes them anew.
    enum Occasion { AnyTime, FoldersAway };
    explicit SetupDlg(QWidget *parent = nullptr, Occasion occasion = AnyTime);

    // Before the folders are set for the first time the dialog can't be left without saving.
    void reject() override;

protected:
    void OnDataChanged(int id) override;

private:
    static constexpr int folderCount = 6;

    bool addWarnings();
    void addExplanation();
    void addFolder(int index);
    void lockSharedFolders();
    void showFolder(int index, int place);
    void browse(int index);
    void save();
    bool holdsForAll() const;
    bool saveShared();
    bool saveMaster(const Master_Cfg &changed) const;
    bool saveOwn();
    QStringList madeAnew() const;
    QString question() const;

    const Occasion occasion;
    std::array<int, folderCount> choices;
    std::array<Text<256>, folderCount> ownFolders;
    bool isReadOnly;            // the folders that everybody shares
    const bool isAdministrator; // who decides whether they are
    bool isForAll;
};
