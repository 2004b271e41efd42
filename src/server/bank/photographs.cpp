#include "chapters/photoalbum.h"
#include "foundation/picture.h"
#include "server/bank/sections.h"

// A photograph without its file leaves its place empty.
void writePhotographs(XmlNode document, const BankSource &source)
{
    constexpr int maxHeight = 300;
    static constexpr std::array tags = {"Foto1", "Foto2"};
    const PhotoPlace place = PhotoPlace::introduction(source.valuation.folders.foto);
    FotoDoc photos;
    loadOwnFile(photos, place.listPath());
    for (std::size_t i = 0; i < std::min(tags.size(), photos.FotoSeznam.size()); ++i) {
        const QString path = photos.FotoSeznam[i].GetImagePath(place.folder);
        const QByteArray jpeg = path.isEmpty() ? QByteArray() : toJpeg(loadPicture(path), 0, maxHeight);
        if (!jpeg.isEmpty())
            document.add(tags[i], QString::fromLatin1(jpeg.toBase64()));
    }
}
