#include "toolkit/forms/picturebox.h"

#include "foundation/files.h"
#include "foundation/picture.h"
#include "foundation/user.h"
#include "toolkit/forms/browse.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QPainter>
#include <QStyle>

PictureBox::PictureBox(QWidget *parent)
    : QWidget(parent)
{
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
}

bool PictureBox::LoadImageFile(const QString &file)
{
    path = file;
    return Reload();
}

bool PictureBox::Reload()
{
    picture = path.isEmpty() ? QPixmap() : QPixmap::fromImage(loadPicture(path));
    fitted = {};
    update();
    return !picture.isNull();
}

void PictureBox::Clear()
{
    LoadImageFile({});
}

int PictureBox::store(const QImage &image, int maxSide)
{
    QString error;
    const int result = SaveImageAsJpeg(image, path, maxSide, 0, &error);
    if (result != 0)
        reportUnwritten(path, error);
    Reload();
    emit changed();
    return result;
}

bool PictureBox::ChooseFile(int maxSide)
{
    const QString file = BrowseForFile(this, {"Obrázek k nemovitosti", pictureFileFilter});
    return !file.isEmpty() && takeFile(file, maxSide);
}

bool PictureBox::takeFile(const QString &file, int maxSide)
{
    const QImage image = loadPicture(file);
    if (image.isNull()) {
        user::error(QString("Obrázek nelze načíst.\r\n\r\n%1").arg(file), "Obrázek k nemovitosti");
        return false;
    }
    return store(image, maxSide) == 0;
}

QImage askForClipboardPicture()
{
    const QImage image = QGuiApplication::clipboard()->image();
    if (image.isNull()) {
        user::tell("Schránka neobsahuje žádný obrázek.", "Schránka");
        return {};
    }
    return user::confirm("Vložit obrázek ze schránky ?", "Schránka") ? image : QImage();
}

int PictureBox::PasteFromClipboard(int maxSide)
{
    const QImage image = askForClipboardPicture();
    return image.isNull() ? -1 : store(image, maxSide);
}

void PictureBox::rotate(int degrees)
{
    if (const QImage image = loadPicture(path); !image.isNull())
        store(image.transformed(QTransform().rotate(degrees)), 0);
}

void PictureBox::DeletePicture()
{
    if (!FileExists(path) || !user::confirm("Vymazat fotografii nemovitosti ?", "Fotografie", user::Icon::Warning))
        return;
    DeleteFileChecked(path);
    Reload();
    emit changed();
}

void PictureBox::paintEvent(QPaintEvent *)
{
    if (picture.isNull())
        return;
    const qreal scale = devicePixelRatioF();
    const QSize size = picture.size().scaled(this->size() * scale, Qt::KeepAspectRatio);
    if (fitted.size() != size) {
        fitted = picture.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
        fitted.setDevicePixelRatio(scale);
    }
    const QSize shown = (QSizeF(size) / scale).toSize();
    QPainter(this).drawPixmap(QStyle::alignedRect(layoutDirection(), alignment, shown, rect()).topLeft(), fitted);
}
