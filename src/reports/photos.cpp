#include "reports/photos.h"

#include "foundation/xmldata.h"

QList<Figure> photoFigures(const PhotoPlace &place)
{
    FotoDoc list;
    loadOwnFile(list, place.listPath());
    QList<Figure> figures;
    for (const FotoDoc1 &photo : list.FotoSeznam) {
        const QString path = photo.GetImagePath(place.folder);
        figures += pictureFigure(photo.text, path.isEmpty() ? place.folder + '/' + *photo.foto_fname : path);
    }
    return figures;
}
