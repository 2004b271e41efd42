#include "documents/word/picture.h"

#include "foundation/files.h"
#include "foundation/picture.h"

#include <QBuffer>
#include <QImageReader>

std::optional<Picture> Picture::read(const QString &path)
{
    Picture picture;
    const QImage image = loadPicture(path);
    if (image.isNull() || ReadFileBytes(path, picture.bytes) != 0)
        return {};
    picture.pixels = image.size();
    // Most pictures that name no resolution, or a nonsensical one, were made for a screen.
    const double perMetre = image.dotsPerMeterX();
    picture.dotsPerCentimetre = perMetre > 1000 ? perMetre / 100 : 96 / 2.54;

    QBuffer buffer(&picture.bytes);
    QImageReader reader(&buffer);
    QByteArray format = reader.format();
    const bool isUpright = reader.transformation() == QImageIOHandler::TransformationNone;
    static const QList<QByteArray> known = {"png", "jpeg", "gif", "bmp"};
    if (!known.contains(format) || !isUpright) {
        if (format != "jpeg")
            format = "png";
        buffer.close();
        picture.bytes.clear();
        buffer.open(QIODevice::WriteOnly);
        image.save(&buffer, format.constData(), format == "jpeg" ? 90 : -1);
    }
    picture.extension = format;
    picture.contentType = "image/" + picture.extension;
    return picture;
}

QSizeF Picture::fitted(double width, double height) const
{
    return pixels.scaled(width, height, Qt::KeepAspectRatio);
}

void addPicture(pugi::xml_node run, const Picture &picture, QSizeF centimetres, const QString &relation, int id)
{
    constexpr double unitsPerCentimetre = 360000;
    const QString drawing =
        QString("<w:drawing xmlns:w=\"http://schemas.openxmlformats.org/wordprocessingml/2006/main\">"
                "<wp:inline xmlns:wp=\"http://schemas.openxmlformats.org/drawingml/2006/wordprocessingDrawing\""
                " distT=\"0\" distB=\"0\" distL=\"0\" distR=\"0\">"
                "<wp:extent cx=\"%1\" cy=\"%2\"/><wp:docPr id=\"%3\" name=\"Obrázek %3\"/>"
                "<wp:cNvGraphicFramePr><a:graphicFrameLocks"
                " xmlns:a=\"http://schemas.openxmlformats.org/drawingml/2006/main\" noChangeAspect=\"1\"/>"
                "</wp:cNvGraphicFramePr>"
                "<a:graphic xmlns:a=\"http://schemas.openxmlformats.org/drawingml/2006/main\">"
                "<a:graphicData uri=\"http://schemas.openxmlformats.org/drawingml/2006/picture\">"
                "<pic:pic xmlns:pic=\"http://schemas.openxmlformats.org/drawingml/2006/picture\">"
                "<pic:nvPicPr><pic:cNvPr id=\"%3\" name=\"image.%5\"/><pic:cNvPicPr/></pic:nvPicPr>"
                "<pic:blipFill><a:blip"
                " xmlns:r=\"http://schemas.openxmlformats.org/officeDocument/2006/relationships\" r:embed=\"%4\"/>"
                "<a:stretch><a:fillRect/></a:stretch></pic:blipFill>"
                "<pic:spPr><a:xfrm><a:off x=\"0\" y=\"0\"/><a:ext cx=\"%1\" cy=\"%2\"/></a:xfrm>"
                "<a:prstGeom prst=\"rect\"><a:avLst/></a:prstGeom></pic:spPr>"
                "</pic:pic></a:graphicData></a:graphic></wp:inline></w:drawing>")
            .arg(qRound64(centimetres.width() * unitsPerCentimetre))
            .arg(qRound64(centimetres.height() * unitsPerCentimetre))
            .arg(id)
            .arg(relation, picture.extension);
    const QByteArray text = drawing.toUtf8();
    run.append_buffer(text.constData(), size_t(text.size()));
}
