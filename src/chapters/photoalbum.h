// One list of photographs with its files. Each photograph is kept twice: reduced for reports, beside the list, and byte
// for byte as it came, in the archive folder that all lists of a folder share, for as long as one of them names it.
// Whatever fails is told to the user.
#pragma once

#include "valuation/photos.h"

#include <QImage>

#include <memory>

class ChangedFiles;
class PosudekData;

// Where a list lies and how many photographs it takes.
struct PhotoPlace {
    static constexpr int mostIntroductory = 2, mostOthers = 12;

    QString folder;
    QString name; // of the list's file, and the beginning of its photographs' names
    int maximum = 0;

    // For the title page of a valuation or a protocol, of a property, and the other ones of a protocol.
    static PhotoPlace introduction(const QString &folder) { return {folder, "Uvod", mostIntroductory}; }
    static PhotoPlace property(const QString &folder, quint64 IdKN)
    {
        return {folder, QString::number(IdKN), mostOthers};
    }
    static PhotoPlace protocol(const QString &folder) { return {folder, "Foto", mostOthers}; }

    QString listPath() const { return folder + '/' + name + ".xml"; }
    QString archive() const { return folder + "/ARCHIV"; }
    QString photoName(quint32 number) const { return QString("%1_%2.jpg").arg(name).arg(number, 2, 10, QChar('0')); }
};

// The folder of a protocol's photographs.
QString protocolPhotoFolder(const PosudekData &valuation, quint32 protocol);

// Whether one of the folder's lists has a photograph with that original.
bool isOriginalListed(const QString &folder, const QString &original, const QString &exceptIn = {});

class PhotoAlbum {
public:
    // The list as its file has it, once what was typed into it is saved. It belongs to the open valuation from then on
    // and is saved with it, so captions that could not be written are not lost when their view goes.
    static std::shared_ptr<PhotoAlbum> open(const PhotoPlace &place);
    static void addChanged(const PosudekData &valuation, ChangedFiles &files);
    static void forgetAll();
    // A building that has become part of a parcel or of a building right leaves its photographs to that.
    static void followBuildings(const PosudekData &valuation);

    explicit PhotoAlbum(const PhotoPlace &place)
        : place(place)
    {
    }

    const PhotoPlace place;

    int count() const { return int(list.FotoSeznam.size()); }
    int room() const { return std::max(place.maximum - count(), 0); }
    const FotoDoc1 &photo(int index) const { return list.FotoSeznam[std::size_t(index)]; }
    // The file to show, empty when there is none.
    QString picturePath(int index) const { return photo(index).GetImagePath(place.folder); }

    void setCaption(int index, const QString &text);
    void setMarkedCopy(int index, const QString &fileName);
    // Writes the list if it has changed.
    bool save();

    // Adds the pictures among the files for as long as there is room, in a job.
    void insertFiles(const QStringList &paths);
    // Adds a picture of the clipboard or the screen.
    void insertClip(const QImage &picture);
    enum Turn { Left = 270, Right = 90 };
    // Turns the file that is shown, and no other.
    void turn(int index, Turn turn) const;
    // Asks, then deletes a photograph. Its original goes to the recycle bin unless another one was made from it.
    void remove(int index);

private:
    void load();
    void append(const std::vector<FotoDoc1> &photos);
    bool isOriginalShared(int index) const;

    FotoDoc list;
    quint32 nextNumber = 0;
};

// The picture of a file; an empty one after the user was told that it can't be read.
QImage loadPhotoChecked(const QString &path);
// Writes a picture in high quality; false after the user was told why not.
bool savePhotoChecked(const QImage &picture, const QString &path);
