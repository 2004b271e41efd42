#include "chapters/photoimport.h"

#include "foundation/files.h"
#include "foundation/parallel.h"
#include "foundation/picture.h"
#include "foundation/user.h"
#include "foundation/writetogether.h"

#include <QDateTime>
#include <QDir>

static constexpr int reducedSide = 800;
static constexpr int mostAtOnce = 4; // a PNG takes four bytes a pixel while it is read
static constexpr int mostNamesakes = 998;

PhotoImport::PhotoImport(const PhotoPlace &place, quint32 firstNumber, int room)
    : place(place)
    , firstNumber(firstNumber)
    , room(room)
{
}

// ---- names in the archive

// With the dot; empty when the name has none.
static QString extensionOf(const QString &name)
{
    const qsizetype dot = name.lastIndexOf('.');
    return dot > 0 ? name.mid(dot) : QString();
}

// The name with an addition before its extension, as a list can hold it.
static QString storableName(const QString &name, const QString &addition = {})
{
    constexpr int longest = decltype(FotoDoc1::arch_fname)::maxLength;
    const QString extension = extensionOf(name), ending = cutText(addition + extension, longest / 2);
    const QString fitting = cutText(name.chopped(extension.size()), longest - ending.size()) + ending;
    return storedFileName(fitting).isEmpty() ? storableName('_' + name, addition) : fitting;
}

QString PhotoImport::inArchive(const QString &name) const
{
    return existingPath(place.archive() + '/' + name);
}

bool PhotoImport::isTaken(const QString &name) const
{
    return added.contains(name, Qt::CaseInsensitive) || QFile::exists(inArchive(name));
}

// "DSC01.001.jpg" for "DSC01.jpg"; empty when all numbers are taken.
QString PhotoImport::freeArchiveName(const QString &name) const
{
    for (int number = 1; number <= mostNamesakes; ++number)
        if (QString free = storableName(name, QString::asprintf(".%03d", number)); !isTaken(free))
            return free;
    return {};
}

static bool haveSameContent(const QString &a, const QString &b)
{
    QFile one(a), other(b);
    if (one.size() != other.size() || !one.open(QIODevice::ReadOnly) || !other.open(QIODevice::ReadOnly))
        return false;
    constexpr qint64 piece = 1 << 20;
    while (!one.atEnd())
        if (one.read(piece) != other.read(piece))
            return false;
    return true;
}

// A program that was killed before it saved the list has left the original behind. One of that name that was just added
// takes its place.
bool PhotoImport::isForgotten(const QString &path, const QString &name) const
{
    return !added.contains(name, Qt::CaseInsensitive) && haveSameContent(path, inArchive(name))
           && !isOriginalListed(place.folder, name);
}

// Empty when the file is not to be taken.
QString PhotoImport::chooseArchiveName(const QString &path) const
{
    QString name = storableName(ExtractFileName(path));
    if (!isTaken(name) || isForgotten(path, name))
        return name;
    const QString question =
        "Soubor  %1  už je ve fotodokumentaci uložen.\r\n\r\nPřepsat ?\r\n\r\nANO - původní soubor "
        "se přepíše\r\nNE   - soubor se vloží pod novým názvem (původní se zachová)\r\nZrušit - "
        "soubor se do fotodokumentace nevloží";
    const user::Answer answer = user::show({.text = question.arg(name),
                                            .caption = photosCaption,
                                            .icon = user::Icon::Warning,
                                            .buttons = user::Buttons::YesNoCancel,
                                            .proposesNo = true});
    return answer == user::Answer::Yes ? name : answer == user::Answer::No ? freeArchiveName(name) : QString();
}

// ---- the files

static bool saveShrunk(const QImage &picture, const QString &path, int maxSide)
{
    QString error;
    if (SaveImageAsJpeg(picture, path, maxSide, 0, &error) == 0)
        return true;
    reportUnwritten(path, error);
    return false;
}

void PhotoImport::addReduced(const QImage &picture, const QString &original)
{
    const quint32 number = firstNumber + quint32(made.size());
    const QString name = place.photoName(number);
    if (saveShrunk(picture, place.folder + '/' + name, reducedSide))
        made.push_back({.idx = number, .arch_fname = original, .foto_fname = name});
}

void PhotoImport::addFile(const QString &path, const QImage &reduced)
{
    if (reduced.isNull()) {
        refused += QDir::toNativeSeparators(path);
        return;
    }
    const QString name = chooseArchiveName(path);
    if (name.isEmpty() || !CopyFileChecked(path, inArchive(name), false))
        return;
    added += name;
    addReduced(reduced, name);
    if (isCutOff(path))
        incomplete += QDir::toNativeSeparators(path);
}

void PhotoImport::addFiles(const QStringList &paths, Progress2 &progress)
{
    if (CreateFolderPathChecked(place.archive()) != 0)
        return;
    progress.SetLine1("Vkládám fotografie ...");
    progress.setRange(0, std::min(int(paths.size()), room));
    const auto left = [this] { return room - int(made.size()); };
    WriteTogether together;
    for (qsizetype next = 0; next < paths.size() && left() > 0 && !progress.aborted();) {
        const QStringList batch = paths.mid(next, std::min(left(), mostAtOnce));
        next += batch.size();
        std::vector<QImage> reduced(std::size_t(batch.size()));
        inParallel(reduced.size(), [&](std::size_t i) { reduced[i] = loadPicture(batch[qsizetype(i)], reducedSide); });
        for (qsizetype i = 0; i < batch.size() && !progress.aborted(); ++i) {
            addFile(batch[i], reduced[std::size_t(i)]);
            progress.setPosition(0, int(made.size()));
        }
    }
    if (QString error; !together.finish(&error)) {
        reportUnwritten(place.folder, error);
        made.clear();
    }
}

void PhotoImport::addClip(const QImage &picture)
{
    if (CreateFolderPathChecked(place.archive()) != 0)
        return;
    QString name = QString("CLIP_%1.jpg").arg(QDateTime::currentSecsSinceEpoch());
    if (isTaken(name))
        name = freeArchiveName(name);
    if (saveShrunk(picture, inArchive(name), 0))
        addReduced(picture, name);
}

static void tellOf(const QStringList &files, const QString &problem)
{
    constexpr int mostNames = 12;
    if (!files.isEmpty())
        user::error(problem + "\r\n\r\n" + files.mid(0, mostNames).join("\r\n")
                        + (files.size() > mostNames ? "\r\n..." : ""),
                    photosCaption);
}

void PhotoImport::tellOfProblems() const
{
    tellOf(refused, "Tyto soubory nejsou obrázky nebo je nelze načíst, do fotodokumentace se nevložily:");
    tellOf(incomplete, "Tyto soubory nejsou celé, část fotografie může chybět. Zkontrolujte je a případně zkopírujte "
                       "a vložte znovu:");
}
