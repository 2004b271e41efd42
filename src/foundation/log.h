// A log in up to three files, for any number of threads.
#pragma once

#include <QMutex>
#include <QString>

#include <array>

class TextLog {
public:
    std::array<QString, 3> paths;
    bool console = false;

    void Write(const QString &text);

private:
    QMutex mutex;
};
