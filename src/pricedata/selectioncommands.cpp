#include "pricedata/selectioncommands.h"

#include "foundation/user.h"

#include <algorithm>
#include <map>

static const QString addTerritoryCaption = "Přidat katastrální území";

static bool knowsNeighbours(const CUZK_RUIAN_Manager &ruian)
{
    return ruian.checkAreas("k určení sousedících katastrálních území", addTerritoryCaption);
}

static QList<quint32> withNeighbours(quint32 KU, const CUZK_RUIAN_Manager &ruian)
{
    QList<quint32> codes = {KU};
    if (const auto *area = ruian.areas().find(KU))
        codes += QList<quint32>(area->Border.begin(), area->Border.end());
    return codes;
}

// ---- adding

static const QString listsOnlyData = "Seznam obvykle zobrazuje pouze KÚ kde jsou dostupné cenové údaje.";

// They are listed also without data: those are the ones to order.
static void addTerritories(TerritoryTree &tree, const QList<quint32> &codes)
{
    PriceDataSelection &selection = tree.selection;
    for (const quint32 KU : codes)
        if (const auto place = placeOfTerritory(KU)) {
            selection.territories += KU;
            selection.municipalities.insert(place->municipality->kod);
            selection.districts.insert(place->district->kod);
        }
    tree.fill();
}

static QString municipalityLines(const MunicipalityRow &municipality)
{
    return QString::asprintf("    obec:  %s (%u)\r\n    okres: ", municipality.nazev, municipality.kod)
           + OKRES_Table.name(municipality.okres) + "\r\n\r\n";
}

bool OnAddMunicipality(TerritoryTree &tree, quint32 code)
{
    const MunicipalityRow *municipality = OBEC_Table.find(code);
    if (!municipality
        || !user::confirm("Přidat do výběru\r\n" + municipalityLines(*municipality) + "Zařadí se všechna KÚ v obci.\r\n"
                              + listsOnlyData,
                          "Přidat obec"))
        return false;
    QList<quint32> codes;
    for (const KuRow *territory : territoriesOf(*municipality))
        codes += territory->kod;
    addTerritories(tree, codes);
    return true;
}

static bool confirmTerritory(quint32 KU, bool neighbours)
{
    const auto place = placeOfTerritory(KU);
    return place
           && user::confirm(QString::asprintf("Přidat do výběru\r\n    KÚ:      %s (%u)%s\r\n", place->territory->nazev,
                                              KU, neighbours ? " + sousední" : "")
                                + municipalityLines(*place->municipality) + "Zařadí se vybrané KÚ"
                                + (neighbours ? " + sousední KÚ" : "") + ".\r\n" + listsOnlyData,
                            addTerritoryCaption);
}

bool OnAddTerritory(TerritoryTree &tree, quint32 KU)
{
    if (!confirmTerritory(KU, false))
        return false;
    addTerritories(tree, {KU});
    return true;
}

bool OnAddTerritoryAndNeighbours(TerritoryTree &tree, quint32 KU, const CUZK_RUIAN_Manager &ruian)
{
    if (!knowsNeighbours(ruian) || !confirmTerritory(KU, true))
        return false;
    addTerritories(tree, withNeighbours(KU, ruian));
    return true;
}

// ---- replacing

// Selects what the function gives for each territory of the sheets and the box around its sheets.
template <class Surroundings>
static void selectAround(TerritoryTree &tree, std::span<const SheetPlace> sheets, Surroundings surroundings)
{
    if (sheets.empty())
        return;
    std::map<quint32, geo::Box> boxes;
    for (const SheetPlace &sheet : sheets)
        extend(boxes[sheet.KU], sheet.box);
    tree.selection.territories.clear();
    for (const auto &[KU, box] : boxes)
        tree.selection.territories += surroundings(KU, box);
    tree.selection.DeriveDistrictsAndMunicipalities();
    tree.selection.display = PriceDataSelection::OnlySelected;
    tree.fill();
}

void OnAddValuationTerritories(TerritoryTree &tree, std::span<const SheetPlace> sheets)
{
    selectAround(tree, sheets, [](quint32 KU, const geo::Box &) { return KU; });
}

void OnAddValuationTerritoriesAndNeighbours(TerritoryTree &tree, std::span<const SheetPlace> sheets,
                                            const CUZK_RUIAN_Manager &ruian)
{
    if (knowsNeighbours(ruian))
        selectAround(tree, sheets, [&](quint32 KU, const geo::Box &) { return withNeighbours(KU, ruian); });
}

void OnAddTerritoriesWithinDistance(TerritoryTree &tree, std::span<const SheetPlace> sheets,
                                    const CUZK_RUIAN_Manager &ruian)
{
    if (!knowsNeighbours(ruian))
        return;
    selectAround(tree, sheets, [&](quint32 KU, geo::Box box) {
        QList<quint32> codes = {KU};
        ExpandBox(box, tree.selection.distance * 1000.0);
        for (const auto &area : ruian.areas().list())
            if (!box.isEmpty() && overlap(area.box, box))
                codes += area.KOD;
        return codes;
    });
}

void OnClearSelection(TerritoryTree &tree)
{
    if (!user::confirm("Vymazat nastavený výběr okresů, obcí a KÚ ?", "Výběr KÚ", user::Icon::Warning))
        return;
    tree.selection.clearPlaces();
    tree.fill();
}

// ---- ordering

std::vector<PriceMonths> OnOrderMissing(const TerritoryTree &tree)
{
    const PriceDataSelection &selection = tree.selection;
    if (selection.territories.isEmpty() || selection.years.empty()
        || !user::confirm(
            "Vytvořit objednávku na chybějící cenové údaje ?\r\n\r\nPodle vybraných KÚ a roků.\r\n\r\n\r\n"
            "UPOZORNĚNÍ:\r\n\r\nChybějící údaje se vyhodnocují podle ZPRACOVANÝCH CÚ.\r\n"
            "(po stažení sestav CÚ je nutné zadat jejich zpracování - jinak nebudou zde vidět)",
            "Objednávka CÚ"))
        return {};
    std::vector<PriceMonths> order;
    CacheListing cache;
    for (const quint32 KU : selection.territories)
        std::ranges::copy(CenoveUdajeCacheInfo(KU, cache).missingMonths(selection.years, tree.today),
                          std::back_inserter(order));
    if (order.empty())
        user::tell("Ve vybraných KÚ a letech žádné cenové údaje nechybí.", "Objednávka CÚ");
    return order;
}
