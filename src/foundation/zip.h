// Zip archives. An archive may come from anybody: the names of its entries are no paths to be trusted.
#pragma once

#include <QByteArray>
#include <QStringList>

#include <memory>
#include <optional>
#include <vector>

class Progress2;
struct zip;

class ZipReader {
public:
    // False when there is no readable archive; error tells why.
    bool load(const QString &path, QString *error = nullptr);
    bool parse(const QByteArray &bytes, QString *error = nullptr);
    // The same for a large archive, which stays on its disk. Nobody may change it meanwhile.
    bool open(const QString &path, QString *error = nullptr);
    // What enciphered entries are read with.
    void setPassword(const QString &password);

    // The names of all entries in the archive's order; those of folders end with "/".
    const QStringList &names() const { return entries; }
    // The content of the entry at that place. None when it can't be unpacked or fails its checksum.
    std::optional<QByteArray> read(qsizetype index) const;
    // Whether the entry is a symbolic link, whose content is the path that it leads to.
    bool isLink(qsizetype index) const;
    bool isEncrypted(qsizetype index) const;
    // How many bytes its content claims to have.
    quint64 size(qsizetype index) const;

private:
    bool take(zip *opened, QString *error);

    QByteArray packed;
    std::shared_ptr<zip> archive;
    QStringList entries;
};

struct ZipEntry {
    QString name;      // within the archive; that of a folder ends with "/"
    QString file = {}; // that has its content
};

// A folder under that name, with all that lies in it, also behind links; empty folders stay. What one of the patterns
// matches by its path below the folder, such as "EXPORT/*.zip", is left out, and so are those links with what they lead to.
std::vector<ZipEntry> folderEntries(const QString &folder, const QString &name, const QStringList &leftOut = {},
                                    const QStringList &links = {});

// Writes an archive of at least one entry. When that fails, an older one stays and error tells why. A job shows in its
// first bar how far it is, and stops it when it is aborted.
bool packFiles(const QString &archive, const std::vector<ZipEntry> &entries, QString *error = nullptr,
               Progress2 *job = nullptr);
