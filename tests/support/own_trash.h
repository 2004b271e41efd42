// Keeps the trash of whoever runs the tests clean.
#pragma once

#include <QString>

class OwnTrash {
public:
    explicit OwnTrash(const QString &folder) { qputenv("XDG_DATA_HOME", folder.toLocal8Bit()); }
    ~OwnTrash() { qunsetenv("XDG_DATA_HOME"); }
};
