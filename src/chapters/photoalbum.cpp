#include "chapters/photoalbum.h"

#include "chapters/photoimport.h"
#include "foundation/files.h"
#include "foundation/heldfolder.h"
#include "foundation/notices.h"
#include "foundation/picture.h"
#include "foundation/user.h"
#include "valuation/open/openvaluation.h"
#include "valuation/protocols.h"

#include <QDir>

#include <map>

// By the paths of their files.
static std::map<QString, std::shared_ptr<PhotoAlbum>> albums;

QString protocolPhotoFolder(const PosudekData &valuation, quint32 protocol)
{
    return protocolFolder(protocol, valuation.folders.protokoly) + "/FOTO";
}

QImage loadPhotoChecked(const QString &path)
{
    QImage picture = loadPicture(path);
    if (picture.isNull())
        user::error(
            ("Soubor fotografie chybí nebo ho nelze načíst.\r\n\r\n" + QDir::toNativeSeparators(path)).trimmed(),
            photosCaption);
    return picture;
}

bool savePhotoChecked(const QImage &picture, const QString &path)
{
    QString error;
    if (SaveCImageAsJpeg(picture, path, &error) == 0)
        return true;
    reportUnwritten(path, error);
    return false;
}

// ---- the list

std::shared_ptr<PhotoAlbum> PhotoAlbum::open(const PhotoPlace &place)
{
    std::shared_ptr<PhotoAlbum> &known = albums[place.listPath()];
    if (!known)
        known = std::make_shared<PhotoAlbum>(place);
    std::shared_ptr<PhotoAlbum> album = known;
    if (album->save())
        album->load();
    return album;
}

void PhotoAlbum::addChanged(const PosudekData &valuation, ChangedFiles &files)
{
    for (const auto &[path, album] : albums) {
        // A protocol is deleted with its folder; that is not the same as a disk that is away.
        if (album->list.changed && !FileExists(album->place.folder) && FileExists(valuation.folders.root))
            album->list.changed = false;
        files.add(album->list, path);
    }
}

void PhotoAlbum::forgetAll()
{
    albums.clear();
}

void PhotoAlbum::followBuildings(const PosudekData &valuation)
{
    const LoadedSheets &sheets = *valuation.sheets;
    for (const QString &name : fileNames(valuation.folders.foto, "*.xml")) {
        const quint64 id = QFileInfo(name).baseName().toULongLong();
        const auto whole = id && !sheets.FindNemByIdKN(0, id) ? sheets.findWholeOf(id) : std::nullopt;
        if (!whole)
            continue;
        const QString former = PhotoPlace::property(valuation.folders.foto, id).listPath();
        const QString list = PhotoPlace::property(valuation.folders.foto, idOf(whole->property)).listPath();
        const auto album = albums.find(former);
        const bool isSaved = album == albums.end() || album->second->save();
        if (isSaved && QFile::rename(former, list)) { // never over another list
            tellWritten(list);
            albums.erase(former);
        }
    }
}

void PhotoAlbum::load()
{
    const bool isUnreadable = loadOwnFile(list, place.listPath()) == FileForeign;
    nextNumber = list.GetNextNumber();
    if (!isUnreadable)
        return;
    // Its photographs are still there, and new ones must not take their names.
    for (const QString &name : fileNames(place.folder, place.name + "_*.jpg"))
        nextNumber = std::max(nextNumber, name.section('_', 1, 1).section('.', 0, 0).toUInt() + 1);
    user::error("Seznam fotografií nelze přečíst:\r\n\r\n" + QDir::toNativeSeparators(place.listPath()), photosCaption);
}

bool PhotoAlbum::save()
{
    return saveIfChanged(list, place.listPath());
}

void PhotoAlbum::setCaption(int index, const QString &text)
{
    list.FotoSeznam[std::size_t(index)].text = text;
    list.changed = true;
}

void PhotoAlbum::setMarkedCopy(int index, const QString &fileName)
{
    list.FotoSeznam[std::size_t(index)].mark_fname = fileName;
    list.changed = true;
    save();
}

// ---- the photographs

void PhotoAlbum::append(const std::vector<FotoDoc1> &photos)
{
    for (const FotoDoc1 &photo : photos) {
        list.FotoSeznam.push_back(photo);
        list.changed = true;
        nextNumber = photo.idx + 1;
    }
    save();
}

void PhotoAlbum::insertFiles(const QStringList &paths)
{
    if (paths.isEmpty() || room() == 0)
        return;
    const notices::Hold quiet; // a view that refreshes would load the list anew
    PhotoImport import(place, nextNumber, room());
    runJob({.title = photosCaption, .bars = {JobWindow::Normal, JobWindow::Hidden}, .abortButton = "Přerušit"},
           [&](Progress2 &progress) { import.addFiles(paths, progress); });
    append(import.photos());
    import.tellOfProblems();
}

void PhotoAlbum::insertClip(const QImage &picture)
{
    if (picture.isNull() || room() == 0)
        return;
    PhotoImport import(place, nextNumber, room());
    import.addClip(picture);
    append(import.photos());
}

void PhotoAlbum::turn(int index, Turn turn) const
{
    const QString path = picturePath(index);
    if (const QImage picture = loadPhotoChecked(path); !picture.isNull())
        savePhotoChecked(picture.transformed(QTransform().rotate(turn)), path);
}

static qsizetype countOf(const QString &original, const FotoDoc &photos)
{
    return std::ranges::count_if(photos.FotoSeznam, [&](const FotoDoc1 &photo) {
        return photo.arch_fname->compare(original, Qt::CaseInsensitive) == 0;
    });
}

bool isOriginalListed(const QString &folder, const QString &original, const QString &exceptIn)
{
    return std::ranges::any_of(fileNames(folder, "*.xml"), [&](const QString &name) {
        const QString path = folder + '/' + name;
        FotoDoc photos;
        // A list that can't be read may name it, too.
        return path != exceptIn && (loadOwnFile(photos, path) == FileForeign || countOf(original, photos));
    });
}

bool PhotoAlbum::isOriginalShared(int index) const
{
    const QString original = photo(index).arch_fname;
    if (countOf(original, list) > 1)
        return true;
    for (const auto &[path, album] : albums) // one of them may not have been written
        if (album.get() != this && album->place.folder == place.folder && album->list.changed
            && countOf(original, album->list))
            return true;
    return isOriginalListed(place.folder, original, place.listPath());
}

void PhotoAlbum::remove(int index)
{
    const notices::Hold quiet;
    const FotoDoc1 removed = photo(index);
    const bool isShared = isOriginalShared(index);
    const QString fate = isShared ? "zůstane uložen, používá ho i jiná fotografie."
                                  : "bude přesunut do koše.\r\n(na síťovém disku nemusí koš správně fungovat)";
    const QString question = "Vymazat fotografii (%1) z fotodokumentace ?\r\n\r\n Originál   ARCHIV\\%2\r\n%3";
    if (!user::confirm(question.arg(QString::number(index + 1), removed.arch_fname, fate), "Vymazat fotografii",
                       user::Icon::Warning))
        return;

    // The files stay for as long as the list on the disk names them.
    const FotoDoc before = list;
    list.FotoSeznam.erase(list.FotoSeznam.begin() + index);
    list.changed = true;
    if (!save()) {
        list = before;
        return;
    }
    for (const QString &name : {*removed.foto_fname, *removed.mark_fname})
        if (!name.isEmpty())
            QFile::remove(existingPath(place.folder + '/' + name));
    if (!isShared && !removed.arch_fname.isEmpty())
        MoveToRecycleBin(existingPath(place.archive() + '/' + *removed.arch_fname));
}
