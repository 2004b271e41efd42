// Batches tell in their log what went wrong. While one of these lives, nobody sees the messages of its thread, and
// nothing is agreed to.
#pragma once

#include <QStringList>

class Unattended {
public:
    Unattended();
    ~Unattended();
    Unattended(const Unattended &) = delete;
    Unattended &operator=(const Unattended &) = delete;

    QStringList heard; // the messages' texts
};
