// Shows a picture file, as large as its place allows. The user may put another picture there, which is always kept
// as JPEG.
#pragma once

#include <QPixmap>
#include <QWidget>

// The files that are offered wherever the user puts a picture in.
constexpr const char *pictureFileFilter = "Obrázky (*.BMP *.JPG *.JPEG *.PNG)";
// The clipboard's picture once the user has agreed to it; an empty one when there is none, which he is told.
QImage askForClipboardPicture();

class PictureBox : public QWidget {
    Q_OBJECT
public:
    explicit PictureBox(QWidget *parent = nullptr);
    void setAlignment(Qt::Alignment place) { alignment = place; }

    // Shows this file from now on; false when there is none that can be read.
    bool LoadImageFile(const QString &path);
    bool Reload();
    void Clear();
    bool isEmpty() const { return picture.isNull(); }
    QSize pictureSize() const { return picture.size(); }

    // The following store a picture of at most maxSide pixels each way in the box's file. What fails is told.
    bool ChooseFile(int maxSide);
    bool takeFile(const QString &file, int maxSide);
    // 0 when the picture was stored, -1 when there was none or the user didn't want it.
    int PasteFromClipboard(int maxSide);
    // Turns the picture in its file, clockwise.
    void rotate(int degrees);
    // Asks, then deletes the file.
    void DeletePicture();

    QSize sizeHint() const override { return {240, 180}; }

signals:
    void changed(); // by the user

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    int store(const QImage &image, int maxSide);

    Qt::Alignment alignment = Qt::AlignCenter;
    QString path;
    QPixmap picture;
    QPixmap fitted; // as large as it is painted
};
