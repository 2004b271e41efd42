#include "reports/photos.h"

#include "foundation/xmldata.h"

QList<Figure> photoFigures(const PhotoPlace &place)
{
    FotoDoc list;
    QList<Figure> figures;
    if (loadOwnFile(list, place.listPath()) == FileForeign)
        figures += pictureFigure("Seznam fotografií", place.listPath()); // told as a picture that is missing
    for (const FotoDoc1 &photo : list.FotoSeznam) {
        const QString path = photo.GetImagePath(place.folder);
        figures += pictureFigure(photo.text, path.isEmpty() ? place.folder + '/' + *photo.foto_fname : path);
    }
    return figures;
}
