// One photograph of a comparable, with the buttons that put it in, turn it and delete it.
#pragma once

#include <QWidget>

#include <vector>

class PictureBox;
class QToolButton;

class ComparablePhoto : public QWidget {
    Q_OBJECT
public:
    // The index is that of AnalyzaList::GetPhotoPath.
    ComparablePhoto(int index, const QSize &pictureSize);

    // The file that is shown, if it exists, and that a new picture goes into.
    void setPath(const QString &path);

private:
    void enableButtons();

    PictureBox *const picture;
    std::vector<std::pair<QToolButton *, QString>> needPicture; // with their tips
};
