#include "cadastre/rightssummary.h"

#include "cadastre/sheet.h"

#include <algorithm>
#include <numeric>

// clang-format off
constinit const std::array<Bank, 43> Banky_Seznam = {{
    {29045371, "Air Bank a.s."},
    {14028999, "AS Inbank, odštěpný závod"},
    {24131768, "Bank Gutmann Aktiengesellschaft, pobočka Česká republika"},
    {4253434, "Bank of China (CEE) Ltd. Prague Branch"},
    {7662645, "Bank of Communications Co., Ltd.,  Prague Branch odštěpný závod"},
    {63492555, "Banka CREDITAS a.s."},
    {23812796, "Banking Circle S.A., Czech Republic"},
    {6325416, "BNP Paribas S.A., pobočka Česká republika"},
    {28198131, "Citibank Europe plc, organizační složka"},
    {47610921, "COMMERZBANK Aktiengesellschaft, pobočka Praha"},
    {63078333, "Česká exportní banka, a.s."},
    {45244782, "Česká spořitelna, a.s."},
    {1350, "Československá obchodní banka, a. s."},
    {13584324, "ČSOB Hypoteční banka, a.s."},
    {49241397, "ČSOB Stavební spořitelna, a.s."},
    {60433566, "Deutsche Bank Aktiengesellschaft Filiale Prag, organizační složka"},
    {14411938, "FCM BANK Praha, odštěpný závod"},
    {61858374, "Fio banka, a.s."},
    {7482728, "HSBC Continental Europe, Czech Republic"},
    {5638216, "Industrial and Commercial Bank of China Limited, Prague Branch, odštěpný závod"},
    {49279866, "ING Bank N.V."},
    {47115378, "J&T BANKA, a.s."},
    {45317054, "Komerční banka, a.s."},
    {27943445, "mBank S.A., organizační složka"},
    {60192852, "Modrá pyramida stavební spořitelna, a.s."},
    {25672720, "MONETA Money Bank, a.s."},
    {47115289, "MONETA Stavební Spořitelna, a.s."},
    {44848943, "Národní rozvojová banka, a.s."},
    {26080222, "Oberbank AG pobočka Česká republika"},
    {7639996, "PARTNER BANK AKTIENGESELLSCHAFT, odštěpný závod"},
    {9727094, "Partners Banka, a.s."},
    {5658446, "PKO BP S.A., Czech Branch"},
    {47116129, "PPF banka a.s."},
    {6718159, "Privatbanka, a.s., pobočka Česká republika"},
    {49241257, "Raiffeisen stavební spořitelna a.s."},
    {49240901, "Raiffeisenbank a.s."},
    {28949587, "Saxo Bank A/S, organizační složka"},
    {7920245, "SMBC Bank EU AG Prague Branch"},
    {60197609, "Stavební spořitelna České spořitelny, a.s."},
    {25307835, "TRINITY BANK a.s."},
    {64948242, "UniCredit Bank Czech Republic and Slovakia, a.s."},
    {671126, "Volksbank Raiffeisenbank Nordoberpfalz eG pobočka Cheb"},
    {48550019, "Všeobecná úverová banka a.s., pobočka Praha"},
}};
// clang-format on

// Right types, as the office codes them. What counts as a pledge or as a restriction here is this summary's own matter.
static bool isOtherPledge(quint32 type)
{
    static constexpr quint32 types[] = {31, 33, 34, 103, 130, 185, 238, 245, 283, 286};
    return std::ranges::binary_search(types, type);
}

static bool isRestriction(quint32 type)
{
    static constexpr struct {
        quint32 first, last;
    } types[] = {{68, 78},   {97, 100},  {104, 106}, {110, 110}, {112, 112}, {114, 114},
                 {127, 128}, {135, 135}, {137, 139}, {145, 154}, {165, 165}, {169, 179},
                 {216, 216}, {229, 229}, {239, 244}, {252, 252}, {281, 281}, {297, 297}};
    return std::ranges::any_of(types, [type](auto range) { return type >= range.first && type <= range.last; });
}

static bool isOf(const KN_OsobaBase &person, const QString &bank)
{
    return !bank.isEmpty() && person.nazev->startsWith(bank);
}

void KN_JPV_Souhrn::countPledge(const KN_JPV &relation, const QString &bank)
{
    for (const KN_OsobaBase &creditor : relation.Opravneni.Osoby) {
        const auto listed = std::ranges::find(Banky_Seznam, creditor.ico, &Bank::ico);
        if (isOf(creditor, bank))
            ++counters[NamedBankPledges];
        else if (listed != Banky_Seznam.end())
            ++counters[std::size_t(FirstBank + (listed - Banky_Seznam.begin()))];
        else
            ++counters[OtherPledges];
    }
}

void KN_JPV_Souhrn::Count(const KN_JPV &relation, const QString &bank)
{
    const quint32 type = relation.TYP_PRAVNIHO_VZTAHU;
    switch (type) {
    case 32: countPledge(relation, bank); return;
    case 195: // a ban to sell or burden
    case 230: // to sell
    case 231: // to burden
    case 237: // to sell and burden
        if (std::ranges::any_of(relation.Opravneni.Osoby, [&](const auto &person) { return isOf(person, bank); })) {
            counters[NamedBankSaleBans] += type != 231;
            counters[NamedBankBurdenBans] += type != 230;
        }
        return;
    case 163:
    case 253: ++counters[ExecutorPledges]; return;
    case 55: ++counters[UnitOwnership]; return;
    }
    ++counters[isOtherPledge(type) ? OtherPledges : isRestriction(type) ? Restrictions : OtherRights];
}

quint32 KN_JPV_Souhrn::bankPledges() const
{
    return std::reduce(counters.begin() + FirstBank, counters.begin() + ExecutorPledges);
}

// ---- all items of a sheet

RightsOfItems::RightsOfItems(const KN_LV_Ex &sheet)
{
    for (const auto *part : {&sheet.CastC, &sheet.CastD})
        for (const KN_JPV &relation : *part) {
            if (!relation.concernsOwners)
                continue;
            for (const KN_ParcelaBase &parcel : relation.Povinni.Parcely)
                add(relation, PropertyKind::Parcel, parcel.IdKN);
            for (const KN_StavbaBase &building : relation.Povinni.Stavby)
                add(relation, PropertyKind::Building, building.IdKN);
            for (const KN_JednotkaJPV &unit : relation.Povinni.Jednotky)
                add(relation, PropertyKind::Unit, unit.id);
            for (const KN_PSBase &right : relation.Povinni.PravaStavby)
                add(relation, PropertyKind::BuildingRight, right.id);
        }
}

void RightsOfItems::add(const KN_JPV &relation, PropertyKind kind, quint64 IdKN)
{
    std::vector<const KN_JPV *> &known = relations[{.kind = kind, .id = IdKN}];
    if (known.empty() || known.back() != &relation) // it may name an item twice
        known.push_back(&relation);
}

KN_JPV_Souhrn RightsOfItems::of(PropertyKind kind, quint64 IdKN) const
{
    KN_JPV_Souhrn summary;
    const PropertyKey key = {.kind = kind == PropertyKind::OldParcel ? PropertyKind::Parcel : kind, .id = IdKN};
    if (const auto found = relations.find(key); found != relations.end())
        for (const KN_JPV *relation : *found)
            summary.Count(*relation);
    return summary;
}
