#include "analysis/overview/facts.h"

#include "cadastre/codelists.h"
#include "cadastre/registers/places.h"
#include "cadastre/rightssummary.h"
#include "cadastre/territory/ruianmanager.h"
#include "foundation/bpej.h"

namespace {

using Sign = OverviewSign;
using enum OverviewMark::Part;

// ---- signs

Sign mapSign(RuianMatch match)
{
    switch (match) {
    case RuianMatch::Complete: return Sign::OnMap;
    case RuianMatch::Different: return Sign::Differs;
    case RuianMatch::PointOnly: return Sign::PointOnly;
    default: return Sign::NotOnMap;
    }
}

template <class Records> Sign worstMapSign(const Records &records)
{
    RuianMatch worst = RuianMatch::Complete;
    for (const auto &record : records)
        worst = std::min(worst, record.ruianMatch);
    return records.empty() ? Sign::None : mapSign(worst);
}

Sign floodSign(qint32 zone)
{
    switch (zone) {
    case -1: return Sign::FloodUnknown;
    case 1: return Sign::NoFlood;
    case 2: return Sign::FloodQ100;
    case 3: return Sign::FloodQ20;
    case 4: return Sign::FloodQ5;
    default: return Sign::None;
    }
}

OverviewMarks landAndBuilding(Sign land, Sign building, bool hasBuilding)
{
    return hasBuilding ? OverviewMarks{{land, OfLand}, {building, OfBuilding}} : OverviewMarks{{land}};
}

void addRestrictions(OverviewFacts &facts, const KN_JPV_Souhrn &rights, const Text<2> &seal)
{
    using Rights = KN_JPV_Souhrn;
    if (seal->startsWith('P'))
        facts.restrictions.push_back({Sign::Seal});
    const std::pair<Sign, quint32> counts[] = {
        {Sign::BankPledge, rights.bankPledges()},
        {Sign::OtherPledge, rights[Rights::OtherPledges]},
        {Sign::Execution, rights[Rights::ExecutorPledges] + rights[Rights::Restrictions]},
        {Sign::OtherRestriction, rights[Rights::OtherRights]},
    };
    for (const auto &[sign, count] : counts)
        if (count != 0) {
            facts.restrictions.push_back({sign});
            facts.restrictionCount += count;
        }
}

// ---- the kinds of property; each describe() returns the seal

qint64 orderOf(PropertyKind kind, quint32 series, quint32 number, quint32 subdivision)
{
    constexpr qint64 seriesCount = 10, step = 1'000'000; // more than any number in the cadastre
    return ((qint64(kind) * seriesCount + series) * step + number) * step + subdivision;
}

qint64 orderOf(PropertyKind kind, const KN_ParcelaBase &parcel)
{
    return orderOf(kind, parcel.druh_cis, parcel.par_cis, parcel.podd_cis);
}

void describeLand(OverviewFacts &facts, const KN_ParcelaBase &parcel)
{
    facts.nameOrder = orderOf(facts.key.kind, parcel);
    facts.area = parcel.VYMERA_PARCELY;
    facts.kind = DRUPOZ_Table.name(parcel.DRUPOZ_KOD);
    facts.use = ZPVYPA_Table.name(parcel.ZPVYPA_KOD);
    facts.typeMarks = {{Sign::Land}};
}

const Text<2> &describe(OverviewFacts &facts, const KN_Parcela_Ex &parcel)
{
    describeLand(facts, parcel);
    const bool hasStanding = parcel.STAVBA_NA_PARCELE.exists(), hasBuilding = hasStanding || parcel.hasBuildingPart;
    if (parcel.buildingOfRight) {
        facts.typeMarks.push_back({Sign::BuildingOfRight});
    } else if (hasStanding) {
        facts.typeMarks.push_back({Sign::StandingBuilding});
    } else if (parcel.hasBuildingPart) {
        facts.typeMarks.push_back({Sign::Building});
        facts.type = OverviewType::ParcelWithBuilding;
    }
    if (hasBuilding)
        facts.use =
            ZPVYBU_Table.name((parcel.hasBuildingPart ? parcel.SOUCASTI_STAVBA : parcel.STAVBA_NA_PARCELE).ZPVYBU_KOD);
    const KN_StavbaBase &drawn = hasStanding ? parcel.STAVBA_NA_PARCELE : parcel.SOUCASTI_STAVBA;
    facts.map = landAndBuilding(mapSign(parcel.ruianMatch), mapSign(drawn.ruianMatch), hasBuilding);
    for (const KN_Bpej &soil : parcel.BONITY_BPEJ) {
        const quint32 soilClass = GetBpejProtectionClass(soil.BPEJ_KOD);
        facts.soilClass = std::min(facts.soilClass.value_or(soilClass), soilClass);
    }
    facts.flood = landAndBuilding(floodSign(parcel.floodOfLand), floodSign(parcel.floodOfBuilding),
                                  hasBuilding || parcel.buildingOfRight);
    return parcel.PLOMBA_PARCELY;
}

const Text<2> &describe(OverviewFacts &facts, const KN_Parcela_PZE &parcel)
{
    describeLand(facts, parcel);
    facts.type = OverviewType::OldParcel;
    facts.typeMarks.push_back({Sign::OldRegister});
    facts.map = {{mapSign(parcel.ruianMatch)}};
    facts.flood = {{Sign::FloodUnknown}};
    return parcel.PLOMBA_PARCELY;
}

const Text<2> &describe(OverviewFacts &facts, const KN_Stavba_Ex &building)
{
    facts.type = OverviewType::Building;
    facts.typeMarks = {{Sign::Building}};
    facts.nameOrder =
        orderOf(facts.key.kind, building.TYPBUD_KOD, building.CISLO_DOMOVNI->section(',', 0, 0).toUInt(), 0);
    facts.area = GetBuiltUpAreaOnParcel(facts.key.territory, building.IdKN);
    facts.use = ZPVYBU_Table.name(building.ZPVYBU_KOD);
    facts.map = {{mapSign(building.ruianMatch), OfBuilding}, {worstMapSign(building.ParcelyStavby), OfLand}};
    facts.flood = {{floodSign(building.floodOfBuilding)}};
    return building.PLOMBA_BUDOVY;
}

const Text<2> &describe(OverviewFacts &facts, const KN_Jednotka &unit)
{
    facts.type = OverviewType::Unit;
    facts.typeMarks = {{Sign::Unit}};
    facts.nameOrder = orderOf(facts.key.kind, 0, unit.CISLO_BUDOVY, unit.CISLO_JEDNOTKY);
    facts.kind = TYPJED_Table.name(unit.TYPJED_KOD);
    facts.use = ZPVYJE_Table.name(unit.ZPVYJE_KOD);
    facts.map = {{worstMapSign(unit.Stavby), OfBuilding}, {worstMapSign(unit.Parcely), OfLand}};
    facts.flood = {{floodSign(unit.floodOfBuilding), OfBuilding}, {floodSign(unit.floodOfLand), OfLand}};
    return unit.PLOMBA_JEDNOTKY;
}

const Text<2> &describe(OverviewFacts &facts, const KN_PS &right)
{
    const KN_StavbaBase &building = right.SOUCASTI_STAVBA;
    facts.type = building.exists() ? OverviewType::RightWithBuilding : OverviewType::BuildingRight;
    facts.typeMarks = {{Sign::BuildingRight}};
    facts.nameOrder = orderOf(facts.key.kind, right.PARCELY.empty() ? KN_ParcelaBase() : right.PARCELY.front());
    facts.kind = UCEL_Table.name(right.UCELY_PRAVA_STAVBY);
    if (building.exists()) {
        facts.typeMarks.push_back({Sign::Building});
        facts.use = ZPVYBU_Table.name(building.ZPVYBU_KOD);
    }
    facts.map = landAndBuilding(worstMapSign(right.PARCELY), mapSign(building.ruianMatch), building.exists());
    facts.flood = landAndBuilding(floodSign(right.floodOfLand), floodSign(right.floodOfBuilding), building.exists());
    return right.PLOMBA_PRAVA_STAVBY;
}

// What all properties of a territory have in common.
OverviewFacts placeOf(quint32 KU)
{
    OverviewFacts facts;
    facts.territory = KU_Table.name(KU);
    if (const auto place = placeOfTerritory(KU)) {
        facts.municipality = place->municipality->nazev;
        facts.district = place->district->nazev;
        facts.region = KRAJ_Table.name(place->district->kraj);
    }
    return facts;
}

} // namespace

std::vector<OverviewFacts> factsOfSubject(const LV_Item &sheet)
{
    const OverviewFacts place = placeOf(sheet.KU_Kod);
    const RightsOfItems rights(sheet);
    std::vector<OverviewFacts> all;
    const auto add = [&]<class Property>(const std::vector<Property> &properties) {
        for (const Property &property : properties) {
            if (!property.inSubject)
                continue;
            const PropertyPointer pointer = const_cast<Property *>(&property); // which is only read
            OverviewFacts &facts = all.emplace_back(place);
            facts.key = sheet.key(pointer);
            facts.name = FormatNemText(pointer);
            const Text<2> &seal = describe(facts, property);
            addRestrictions(facts, rights.of(facts.key.kind, property.IdKN), seal);
            if (sheet.source != SheetSource::Extract)
                facts.restrictions.push_back({Sign::RightsUnknown});
            if constexpr (requires { property.Ochrany; })
                facts.protections = quint32(property.Ochrany.size());
        }
    };
    add(sheet.Parcely);
    add(sheet.ParcelyZE);
    add(sheet.Stavby);
    add(sheet.Jednotky);
    add(sheet.PravaStavby);
    return all;
}
