#include "datacard/store/pricechanges.h"

#include "cadastre/codelists.h"
#include "cadastre/registers/territorytables.h"
#include "datacard/cardparts.h"
#include "datacard/progress.h"
#include "datacard/store/cardfile.h"
#include "datacard/store/subjectsums.h"
#include "datacard/unleasedareas.h"
#include "foundation/joined.h"
#include "foundation/number.h"
#include "valuation/comparables.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"

// The valued shares by the list of owners. Files of earlier versions hold only prices of whole properties.
static QHash<CardKey, double> listedShares(const PosudekLV &list)
{
    QHash<CardKey, double> shares;
    for (const PosudekLVitem &entry : list.LV) {
        if (entry.VL_LIST.empty())
            continue;
        double share = 0;
        for (const PosudekVlItem &owner : entry.VL_LIST)
            if (owner.P_JMENOVATEL)
                share += double(owner.P_CITATEL) / double(owner.P_JMENOVATEL);
        for (const quint64 id : entry.NEM_LIST)
            shares.insert({entry.KU, id}, share);
    }
    return shares;
}

// ---- what the cadastre says

static bool countsLand(const DKartaBase &card)
{
    const auto *building = card.as<DKartaStavba>();
    return includesLand(card.DK_Typ) || (building && building->PozOdpocet.Odpocet);
}

static RecordedFacts recordedFacts(const DKartaBase &card)
{
    RecordedFacts facts;
    const KN_ParcelaBase &land = *findPart<KN_ParcelaBase>(card);
    if (isLand(card.DK_Typ)) { // under a building it is built up sooner or later
        facts.landKind = land.DRUPOZ_KOD;
        facts.landUse = land.ZPVYPA_KOD;
    }
    if (countsLand(card))
        facts.area = land.VYMERA_PARCELY;
    if (const auto *building = card.as<DKartaStavba>()) {
        facts.building = building->stavbaKN.IdKN;
        facts.buildingUse = building->stavbaKN.ZPVYBU_KOD;
    }
    if (const auto *unit = card.as<DKartaJednotka>())
        facts.unitUse = unit->jednotkaKN.ZPVYJE_KOD;
    return facts;
}

static QString changeOf(const QString &before, const QString &now)
{
    const auto named = [](const QString &text) { return text.isEmpty() ? "neuvedeno" : text; };
    return before == now ? QString() : named(before) + " → " + named(now);
}

static QString landKindOf(const RecordedFacts &facts)
{
    return joined({DRUPOZ_Table.name(facts.landKind), ZPVYPA_Table.name(facts.landUse)}, " - ");
}

// Another building is told as such, see sheetupdate.h.
static QString changesBetween(const RecordedFacts &before, const RecordedFacts &now)
{
    const QString area = changeOf(FormatGrouped0(before.area), FormatGrouped0(now.area));
    return joined({changeOf(landKindOf(before), landKindOf(now)),
                   before.building == now.building
                       ? changeOf(ZPVYBU_Table.name(before.buildingUse), ZPVYBU_Table.name(now.buildingUse))
                       : QString(),
                   changeOf(ZPVYJE_Table.name(before.unitUse), ZPVYJE_Table.name(now.unitUse)),
                   area.isEmpty() ? area : "výměra " + area + " m2"});
}

static double valuedShare(const DKarta_Ceny &ceny)
{
    return ceny.Podil_Zadan ? ceny.Podil_Hodnota : 1;
}

// ---- one property in one state, before and after

namespace {

struct Compared {
    const PosudekData &valuation;
    const DKartaBase &card;
    bool future;
    double formerPrice, formerShare;
    RecordedFacts before, now;

    double price() const { return card.CenyRekap.priceOfShare(future); }
    QString shown(double price) const { return FormatGrouped0(RoundPrice(price, valuation.metodika->zaokrouhlovani)); }
    bool isNewlyPriced() const;
    QString changes() const;
    QString changeOfShare() const;
    bool isFollowed() const;

private:
    bool followsKind() const;
    bool followsArea() const;
    QString staleIncome() const;
};

bool Compared::isNewlyPriced() const
{
    constexpr double lastDecimal = 0.01; // of a price in a file
    return std::abs(price() - formerPrice) > lastDecimal && shown(price()) != shown(formerPrice);
}

QString Compared::changes() const
{
    return joined({changesBetween(before, now), staleIncome()});
}

QString Compared::changeOfShare() const
{
    const auto perCent = [](double share) { return FormatGrouped2(share * 100) + " %"; };
    const QString change = changeOf(perCent(formerShare), perCent(valuedShare(card.CenyRekap)));
    return change.isEmpty() ? change : "oceňovaný podíl " + change;
}

// Whether the price takes account of all that has changed.
bool Compared::isFollowed() const
{
    const bool isSameKind = before.landKind == now.landKind && before.landUse == now.landUse;
    const bool isSameUse = before.buildingUse == now.buildingUse && before.unitUse == now.unitUse;
    return isSameUse && (isSameKind || followsKind()) && (before.area == now.area || followsArea())
           && staleIncome().isEmpty();
}

// The analysis or the farmland's table has priced the land as what it is by now.
bool Compared::followsKind() const
{
    const auto *parcel = card.as<DKartaParcela>();
    if (!parcel || finalMethod(card, future) != Method::Comparative)
        return false;
    const DKarta_PorovnavaciP &land = parcel->PorovnavaciP;
    return land.PlochaZ.druh == now.landKind && land.isLocked(land.PlochaZ, *valuation.marketEvaluation);
}

// With the former area the price would be another one.
bool Compared::followsArea() const
{
    const CardPointer former = copyOf(card);
    findPart<KN_ParcelaBase>(*former)->VYMERA_PARCELY = before.area;
    if (auto *parcel = former->as<DKartaParcela>())
        followParcelArea(*parcel, now.area);
    former->RecalculateFully(valuation);
    return former->CenyRekap.priceOfShare(future) != price();
}

// The areas of the income method where they still aren't those of the parcel.
QString Compared::staleIncome() const
{
    const auto *parcel = card.as<DKartaParcela>();
    if (!parcel || before.area == now.area || !card.UsesVynosova())
        return {};
    const double area = parcel->Vynosova.pronajate_m2 + parcel->Vynosova.nepronajate_m2;
    return area == 0 || area == now.area ? QString()
                                         : QString("výnosová metoda počítá s %1 m2").arg(FormatGrouped0(area));
}

} // namespace

// ---- all properties

static std::vector<bool> statesOf(const PosudekMetodika &metodika)
{
    return metodika.CenaSB ? std::vector{false, true} : std::vector{false};
}

FormerPrices::FormerPrices(const CardLists &cards, const PosudekMetodika &metodika, const PosudekLV &list)
{
    const QHash<CardKey, double> shares = listedShares(list);
    const std::vector<DKartaBase *> all = cards.all();
    prices.reserve(qsizetype(all.size()));
    for (const DKartaBase *card : all)
        for (const bool future : statesOf(metodika)) {
            const CardKey key = {card->KU, card->IdKN, future};
            const DKartaBase *speaker = cardOfState(cards, key);
            if (!speaker)
                continue;
            DKarta_Ceny ceny = speaker->CenyRekap;
            if (ceny.Podil_Hodnota == unknownShare) {
                ceny.Podil_Hodnota = shares.value(key.inState(false), 1);
                ceny.Podil_Zadan = shares.contains(key.inState(false));
            }
            prices.insert(key, {ceny.priceOfShare(future), valuedShare(ceny), recordedFacts(*speaker)});
        }
}

QString FormerPrices::changesTo(const CardLists &cards, const PosudekData &valuation) const
{
    QString changed, kept;
    const auto compare = [&](const LV_Item &sheet, const PropertyPointer &property, bool future) {
        const CardKey key = {sheet.KU_Kod, idOf(property), future};
        const auto former = prices.find(key);
        const DKartaBase *card = cardOfState(cards, key);
        if (former == prices.end() || !card)
            return;
        const Compared price = {valuation,           *card, future, former->price, former->share, former->facts,
                                recordedFacts(*card)};
        if (!price.isNewlyPriced() && price.before == price.now)
            return;
        const QString changes = price.changes();
        const QString name =
            QString("  LV %1 %2, %3%4:  ")
                .arg(sheet.LV_Cislo)
                .arg(KU_Table.name(sheet.KU_Kod), FormatNemText(property), future ? ", budoucí stav" : "");
        const bool isToldForNow = future && card == cardOfState(cards, key.inState(false));
        if (price.isNewlyPriced()) {
            const QString reasons = joined({changes, price.changeOfShare()});
            changed += name + price.shown(former->price) + " → " + price.shown(price.price()) + " Kč"
                       + (reasons.isEmpty() ? reasons : "  (" + reasons + ')') + "\r\n";
        } else if (!changes.isEmpty() && price.price() != 0 && !isToldForNow && !price.isFollowed())
            kept += name + changes + ", cena zůstává " + price.shown(price.price()) + " Kč\r\n";
    };
    for (const auto &sheet : valuation.sheets->items)
        sheet->forEachValued([&](PropertyKind, auto &property) {
            for (const bool future : statesOf(*valuation.metodika))
                compare(*sheet, &property, future);
        });
    if (!changed.isEmpty())
        changed.prepend("Ceny, které se načtením změnily (dosud → nyní):\r\n");
    if (!kept.isEmpty())
        kept.prepend("Nemovitosti, které se v katastru změnily, ale jejich cena ne:\r\n");
    return changed + kept;
}
