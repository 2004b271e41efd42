#include "datacard/sheetfacts.h"

#include "cadastre/registers/buildingtypes.h"
#include "datacard/cardparts.h"

template <class Item> static Item firstOf(const std::vector<Item> &items)
{
    return items.empty() ? Item() : items.front();
}

static SheetFacts facts(const KN_Parcela_Ex *parcel)
{
    const bool isBuilt = parcel->SOUCASTI_STAVBA.exists();
    return {isBuilt ? CardType::BuildingOnParcel : CardType::Parcel,
            parcel->FormatText(true),
            *parcel,
            isBuilt ? parcel->SOUCASTI_STAVBA : parcel->STAVBA_NA_PARCELE,
            nullptr,
            parcel->BONITY_BPEJ};
}

static SheetFacts facts(const KN_Stavba_Ex *building)
{
    return {CardType::Building, building->FormatText(), firstOf(building->ParcelyStavby), *building};
}

static SheetFacts facts(const KN_Jednotka *unit)
{
    return {CardType::Unit, QString("%1/%2").arg(unit->CISLO_BUDOVY).arg(unit->CISLO_JEDNOTKY), firstOf(unit->Parcely),
            firstOf(unit->Stavby), unit};
}

static SheetFacts facts(const KN_PS *right)
{
    return {right->SOUCASTI_STAVBA.exists() ? CardType::BuildingOfRight : CardType::BuildingRight, right->FormatText(),
            firstOf(right->PARCELY), right->SOUCASTI_STAVBA};
}

static SheetFacts facts(const KN_Parcela_PZE *parcel)
{
    return {CardType::OldParcel, parcel->number(), *parcel, {}, nullptr, parcel->BONITY_BPEJ};
}

SheetFacts factsOf(const PropertyPointer &property)
{
    return std::visit([](const auto *own) { return facts(own); }, property);
}

void takeFacts(DKartaBase &card, const SheetFacts &facts)
{
    card.Nazev = facts.name;
    card.visit([&facts](auto &own) {
        own.parcelaKN = facts.parcel;
        own.stavbaKN = facts.building;
        if constexpr (requires { own.jednotkaKN; })
            if (facts.unit)
                own.jednotkaKN = *facts.unit;
    });
}

QString nameWithUnrecordedBuilding(const QString &land)
{
    return land + " souč. stavba nezapsaná v KN";
}

QString messageName(const KN_StavbaBase &building, bool withWord)
{
    if (building.CISLO_DOMOVNI.isEmpty())
        return TYPBUD_Table.name(building.TYPBUD_KOD);
    return (withWord ? "stavba " : "") + building.typeAndNumbers();
}

// The appraiser may have entered the connections, and those of another record are the same house's.
static void forgetRegistered(CUZK_RUIAN_Stavba &house)
{
    const CUZK_RUIAN_Stavba former = std::exchange(house, {});
    house.Kanal = former.Kanal;
    house.Plyn = former.Plyn;
    house.Voda = former.Voda;
}

bool takeBuilding(DKartaBase &card, const KN_StavbaBase &building)
{
    KN_StavbaBase &record = *findPart<KN_StavbaBase>(card);
    if (sameFields(record, building))
        return false;
    const KN_StavbaBase former = std::exchange(record, building);
    if (former.IdKN == building.IdKN)
        return true;
    if (auto *registered = findPart<CUZK_RUIAN_Stavba>(card))
        forgetRegistered(*registered);
    if (auto *own = card.as<DKartaStavba>(); own && building.exists() && *own->NazevStavby == nameOfUnrecorded)
        own->NazevStavby = {};
    return true;
}

QString fateOf(const KN_StavbaBase &building, const SheetFacts &property, const LoadedSheets &sheets)
{
    const quint64 id = building.IdKN;
    if (id && (property.building.IdKN == id || sheets.FindNemByIdKN(0, id)))
        return "je v katastru nově samostatnou nemovitostí";
    if (const auto whole = sheets.findWholeOf(id); id && whole)
        return "je v katastru nově součástí nemovitosti " + FormatNemText(whole->property);
    return "už není v katastru";
}
