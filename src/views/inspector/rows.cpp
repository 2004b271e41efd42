// Single rows that read the same on every page.

#include "cadastre/codelists.h"
#include "cadastre/registers/territorytables.h"
#include "views/inspector/blocks.h"

QString territoryText(quint32 KU)
{
    return QString("%1  %2").arg(KU).arg(KU_Table.name(KU));
}

Property addNamed(PropertyGroup &group, const QString &name, const QString &value)
{
    return group.add(name, value, name);
}

void addKnown(PropertyGroup &group, const QString &name, double number, const QString &text)
{
    if (number != 0)
        group.add(name, text);
}

Property addTerritory(PropertyGroup &group, quint32 KU)
{
    return group.add("KÚ", territoryText(KU), "Katastrální území");
}

std::vector<Property> addMunicipality(PropertyGroup &group, quint32 obec)
{
    const MunicipalityRow *municipality = OBEC_Table.find(obec);
    const DistrictRow *district = municipality ? OKRES_Table.find(municipality->okres) : nullptr;
    const RegionRow *region = district ? KRAJ_Table.find(district->kraj) : nullptr;
    std::vector rows{addNamed(group, "Obec", QString("%1  %2").arg(obec).arg(OBEC_Table.name(obec)))};
    if (district)
        rows.push_back(addNamed(group, "Okres", QString(district->nuts) + "  " + district->nazev));
    if (region)
        rows.push_back(addNamed(group, "Kraj", QString(region->nuts) + "  " + region->nazev));
    return rows;
}

Property addParcelNumber(PropertyGroup &group, const QString &number)
{
    return group.add("P.č.", number, "Parcelní číslo");
}

Property addArea(PropertyGroup &group, quint32 squareMetres)
{
    return addNamed(group, "Výměra", QString("%1  m2").arg(squareMetres));
}

void addLand(PropertyGroup &group, quint32 DRUPOZ, quint32 ZPVYPA, quint32 squareMetres)
{
    addNamed(group, "Druh", DRUPOZ_Table.name(DRUPOZ));
    addNamed(group, "Využití", ZPVYPA_Table.name(ZPVYPA));
    addArea(group, squareMetres);
}

void addIdKN(PropertyGroup &group, quint64 IdKN)
{
    group.add("IdKN", QString::number(IdKN), "Identifikátor katastru nemovitostí");
}
