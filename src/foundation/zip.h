// Zip archives. An archive may come from anybody: the names of its entries are no paths to be trusted.
#pragma once

#include <QByteArray>
#include <QStringList>

#include <memory>
#include <optional>
#include <vector>

struct zip;

class ZipReader {
public:
    // False when there is no readable archive; error tells why.
    bool load(const QString &path, QString *error = nullptr);
    bool parse(const QByteArray &bytes, QString *error = nullptr);

    // The names of all entries in the archive's order; those of folders end with "/".
    const QStringList &names() const { return entries; }
    // The content of the entry at that place. None when it can't be unpacked or fails its checksum.
    std::optional<QByteArray> read(qsizetype index) const;
    // Whether the entry is a symbolic link, whose content is the path that it leads to.
    bool isLink(qsizetype index) const;

private:
    QByteArray packed;
    std::shared_ptr<zip> archive;
    QStringList entries;
};

struct ZipEntry {
    QString name;      // within the archive; that of a folder ends with "/"
    QString file = {}; // that has its content
};

// Writes an archive of at least one entry. When that fails, an older one stays and error tells why.
bool packFiles(const QString &archive, const std::vector<ZipEntry> &entries, QString *error = nullptr);
