// What the corporate client calls a building that came from one of its databases. Imports write it beside the
// building's solar file; reports take their names and headings from it.
#pragma once

#include "foundation/record.h"

struct Solar_DORN {
    static constexpr const char *element = "Nem_Solar_DORN";
    static std::span<const Field> fields();
    static constexpr std::size_t maxClients = 10;

    quint32 KU = 0;
    quint64 IdKn_s = 0; // the building in the cadastre
    quint64 ASSET_ID = 0;
    Text<10> CLIENT_CATEGORY;
    std::array<quint64, maxClients> IC_RC{}; // company or birth numbers of the asset's clients
    std::array<Text<256>, maxClients> KLIENT_NAZEV;
    std::array<quint64, 5> REV_ID{}; // no import fills them
    Text<30> uuid;                   // the CLUID of a list of revaluations
    quint64 REV_ID_used = 0;         // the revaluation that the building came from

    bool changed = false;
};

QString clientFilePath(const QString &solarFolder, quint64 buildingId);

// Empty when the building has no such file.
Solar_DORN loadClientFile(const QString &solarFolder, quint64 buildingId);
