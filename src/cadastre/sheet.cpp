#include "cadastre/sheet.h"

#include <algorithm>

std::span<const Field> KN_LV::fields()
{
    static constexpr Field table[] = {
        field<&KN_LV::Tel_ID>("Tel_ID"),     field<&KN_LV::KU_Kod>("KU_Kod"), field<&KN_LV::LV_Cislo>("LV_Cislo"),
        field<&KN_LV::Platnost>("Platnost"), field<&KN_LV::Obec>("Obec"),     field<&KN_LV::CisRada>("CisRada"),
    };
    return table;
}

// Only what the program itself adds to a sheet is stored; the office's extract is read anew each time.
std::span<const Field> KN_LV_Ex::fields()
{
    static constexpr Field table[] = {
        inherits<KN_LV_Ex, KN_LV>(),
        field<&KN_LV_Ex::Stavby>("Stavby"),
        field<&KN_LV_Ex::Parcely>("Parcely"),
    };
    return table;
}

void KN_LV_Ex::Reset()
{
    KN_LV_Ex fresh;
    fresh.source = source;
    fresh.sourceOverview = std::move(sourceOverview);
    fresh.changed = changed;
    fresh.territories = territories;
    fresh.protections = std::move(protections);
    *this = std::move(fresh);
}

void KN_LV_Ex::CollectKuCodes()
{
    const auto add = [this](quint32 code) {
        const auto isFreeOrSame = [code](quint32 place) { return place == 0 || place == code; };
        const auto place = std::ranges::find_if(territories, isFreeOrSame);
        if (place != territories.end())
            *place = code;
    };
    const auto addSide = [&add](const KN_JPV_Strana &side) {
        for (const KN_ParcelaBase &parcel : side.Parcely)
            add(parcel.KATUZE_KOD);
        for (const KN_StavbaBase &building : side.Stavby)
            add(building.KATUZE_KOD);
    };
    for (const KN_Parcela_Ex &parcel : Parcely)
        add(parcel.STAVBA_NA_PARCELE.KATUZE_KOD);
    for (const auto *part : {&CastB1, &CastC, &CastD})
        for (const KN_JPV &relation : *part) {
            addSide(relation.Opravneni);
            addSide(relation.Povinni);
        }
}

bool KN_LV_Ex::IsParcelInSubject(quint64 IdKN) const
{
    if (const auto parcel = std::ranges::find(Parcely, IdKN, &KN_ParcelaBase::IdKN); parcel != Parcely.end())
        return parcel->inSubject;
    const auto parcel = std::ranges::find(ParcelyZE, IdKN, &KN_ParcelaBase::IdKN);
    return parcel != ParcelyZE.end() && parcel->inSubject;
}

// ---- managers

// What a manager's right belongs to. Funds have managers of their own.
static quint32 ownershipManagedBy(quint32 right)
{
    switch (right) {
    case 144: return 143; // investors' fund
    case 193: return 194; // trust fund
    case 285: return 284; // pension fund
    default: return KN_Vlastnik::VlastnickePravo;
    }
}

static bool managesForState(quint32 right)
{
    static constexpr quint32 rights[] = {57, 58, 59, 60, 92, 109, 167};
    return std::ranges::binary_search(rights, right);
}

std::vector<const KN_Vlastnik *> KN_LV_Ex::ownersManagedBy(const KN_Vlastnik &manager) const
{
    std::vector<const KN_Vlastnik *> owners;
    for (const KN_Vlastnik &person : Vlastnici)
        if (person.owns())
            owners.push_back(&person);
    const auto keepIfAny = [&owners](auto isMeant) {
        if (std::ranges::any_of(owners, isMeant))
            std::erase_if(owners, std::not_fn(isMeant));
    };
    constexpr quint32 state = 3;
    keepIfAny([&](const KN_Vlastnik *owner) { return owner->TYP_VZTAHU == ownershipManagedBy(manager.TYP_VZTAHU); });
    keepIfAny(
        [&](const KN_Vlastnik *owner) { return (owner->char_os == state) == managesForState(manager.TYP_VZTAHU); });
    keepIfAny([&](const KN_Vlastnik *owner) {
        return owner->citatel * manager.jmenovatel == manager.citatel * owner->jmenovatel;
    });
    return owners;
}

// ---- protections

void KN_LV_Ex::BuildOchranyList()
{
    protections.clear();
    const auto addValued = [this](const auto &items, auto describe) {
        for (const auto &item : items)
            if (item.inSubject && !item.Ochrany.empty()) {
                const QString text = describe(item);
                for (const KN_OchranaNem &protection : item.Ochrany)
                    AddOchranaItem(protection.ZPOCHR_KOD, text);
            }
    };
    addValued(Parcely, [](const KN_Parcela_Ex &parcel) { return parcel.number(); });
    addValued(Stavby, [](const KN_Stavba_Ex &building) { return building.FormatText(); });
    addValued(Jednotky,
              [](const KN_Jednotka &unit) { return QString("%1/%2").arg(unit.CISLO_BUDOVY).arg(unit.CISLO_JEDNOTKY); });
    addValued(PravaStavby, [](const KN_PS &right) { return right.FormatText(); });
}

void KN_LV_Ex::AddOchranaItem(quint32 ZPOCHR_KOD, const QString &text)
{
    const auto listed = std::ranges::find(protections, ZPOCHR_KOD, &Ochrany_item::ZPOCHR_KOD);
    if (listed == protections.end()) {
        protections.push_back({ZPOCHR_KOD, text});
        return;
    }
    if (!listed->text.isEmpty())
        listed->text += ", ";
    listed->text += text;
}
