#include "views/map/install.h"

#include "foundation/files.h"
#include "map/tiles/cachecleanup.h"
#include "views/shell/shell.h"

void installMap(Shell &shell)
{
    const auto cleanup = std::make_shared<MapCacheCleanup>();
    shell.steps.starting.add(100, "map validities", [] { g_MapCfg.Load(MakeAbsolutePath("CFG/Config_Map.xml")); });
    shell.steps.startingWork.add(200, "map cache", [cleanup] { cleanup->start(TileCache(), g_MapCfg); });
    shell.steps.ending.add(190, "map cache", [cleanup] { cleanup->Stop(); });
}
