// How a long transfer is followed and stopped.
#pragma once

#include <QtGlobal>

#include <atomic>
#include <functional>

struct TransferWatch {
    // The transfer fails as soon as this is no longer 0.
    const std::atomic<int> *stop = nullptr;
    // Called on the transfer's thread, several times a second.
    std::function<void(int percent, qint64 bytesPerSecond)> progress;
};
