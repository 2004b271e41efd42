// The pictures of the advert that is being read. They lie in a temporary folder that nobody else may read, under names
// that owe nothing to the advert, and go with this object.
#pragma once

#include <QStringList>
#include <QTemporaryDir>

#include <atomic>

class AnalyzaList;
class QUuid;

class ListingPictures {
public:
    // In place of those before. Waits until each has come or failed; only http and https are spoken.
    void DownloadPictures(const QStringList &addresses, const std::atomic<int> &stop);
    void clear();

    // Empty when it didn't come.
    const QString &mainFile() const { return main; }
    // The others that came.
    const QStringList &galleryFiles() const { return gallery; }

    // Makes them the photographs of that comparable. One that can't be written is left out.
    void storeIn(const AnalyzaList &list, const QUuid &id) const;

private:
    QString DownloadListingPicture(const QString &address, std::size_t number, const std::atomic<int> &stop) const;

    QTemporaryDir folder;
    QString main;
    QStringList gallery;
};
