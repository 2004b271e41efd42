// Makes the pictures of a report, in their order and on all cores, while its text is being set.
#pragma once

#include "documents/word/picture.h"
#include "foundation/scratchfolder.h"
#include "map/tiles/buildmap.h"
#include "reports/report.h"

#include <future>
#include <map>
#include <thread>

class Darkroom {
public:
    struct Print {
        std::shared_ptr<const Picture> picture;
        bool failed = false;        // otherwise there is nothing to show when there is no picture
        bool isUnreachable = false; // a map whose server can't be connected to
        QString why;
    };

    explicit Darkroom(const Report &report);
    // Leaves what isn't made yet.
    ~Darkroom();

    // Waits for one of the report's figures. Nothing once the flag is set.
    Print take(const Figure &figure, const std::atomic<int> &stop);

private:
    Print make(const Figure &figure, const QString &path);

    std::vector<const Figure *> figures;
    std::map<const Figure *, std::promise<Print>> prints;
    ScratchFolder folder;
    SilentLayers silent;
    std::atomic<int> closing = 0;
    std::jthread work;
};
