#include "cadastre/sheet.h"

#include "cadastre/rightssummary.h"

#include <algorithm>
#include <unordered_set>

std::span<const Field> KN_LV::fields()
{
    static constexpr Field table[] = {
        field<&KN_LV::Tel_ID>("Tel_ID"),     field<&KN_LV::KU_Kod>("KU_Kod"), field<&KN_LV::LV_Cislo>("LV_Cislo"),
        field<&KN_LV::Platnost>("Platnost"), field<&KN_LV::Obec>("Obec"),     field<&KN_LV::CisRada>("CisRada"),
    };
    return table;
}

void KN_LV::WriteSchema(XmlNode node) const
{
    const auto describe = [&node](const char *name, const char *meaning) {
        XmlNode element = node.add("xs:element");
        element.setAttribute("name", name);
        element.setAttribute("type", "xs:unsignedInt");
        element.add("xs:annotation").add("xs:documentation", meaning);
    };
    describe("KU_Kod", "Kód katastrálního území dle CUZK");
    describe("LV_Cislo", "Číslo listu vlastnictví v KN");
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

void KN_LV_Ex::MarkSuperiorJpv()
{
    for (auto *part : {&CastB1, &CastC, &CastD}) {
        std::unordered_set<quint64> superior;
        for (const KN_JPV &relation : *part)
            superior.insert(relation.NADRIZ_HJPV_ID);
        superior.erase(0);
        for (KN_JPV &relation : *part)
            relation.isSuperior |= superior.contains(relation.HJPV_ID);
    }
}

bool KN_LV_Ex::IsParcelInSubject(quint64 IdKN) const
{
    if (const auto parcel = std::ranges::find(Parcely, IdKN, &KN_ParcelaBase::IdKN); parcel != Parcely.end())
        return parcel->inSubject;
    const auto parcel = std::ranges::find(ParcelyZE, IdKN, &KN_ParcelaBase::IdKN);
    return parcel != ParcelyZE.end() && parcel->inSubject;
}

// ---- relations of one item

static KN_JPV_Souhrn summarize(const KN_LV_Ex &sheet, PropertyKind kind, quint64 id, const QString &bank = {})
{
    KN_JPV_Souhrn summary;
    for (const auto *part : {&sheet.CastC, &sheet.CastD})
        for (const KN_JPV &relation : *part)
            if (relation.concernsOwners && namesProperty(relation.Povinni, kind, id))
                summary.Count(relation, bank);
    return summary;
}

KN_JPV_Souhrn KN_LV_Ex::SummarizeRightsOnParcel(quint64 IdKN, const QString &bank) const
{
    return summarize(*this, PropertyKind::Parcel, IdKN, bank);
}

KN_JPV_Souhrn KN_LV_Ex::SummarizeRightsOnStavba(quint64 IdKN, const QString &bank) const
{
    return summarize(*this, PropertyKind::Building, IdKN, bank);
}

KN_JPV_Souhrn KN_LV_Ex::SummarizeRightsOnJednotka(quint64 IdKN, const QString &bank) const
{
    return summarize(*this, PropertyKind::Unit, IdKN, bank);
}

KN_JPV_Souhrn KN_LV_Ex::SummarizeRightsOnPS(quint64 IdKN) const
{
    return summarize(*this, PropertyKind::BuildingRight, IdKN);
}

static void markRelations(KN_LV_Ex &sheet, PropertyKind kind, quint64 id)
{
    for (KN_JPV &relation : sheet.CastB1)
        relation.marked = namesProperty(relation.Opravneni, kind, id);
    for (auto *part : {&sheet.CastC, &sheet.CastD})
        for (KN_JPV &relation : *part)
            relation.marked = relation.concernsOwners && namesProperty(relation.Povinni, kind, id);
    for (KN_Upozorneni &notice : sheet.CastD1)
        notice.marked = std::ranges::any_of(notice.SEZNAM_RIZENI,
                                            [&](const auto &named) { return namesProperty(named, kind, id); });
}

void KN_LV_Ex::MarkJpvForParcel(quint64 IdKN)
{
    markRelations(*this, PropertyKind::Parcel, IdKN);
}

void KN_LV_Ex::MarkJpvForStavba(quint64 IdKN)
{
    markRelations(*this, PropertyKind::Building, IdKN);
}

void KN_LV_Ex::MarkJpvForJednotka(quint64 IdKN)
{
    markRelations(*this, PropertyKind::Unit, IdKN);
}

void KN_LV_Ex::ClearMarks()
{
    forEachItem([](auto &item) { item.marked = false; });
}

void KN_LV_Ex::MarkItem(quint64 IdKN)
{
    forEachItem([IdKN](auto &item) { item.marked |= item.IdKN == IdKN; });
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
