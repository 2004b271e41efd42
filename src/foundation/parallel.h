// Work that many cores share. The threads are the call's own and never those of Qt's common pool, which painting needs
// for itself; so the work may draw, wait for a disk, or call this again.
#pragma once

#include <QThread>

#include <functional>

// Calls the work once for each index below the count, and returns when all is done. What it throws ends the work and is
// thrown here.
void inParallel(std::size_t count, const std::function<void(std::size_t index)> &work,
                int mostThreads = QThread::idealThreadCount());

// The same for each item of a list.
template <class List, class Work> void forEachInParallel(List &list, const Work &work)
{
    inParallel(std::size(list), [&](std::size_t index) { work(list[index]); });
}
