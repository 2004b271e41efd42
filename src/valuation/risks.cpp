#include "valuation/risks.h"

#include "cadastre/codelists.h"
#include "cadastre/registers/territorytables.h"

#include <algorithm>

std::span<const Field> Riziko::fields()
{
    static constexpr Field table[] = {
        field<&Riziko::is_riziko>("is_riziko"),         field<&Riziko::r_text>("r_text"),
        field<&Riziko::is_podminka>("is_podminka"),     field<&Riziko::p_text>("p_text"),
        field<&Riziko::hadCondition>("podminka_drive"), inMemory<&Riziko::applies>(),
    };
    return table;
}

std::span<const Field> Rizika_LVC_ID::fields()
{
    static constexpr Field table[] = {
        field<&Rizika_LVC_ID::TEL_ID>("TEL_ID"),         field<&Rizika_LVC_ID::CISLO_TEL>("CISLO_TEL"),
        field<&Rizika_LVC_ID::KATUZE_KOD>("KATUZE_KOD"), field<&Rizika_LVC_ID::HJPV_ID>("HJPV_ID"),
        field<&Rizika_LVC_ID::TYPRAV_KOD>("TYPRAV_KOD"), field<&Rizika_LVC_ID::NAZEV>("NAZEV"),
    };
    return table;
}

std::span<const Field> Rizika_LVC::fields()
{
    static constexpr Field table[] = {
        field<&Rizika_LVC::rizeni>("rizeni"),
        field<&Rizika_LVC::ID>("ID"),
        inherits<Rizika_LVC, Riziko>(),
        inMemory<&Rizika_LVC::seen>(),
    };
    return table;
}

std::span<const Field> Rizika_LVNem_ID::fields()
{
    static constexpr Field table[] = {
        field<&Rizika_LVNem_ID::TEL_ID>("TEL_ID"),
        field<&Rizika_LVNem_ID::CISLO_TEL>("CISLO_TEL"),
        field<&Rizika_LVNem_ID::KATUZE_KOD>("KATUZE_KOD"),
        field<&Rizika_LVNem_ID::Type>("Type"),
        field<&Rizika_LVNem_ID::IdKN>("IdKN"),
    };
    return table;
}

std::span<const Field> Rizika_Ochrany::fields()
{
    static constexpr Field table[] = {
        field<&Rizika_Ochrany::ZPOCHR_KOD>("ZPOCHR_KOD"),
        field<&Rizika_Ochrany::ID>("ID"),
        inherits<Rizika_Ochrany, Riziko>(),
    };
    return table;
}

std::span<const Field> Rizika_KN::fields()
{
    static constexpr Field table[] = {
        field<&Rizika_KN::TEL_ID>("TEL_ID"),
        field<&Rizika_KN::CISLO_TEL>("CISLO_TEL"),
        field<&Rizika_KN::KATUZE_KOD>("KATUZE_KOD"),
        field<&Rizika_KN::Type>("Type"),
        field<&Rizika_KN::IdKN>("IdKN"),
        field<&Rizika_KN::nemovitost_text>("nemovitost_text"),
        field<&Rizika_KN::problem>("problem"),
        inherits<Rizika_KN, Riziko>(),
    };
    return table;
}

std::span<const Field> Rizika_Zaplavy::fields()
{
    static constexpr Field table[] = {
        field<&Rizika_Zaplavy::TEL_ID>("TEL_ID"),
        field<&Rizika_Zaplavy::CISLO_TEL>("CISLO_TEL"),
        field<&Rizika_Zaplavy::KATUZE_KOD>("KATUZE_KOD"),
        field<&Rizika_Zaplavy::Stupen>("Stupen"),
        inherits<Rizika_Zaplavy, Riziko>(),
        inMemory<&Rizika_Zaplavy::found>(),
    };
    return table;
}

std::span<const Field> Rizika_Ostatni::fields()
{
    static constexpr Field table[] = {
        field<&Rizika_Ostatni::Kod>("Kod"),
        field<&Rizika_Ostatni::nazev>("nazev"),
        inherits<Rizika_Ostatni, Riziko>(),
    };
    return table;
}

std::span<const Field> Rizika::fields()
{
    static constexpr Field table[] = {
        field<&Rizika::rating>("rating"),
        field<&Rizika::rating_text>("rating_text"),
        field<&Rizika::pojisteni_zaplava>("pojisteni_zaplava"),
        field<&Rizika::pojisteni_zaplava_text>("pojisteni_zaplava_text"),
        field<&Rizika::isInsuranceProposed>("isInsuranceProposed", {.optional = true}),
        field<&Rizika::rizika_LVC>("rizika_LVC"),
        field<&Rizika::rizika_Ochrany>("rizika_Ochrany"),
        field<&Rizika::rizika_KN>("rizika_KN"),
        field<&Rizika::rizika_zaplavy>("rizika_zaplavy"),
        field<&Rizika::rizika_ostatni>("rizika_ostatni"),
        field<&Rizika::rizika_LVB1>("rizika_LVB1"),
        inMemory<&Rizika::changed>(),
    };
    return table;
}

// ---- code tables

static constexpr IdText riskStates[] = {{1, "Riziko"}, {2, "Komentované omezení (není rizikem)"}};
const CodeTable Riziko::is_rizikoTable = riskStates;

static constexpr IdText ratings[] = {
    {0, "Neuvedeno"},
    {1, "A – snížení ceny do 15 %"},
    {2, "B – snížení ceny o 15–30 %"},
    {3, "C – snížení ceny o více než 30 %"},
};
const CodeTable Rizika::ratingTable = ratings;

enum FloodInsurance { Unnecessary = 1, Recommended = 2 };
static constexpr IdText floodInsurances[] = {{0, ""}, {Unnecessary, "není nutné"}, {Recommended, "doporučuji"}};
const CodeTable Rizika::pojisteni_zaplavaTable = floodInsurances;

constexpr int notInCadastre = 1;
static constexpr IdText otherRisks[] = {
    {notInCadastre, "Nemovitá věc není řádně zapsána v katastru nemovitostí"},
    {2, "Skutečné užívání stavby je v rozporu s její kolaudací"},
    {10, "Dočasná stavba"},
    {30, "Riziko spojené s napojením na inženýrské sítě a energetické zdroje"},
    {40, "Nezbytná cesta"},
    {50, "Historická zástavní práva převzatá do KN"},
    {60, "Výměnek / Budoucí výměnek (neevidovaný v KN)"},
};

// ---- texts

// Neighbouring items of the same sheet share a line, which may tell how many they are.
template <class Item> static QStringList sheetLines(const std::vector<Item> &items, bool longForm, bool withCounts)
{
    QStringList lines;
    for (auto first = items.begin(); first != items.end();) {
        const auto next =
            std::find_if(first, items.end(), [&](const Item &item) { return !onSameSheet(item, *first); });
        lines +=
            QString(longForm ? "LV %1, KÚ %2" : "%1 %2").arg(first->CISLO_TEL).arg(KU_Table.name(first->KATUZE_KOD));
        if (withCounts)
            lines.back() += QString("  %1 x").arg(next - first);
        first = next;
    }
    return lines;
}

QStringList Rizika_LVC::FormatLVs(bool longForm) const
{
    return sheetLines(ID, longForm, false);
}

QStringList Rizika_LVC::FormatRightTypes() const
{
    std::vector<quint32> types;
    QStringList names;
    for (const Rizika_LVC_ID &right : ID) {
        if (right.TYPRAV_KOD != 0 && std::find(types.begin(), types.end(), right.TYPRAV_KOD) == types.end())
            types.push_back(right.TYPRAV_KOD);
        if (!right.NAZEV.isEmpty())
            names += right.NAZEV;
    }
    QStringList lines;
    for (const quint32 type : types)
        lines += TYPRAV_Table.name(type);
    return lines + names;
}

QStringList Rizika_Ochrany::FormatLVs(bool longForm) const
{
    return sheetLines(ID, longForm, true);
}

QString Rizika_Zaplavy::stageText(const QString &separator) const
{
    switch (Stupen) {
    case Q100: return "Q100 - stoletá voda" + separator + "(nejnižší riziko)";
    case Q20: return "Q20 - dvacetiletá voda";
    case Q5: return "Q5 - pětiletá voda" + separator + "(nejvyšší riziko)";
    default: return {};
    }
}

// ---- decisions

void Riziko::judge(State state)
{
    const bool hasCondition = is_podminka || hadCondition;
    is_riziko = state;
    is_podminka = state == Risk && hasCondition;
    hadCondition = state != Risk && hasCondition;
}

void Riziko::nextState()
{
    judge(State((is_riziko + 1) % (Commented + 1)));
}

void Riziko::toggleCommented()
{
    judge(is_riziko == NotEvaluated ? Commented : NotEvaluated);
}

void Riziko::toggleCondition()
{
    if (is_riziko == Risk)
        is_podminka = !is_podminka;
}

void Rizika::InitOstatni()
{
    if (!rizika_ostatni.empty())
        return;
    for (const IdText &risk : otherRisks) {
        Rizika_Ostatni &item = rizika_ostatni.emplace_back();
        item.Kod = quint32(risk.id);
        item.nazev = risk.text;
    }
    changed = true;
}

static bool callForInsurance(const std::vector<Rizika_Zaplavy> &zones)
{
    return std::ranges::any_of(zones,
                               [](const auto &zone) { return zone.applies && zone.Stupen >= Rizika_Zaplavy::Q20; });
}

void Rizika::SetRatingFromZaplavy(bool areFloodsKnown)
{
    const bool isNeeded = callForInsurance(rizika_zaplavy);
    const bool begins = isNeeded && pojisteni_zaplava == 0;
    const bool ends = !isNeeded && areFloodsKnown && isInsuranceProposed;
    if (!begins && !ends)
        return;
    pojisteni_zaplava = begins ? Recommended : 0;
    pojisteni_zaplava_text = codeText(pojisteni_zaplavaTable, int(pojisteni_zaplava));
    isInsuranceProposed = begins;
    changed = true;
}

bool Rizika::deniesNeededInsurance() const
{
    return pojisteni_zaplava == Unnecessary && callForInsurance(rizika_zaplavy);
}

Rizika::Counts Rizika::CountStates() const
{
    Counts counts;
    const auto count = [&](const auto &list, Counts::States &states) {
        for (const Riziko &item : list) {
            states.risks += item.is_riziko == Riziko::Risk;
            states.commented += item.is_riziko == Riziko::Commented;
            counts.conditions += item.is_podminka != 0;
        }
    };
    count(rizika_LVC, counts.LVC);
    count(rizika_Ochrany, counts.Ochrany);
    count(rizika_KN, counts.KN);
    count(rizika_zaplavy, counts.zaplavy);
    count(rizika_ostatni, counts.ostatni);
    counts.commentedLVB1 = int(std::count_if(rizika_LVB1.begin(), rizika_LVB1.end(),
                                             [](const Riziko &item) { return item.is_riziko == Riziko::Commented; }));
    return counts;
}

bool Rizika::HasOstatniRiziko1() const
{
    return std::any_of(rizika_ostatni.begin(), rizika_ostatni.end(), [](const Rizika_Ostatni &item) {
        return item.Kod == notInCadastre && item.is_riziko == Riziko::Risk;
    });
}
