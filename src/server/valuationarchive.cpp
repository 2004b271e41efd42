#include "server/valuationarchive.h"

#include "foundation/failure.h"
#include "foundation/files.h"
#include "foundation/job.h"
#include "foundation/zip.h"
#include "platform/platform.h"

#include <QDir>

QString valuationArchiveName(const QString &valuationFolder, PhotoArchive photos)
{
    return (photos == PhotoArchive::LeftOut ? "NF_" : "") + ExtractFileName(valuationFolder) + ".zip";
}

int ZipValuation(const QString &valuationFolder, PhotoArchive photos, const QString &archive, Progress2 &job,
                 QString *error, const QStringList &links)
{
    constexpr int notBegun = -2, notWritten = -3;
    if (const int code = CreateFolderPath(QFileInfo(archive).path()); code != 0)
        return fail(error, platform::errorText(code), notBegun);
    if (!QFileInfo(valuationFolder).isReadable()) // renamed, or its disk is away
        return fail(error, "Složku ocenění nelze číst:\r\n" + QDir::toNativeSeparators(valuationFolder), notWritten);
    const QString name = ExtractFileName(valuationFolder);
    QStringList leftOut = {"lock.txt", "EXPORT/PrehledNemovitosti.*", "EXPORT/*.zip"};
    for (const PhotoArchive kind : {PhotoArchive::Packed, PhotoArchive::LeftOut}) { // the user may have put them here
        const QString own = valuationArchiveName(valuationFolder, kind);
        leftOut += {own, "*/" + own};
    }
    if (photos == PhotoArchive::LeftOut)
        leftOut += "FOTO/ARCHIV/*";
    if (packFiles(archive, folderEntries(valuationFolder, name, leftOut, links), error, &job))
        return 0;
    return job.aborted() ? int(Progress2::Aborted) : notWritten;
}
