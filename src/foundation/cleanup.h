// What killed programs left unfinished goes with the next start. Files and folders that somebody still writes stay: their
// names tell who (see unfinishedPath).
#pragma once

#include <QString>
#include <QThread>

#include <atomic>
#include <memory>
#include <vector>

// Whether nobody will ever finish it.
bool isLeftOver(const QString &path);

struct LeftoverPlace {
    static constexpr int everything = 99;

    QString folder;
    int levels = everything; // how far below it
    bool isAcrossLinks = false;
};
void removeLeftovers(const LeftoverPlace &place, const std::atomic<bool> &stop);

// Something large is about to be written outside the program's own folders. The next start looks there, too.
void expectLeftovers(const QString &folder);

// Removes them in the background.
class LeftoverCleanup {
public:
    ~LeftoverCleanup();
    void start(std::vector<LeftoverPlace> places);
    // Waits for two seconds at most.
    void stop();

private:
    std::shared_ptr<std::atomic<bool>> isStopped;
    std::unique_ptr<QThread> thread;
};
