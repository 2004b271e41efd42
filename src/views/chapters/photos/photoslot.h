// The place of one photograph on a page: its picture, a row of small buttons, and its caption.
#pragma once

#include <QWidget>

class LineEdit;
class PictureBox;
class QHBoxLayout;
class QLabel;
class QToolButton;

class PhotoSlot : public QWidget {
    Q_OBJECT
public:
    explicit PhotoSlot(int number);

    PictureBox *const picture;
    LineEdit *const caption;
    QToolButton *addButton();

    void showPhoto(const QString &path, const QString &text);
    // An empty place can't be used.
    void showNothing();

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    QLabel *const notice; // in place of the picture
    QHBoxLayout *const buttons;
    QString shownPath;
};
