// Puts marks on a photograph: the user chooses an arrow or the dot, and clicks the spot that it is to point at.
#pragma once

#include "chapters/photomarks.h"
#include "toolkit/forms/dialog.h"

class MarkCanvas;
class PhotoAlbum;
class QButtonGroup;

class FotoEditDlg : public MyDialog {
    Q_OBJECT
public:
    explicit FotoEditDlg(MarkedPhoto &photo, QWidget *parent = nullptr);

protected:
    void OnDataChanged(int id) override;

private:
    QWidget *createShapes();
    void stampAt(const QPoint &point);
    void showState();
    std::optional<PhotoMark> chosenMark() const;

    MarkedPhoto &photo;
    MarkCanvas *const canvas;
    QButtonGroup *const shapes;
};

// Runs the dialog for a photograph of the list. The marks are kept however it is closed.
void editPhotoMarks(PhotoAlbum &album, int index, QWidget *parent);
