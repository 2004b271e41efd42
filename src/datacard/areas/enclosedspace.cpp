#include "datacard/areas/enclosedspace.h"

#include <algorithm>

std::span<const Field> DKarta_Podlazi::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_Podlazi::cast>("cast"),
        field<&DKarta_Podlazi::podlazi_kod_od>("podlazi_kod_od"),
        field<&DKarta_Podlazi::podlazi_kod_do>("podlazi_kod_do"),
        field<&DKarta_Podlazi::podlazi_pocet>("podlazi_pocet", {.isSigned = true}),
        field<&DKarta_Podlazi::vyska>("vyska"),
        field<&DKarta_Podlazi::zastavena_plocha_txt>("zastavena_plocha_txt"),
        field<&DKarta_Podlazi::zastavena_plocha>("zastavena_plocha"),
        field<&DKarta_Podlazi::koef_mode>("koef_mode"),
        field<&DKarta_Podlazi::koef>("koef"),
    };
    return table;
}

std::span<const Field> DKarta_Prostor::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_Prostor::NP_pocet>("NP_pocet"),
        field<&DKarta_Prostor::PP_pocet>("PP_pocet"),
        field<&DKarta_Prostor::podkrovi_pocet>("podkrovi_pocet"),
        field<&DKarta_Prostor::vypocet>("vypocet"),
        field<&DKarta_Prostor::obestaveny_prostor_r>("obestaveny_prostor_r"),
        field<&DKarta_Prostor::zplocha_1NP_r>("zplocha_1NP_r"),
        field<&DKarta_Prostor::zplocha_r>("zplocha_r"),
        field<&DKarta_Prostor::rozdeleni_podlazi>("rozdeleni_podlazi"),
        field<&DKarta_Prostor::obestaveny_prostor_cast0>("obestaveny_prostor_cast0"),
        field<&DKarta_Prostor::obestaveny_prostor_cast1>("obestaveny_prostor_cast1"),
        field<&DKarta_Prostor::obestaveny_prostor_cast2>("obestaveny_prostor_cast2"),
        field<&DKarta_Prostor::obestaveny_prostor_cast3>("obestaveny_prostor_cast3"),
        field<&DKarta_Prostor::obestaveny_prostor>("obestaveny_prostor"),
        field<&DKarta_Prostor::zplocha_cast0>("zplocha_cast0"),
        field<&DKarta_Prostor::zplocha_cast1>("zplocha_cast1"),
        field<&DKarta_Prostor::zplocha_cast2>("zplocha_cast2"),
        field<&DKarta_Prostor::zplocha_cast3>("zplocha_cast3"),
        field<&DKarta_Prostor::zplocha>("zplocha"),
        field<&DKarta_Prostor::zplocha_1NP>("zplocha_1NP"),
        field<&DKarta_Prostor::Podlazi>("Podlazi"),
    };
    return table;
}

static qint32 countedStoreys(const DKarta_Podlazi &row)
{
    return row.podlazi_pocet == invalidStoreyRange ? 0 : row.podlazi_pocet;
}

static double validCoefficient(double koef)
{
    return koef < 0 || koef > 1 ? 1 : koef;
}

std::size_t DKarta_Podlazi::partIndex() const
{
    return std::clamp<std::size_t>(cast, 1, buildingParts) - 1;
}

void DKarta_Podlazi::countStoreys()
{
    if (standsAlone())
        podlazi_kod_do = 0;
    podlazi_pocet = storeyCount(podlazi_kod_od, podlazi_kod_do);
}

double DKarta_Podlazi::volume() const
{
    const double full = vyska * zastavena_plocha * countedStoreys(*this);
    return hasCoefficient() ? full * validCoefficient(koef) : full;
}

double DKarta_Podlazi::builtUpArea() const
{
    const StoreyKind kind = storeyKind(podlazi_kod_od);
    if (kind == StoreyKind::None || kind == StoreyKind::Foundations || kind == StoreyKind::Roof)
        return 0;
    return countedStoreys(*this) * zastavena_plocha;
}

quint32 DKarta_Prostor::partCount() const
{
    return rozdeleni_podlazi >= 2 && rozdeleni_podlazi <= buildingParts ? rozdeleni_podlazi : 0;
}

static void addStoreysOfPart(DKarta_Prostor &space, quint32 part)
{
    using enum StoreyKind;
    constexpr double wholeAttic = 1, pitchedRoof = 0.5;
    const auto add = [&](quint32 from, quint32 to = 0, double koef = 0) {
        space.Podlazi.push_back({.cast = part, .podlazi_kod_od = from, .podlazi_kod_do = to, .koef = koef});
        space.Podlazi.back().countStoreys();
    };
    const auto addRange = [&](StoreyKind kind, quint32 count) {
        if (count > 0)
            add(storeyCode(kind, 1), count > 1 ? storeyCode(kind, count) : 0);
    };
    add(storeyCode(Foundations));
    addRange(Underground, space.PP_pocet);
    addRange(AboveGround, space.NP_pocet);
    for (const ComboPodlaziItem &attic : storeyChoices(0, 0, space.podkrovi_pocet))
        add(attic.code, 0, wholeAttic);
    add(storeyCode(Roof, 1), 0, pitchedRoof);
}

void DKarta_Prostor::addRows()
{
    if (!Podlazi.empty())
        Podlazi.emplace_back();
    else if (partCount() == 0)
        addStoreysOfPart(*this, 0);
    else
        for (quint32 part = 1; part <= partCount(); ++part)
            addStoreysOfPart(*this, part);
}

bool DKarta_Prostor::dropStrayEnds()
{
    bool found = false;
    for (DKarta_Podlazi &row : Podlazi)
        if (row.standsAlone() && row.podlazi_kod_do != 0) {
            row.countStoreys();
            found = true;
        }
    return found;
}

void DKarta_Prostor::Recalculate()
{
    if (!vypocet) {
        obestaveny_prostor = obestaveny_prostor_r;
        zplocha = zplocha_r;
        zplocha_1NP = zplocha_1NP_r;
        return;
    }
    obestaveny_prostor = zplocha = 0;
    for (std::size_t part = 0; part < buildingParts; ++part)
        this->*partVolumes[part] = this->*partAreas[part] = 0;
    for (DKarta_Podlazi &row : Podlazi) {
        if (row.hasCoefficient())
            row.koef = validCoefficient(row.koef);
        const std::size_t part = row.partIndex();
        obestaveny_prostor += row.volume();
        this->*partVolumes[part] += row.volume();
        zplocha += row.builtUpArea();
        this->*partAreas[part] += row.builtUpArea();
    }
    zplocha_1NP = GetZastavenaPlocha(groundFloor);
}

double DKarta_Prostor::GetZastavenaPlocha(quint32 storey) const
{
    if (!vypocet)
        return zplocha_r;
    double area = 0;
    for (const DKarta_Podlazi &row : Podlazi)
        if (countedStoreys(row) != 0 && rangeCovers(row.podlazi_kod_od, row.podlazi_kod_do, storey))
            area += row.zastavena_plocha;
    return area;
}
