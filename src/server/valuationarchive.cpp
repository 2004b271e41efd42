#include "server/valuationarchive.h"

#include "foundation/files.h"
#include "foundation/job.h"
#include "foundation/zip.h"

#include <QFileInfo>

QString valuationArchiveName(const QString &valuationFolder, PhotoArchive photos)
{
    return (photos == PhotoArchive::LeftOut ? "NF_" : "") + ExtractFileName(valuationFolder) + ".zip";
}

int ZipValuation(const QString &valuationFolder, PhotoArchive photos, const QString &archive, Progress2 &job,
                 QString *error)
{
    constexpr int notBegun = -2, notWritten = -3;
    if (CreateFolderPath(QFileInfo(archive).path()) != 0)
        return notBegun;
    const QString name = ExtractFileName(valuationFolder);
    // Its own archives may lie in it, too.
    QStringList leftOut = {"lock.txt", "EXPORT/PrehledNemovitosti.*", "EXPORT/*.zip", '*' + name + ".zip"};
    if (photos == PhotoArchive::LeftOut)
        leftOut += "FOTO/ARCHIV/*";
    if (packFiles(archive, folderEntries(valuationFolder, name, leftOut), error, &job))
        return 0;
    return job.aborted() ? int(Progress2::Aborted) : notWritten;
}
