// Fetches the missing tiles of one layer's window into the cache, in the background and for as long as it lives.
// It belongs to one thread; since it looks at the disk, better not to that of the windows (see LiveMap).
#pragma once

#include "map/tiles/tilecache.h"

#include <functional>
#include <optional>

class DownloadQueue;

struct TileCounts {
    int total = 0;
    int present = 0;
    bool complete() const { return present == total; }
};

// What people are told while a server is Unreachable.
constexpr char noMapConnection[] = "K mapovým službám se nelze připojit.";

class TileDownloader {
public:
    static constexpr int maxTiles = 32; // in a row or a column of a window

    // The function is called on another thread whenever tiles have come, and must be quick.
    explicit TileDownloader(TileCache cache, std::function<void()> arrived = {});
    ~TileDownloader();
    Q_DISABLE_COPY_MOVE(TileDownloader)

    // Takes the place of the former request: 0, or -1 when it is refused. Repeating one costs nothing.
    int Request(MapLayer layer, const TileWindow &window);
    // Why the last request was refused, for people.
    const QString &refusal() const { return whyRefused; }

    // Looks for the window's tiles on the disk; those that have vanished are fetched again. Of a refused
    // request none is present.
    TileCounts CheckTiles();

    enum class Progress { Finished, Running, Failing, Unreachable };
    // Failing: whatever is still missing has failed three times. Unreachable: there has been no connection to the
    // server for some time. Both are tried further. Doesn't touch the disk.
    Progress progress() const;
    // Whether the server was found when it was last looked for.
    bool hasConnection() const;
    // Each of which brings a tile, or a whole window of floods or noise.
    int downloadsLeft() const;

private:
    QString obstacle(const LayerInfo *info, const TileWindow &window) const;

    TileCache cache;
    std::function<void()> arrived;
    std::optional<std::pair<MapLayer, TileWindow>> request;
    QString whyRefused;
    DownloadQueue *queue = nullptr; // while the request is an accepted one
};
