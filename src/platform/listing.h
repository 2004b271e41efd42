// What lies in a folder, for those who look through a valuation's thousands of files.
#pragma once

#include <QString>

#include <vector>

namespace platform {

struct Entry {
    enum Kind { File, Folder, Link };
    QString name;
    Kind kind = File;
};
// In no order, and hidden ones too. The system tells the kinds along with the names, without a look at each file.
std::vector<Entry> entriesOf(const QString &folder);

// By which a file is known again that nobody has written since.
struct Stamp {
    qint64 size = 0, written = 0; // in milliseconds
    bool operator==(const Stamp &) const = default;
};
Stamp stampOf(const QString &file);
// As the disk tells it now: of a share's file the system may remember for a while what it was like before.
Stamp presentStampOf(const QString &file);

} // namespace platform
