#include "datacard/facts/construction.h"

#include "cadastre/registers/buildingattributes.h"
#include "cadastre/registers/ruianbuilding.h"
#include "datacard/facts/changes.h"
#include "foundation/rounding.h"

#include <algorithm>
#include <limits>

using Element = DKarta_Provedeni_Konstrukce;

std::span<const Field> DKarta_Provedeni_Konstrukce::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_Provedeni_Konstrukce::ID>("ID"),
        field<&DKarta_Provedeni_Konstrukce::DataType>("DataType"),
        field<&DKarta_Provedeni_Konstrukce::Nazev>("Nazev"),
        field<&DKarta_Provedeni_Konstrukce::Popis>("Popis"),
        field<&DKarta_Provedeni_Konstrukce::PopisKod>("PopisKod"),
        field<&DKarta_Provedeni_Konstrukce::RozPodil>("RozPodil"),
        field<&DKarta_Provedeni_Konstrukce::Dokonceno>("Dokonceno"),
        field<&DKarta_Provedeni_Konstrukce::Naklady>("Naklady"),
        field<&DKarta_Provedeni_Konstrukce::RozKomentar>("RozKomentar"),
    };
    return table;
}

std::span<const Field> DKarta_Provedeni::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_Provedeni::rozestavenost>("rozestavenost"),
        field<&DKarta_Provedeni::Dokonceno>("Dokonceno"),
        field<&DKarta_Provedeni::Naklady>("Naklady"),
        field<&DKarta_Provedeni::Konstrukce>("Konstrukce"),
    };
    return table;
}

CodeTable elementDescriptions(quint32 ID)
{
    const auto all = standardElements();
    const auto found = std::ranges::find(all, ID, &StandardElement::ID);
    return found != all.end() ? found->descriptions : CodeTable();
}

void DKarta_Provedeni::Reset()
{
    rozestavenost = Finished;
    Konstrukce.clear();
}

// Made once, so that all cards share the texts.
static const std::vector<Element> &initialElements()
{
    static const std::vector<Element> elements = [] {
        std::vector<Element> list;
        for (const StandardElement &standard : standardElements())
            list.push_back(
                {.ID = standard.ID, .DataType = standard.type, .Nazev = standard.name, .RozPodil = standard.share});
        for (const quint32 own : {0, 1, 2})
            list.push_back({.ID = Element::Optional + own, .DataType = Element::UserNamed});
        return list;
    }();
    return elements;
}

void DKarta_Provedeni::InitKonstrukce(const CUZK_RUIAN_Stavba &building)
{
    if (!Konstrukce.empty())
        return;
    Konstrukce = initialElements();
    describeWalls(building);
}

void DKarta_Provedeni::describeWalls(const CUZK_RUIAN_Stavba &building)
{
    const auto walls = std::ranges::find(Konstrukce, Element::Walls, &Element::DataType);
    if (!building.Konst || walls == Konstrukce.end() || walls->PopisKod || !walls->Popis.isEmpty())
        return;
    walls->PopisKod = building.Konst;
    walls->Popis = codeText(DruhKonstrukceTable, int(building.Konst));
}

bool DKarta_Provedeni::Recalculate()
{
    if (rozestavenost < ByElements)
        return false;
    double completion = 0;
    quint64 costs = 0;
    for (const Element &part : Konstrukce) {
        completion += part.Dokonceno * part.RozPodil / 100;
        costs += part.Naklady;
    }
    Changes changes;
    changes.store(Dokonceno, roundHalfUp(completion));
    changes.store(Naklady, quint32(std::min<quint64>(costs, std::numeric_limits<quint32>::max())));
    return changes.any();
}
