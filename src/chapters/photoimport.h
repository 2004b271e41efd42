// Makes the files of new photographs: the original in the archive, and the reduced picture. It touches no list, so it
// can work in a job.
#pragma once

#include "chapters/photoalbum.h"
#include "foundation/job.h"

// Of all messages about photographs.
constexpr const char *photosCaption = "Fotodokumentace";

class PhotoImport {
public:
    // For at most so many photographs, numbered from the first one on.
    PhotoImport(const PhotoPlace &place, quint32 firstNumber, int room);

    // Takes the files in their order until there is no more room. One that is no picture leaves no trace.
    void addFiles(const QStringList &paths, Progress2 &progress);
    // A picture without a file.
    void addClip(const QImage &picture);

    // The entries for the list.
    const std::vector<FotoDoc1> &photos() const { return made; }
    // Names the files that were no pictures, and those of which a part is missing, if there were any.
    void tellOfProblems() const;

private:
    void addFile(const QString &path, const QImage &reduced);
    void addReduced(const QImage &picture, const QString &original);
    bool isForgotten(const QString &path, const QString &name) const;
    QString chooseArchiveName(const QString &path) const;
    QString freeArchiveName(const QString &name) const;
    QString inArchive(const QString &name) const;
    bool isTaken(const QString &name) const;

    const PhotoPlace place;
    const quint32 firstNumber;
    const int room;
    std::vector<FotoDoc1> made;
    QStringList added; // to the archive, by their names there
    QStringList refused, incomplete;
};
