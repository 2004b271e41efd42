// For how many days a downloaded map tile of each layer is good, kept in "Config_Map.xml".
#pragma once

#include <QString>

struct Map_Cfg {
    quint32 osm = 60;
    quint32 zm = 60;
    quint32 orto = 365;
    quint32 kn = 60;
    quint32 hpb = 60;
    quint32 ov = 180;
    quint32 vb = 60;
    quint32 dbv = 365;
    quint32 hluk = 365; // not in the file

    // 0 when the file was read; what it doesn't name stays as it is.
    int Load(const QString &path);
};

extern Map_Cfg g_MapCfg;
