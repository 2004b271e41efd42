#include "portfolio/solar/clientfile.h"

std::span<const Field> Solar_DORN::fields()
{
    using S = Solar_DORN;
    static constexpr Field table[] = {
        field<&S::KU>("KU"),
        field<&S::IdKn_s>("IdKn_s"),
        field<&S::ASSET_ID>("ASSET_ID"),
        field<&S::CLIENT_CATEGORY>("CLIENT_CATEGORY"),
        field<&S::IC_RC>("IC_RC", {.item = "IC"}),
        field<&S::KLIENT_NAZEV>("KLIENT_NAZEV", {.item = "NAZEV"}),
        field<&S::REV_ID>("REV_ID", {.item = "ID"}),
        field<&S::uuid>("uuid"),
        field<&S::REV_ID_used>("REV_ID_used"),
        inMemory<&S::changed>(),
    };
    return table;
}

QString clientFilePath(const QString &solarFolder, quint64 buildingId)
{
    return solarFolder + '/' + QString::number(buildingId) + "_DORN.xml";
}

Solar_DORN loadClientFile(const QString &solarFolder, quint64 buildingId)
{
    Solar_DORN record;
    loadOwnFile(record, clientFilePath(solarFolder, buildingId));
    return record;
}
