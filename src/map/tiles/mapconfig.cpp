#include "map/tiles/mapconfig.h"

#include "foundation/xmldata.h"

Map_Cfg g_MapCfg;

int Map_Cfg::Load(const QString &path)
{
    static const XMLdataTable table = {
        xmlUnsigned("DAYS_1_OSM", &Map_Cfg::osm),   xmlUnsigned("DAYS_2_ZM", &Map_Cfg::zm),
        xmlUnsigned("DAYS_3_ORTO", &Map_Cfg::orto), xmlUnsigned("DAYS_10_KN", &Map_Cfg::kn),
        xmlUnsigned("DAYS_11_HPB", &Map_Cfg::hpb),  xmlUnsigned("DAYS_12_OV", &Map_Cfg::ov),
        xmlUnsigned("DAYS_13_VB", &Map_Cfg::vb),    xmlUnsigned("DAYS_20_DBV", &Map_Cfg::dbv),
    };
    return readSettings(path, "Nemovitosti_MapCfg", table, this) == SettingsRead::Done ? 0 : -1;
}
