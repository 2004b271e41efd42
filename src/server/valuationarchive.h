// A whole valuation in a zip archive, which gives its folder back wherever it is unpacked.
#pragma once

#include <QStringList>

class Progress2;

enum class PhotoArchive { Packed, LeftOut };

// "1710000000_2026-12-3_Byt_2kk.zip", after the valuation's folder; "NF_" stands before it without the photo archive.
QString valuationArchiveName(const QString &valuationFolder, PhotoArchive photos);

// Packs the folder as it lies on the disk, but for its lock and what was exported. 0; −2: the archive can't be begun;
// −3: it can't be written, and error may tell why; Progress2::Aborted. An older one stays until the new one is complete.
// The links that are named stay behind.
int ZipValuation(const QString &valuationFolder, PhotoArchive photos, const QString &archive, Progress2 &job,
                 QString *error = nullptr, const QStringList &links = {});
