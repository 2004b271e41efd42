#include "views/datacard/landcomparisontab.h"

#include "foundation/number.h"
#include "valuation/comparables.h"
#include "valuation/open/openvaluation.h"
#include "views/datacard/tabcontrols.h"

static constexpr int lockButton = 1314;

static bool isUsed(const DKarta_PorovnavaciP_Item &part)
{
    return part.druh != category::None;
}

View_DKarta_Poz_Porovnavaci::View_DKarta_Poz_Porovnavaci(const CardKey &key, QWidget *parent)
    : CardTab(key, parent)
{
    form.wide(1000);
    form.group("Porovnávací hodnota pozemku", 1212);
    addTable();
    addPriceLock(form, lockButton, [this] { toggleLock(); });
    addResult(1015, 1014, "Porovnávací hodnota celkem", [this] { return land().porovnavaci_hodnota_parcela; });
    addHelp(
        1300, "Porovnávací hodnota pozemku",
        "Pozemek se automaticky zařadí celou výměrou do kategorie druh - využití (podle LV).\r\n\r\nČást pozemku lze "
        "ohodnotit jinou cenou.\r\nVýměra základní části se pak automaticky sníží (až na nulu).\r\nV tabulce Cenové "
        "údaje a v Přehledu nemovitostí je pak (průměrná) jednotková cena označena znakem suma.\r\n\r\nJednotkovou "
        "cenu (pro základní kategorii) lze nastavovat hromadně v přehledu nemovitostí.\r\n(to je vhodné hlavně při "
        "větším počtu pozemků).\r\n\r\nParkovací stání (ks) se ocení jednotkovou cenou za kus.\r\nJe nutné současně "
        "vyplnit i výměru - aby se o ní patřičně snížila základní výměra pozemku.");
}

bool View_DKarta_Poz_Porovnavaci::canDivide(const Part &part) const
{
    return &part != &land().PlochaZ && land().Ceny_Lock != DKarta_PorovnavaciP::AgriculturalPrices;
}

void View_DKarta_Poz_Porovnavaci::addTable()
{
    using Column = GridColumn<Part>;
    const auto isOwnPart = [this](const Part &part) { return isUsed(part) && canDivide(part); };
    const auto isCounted = [](const Part &part) { return isUsed(part) && part.kategorie_jednotka == AreaUnit::Pieces; };
    const auto markComputed = [](const Part &part, Cell &cell) {
        if (isUsed(part) && !cell.editable)
            cell.ground = computedGround;
    };
    const auto markCut = [](const Part &part, Cell &cell) {
        if (part.vymera_zadana == 0)
            return;
        cell.ground = look::Colour::RedMark;
        cell.suffix = " z " + FormatGrouped0(part.vymera_zadana);
    };
    const auto aboutCut = [](const Part &part) {
        return part.vymera_zadana == 0 ? QString()
                                       : QString("Zadáno %1 m2, víc než %2 m2 se do pozemku nevejde.")
                                             .arg(FormatGrouped0(part.vymera_zadana), FormatGrouped0(part.vymera));
    };
    const auto onlyOwnParts = [isOwnPart](const Part &part, Cell &cell) {
        if (!isOwnPart(part))
            cell = Cell();
    };

    Grid *table = addGrid(1166);
    const auto partAt = [this](int row) -> Part & { return *land().allParts()[std::size_t(row)]; };
    RowCommands *rows = addRowCommands(table, {.caption = "Porovnávací hodnota pozemku",
                                               .remove = [partAt](int row) { partAt(row) = {}; },
                                               .mayRemove = [=](int row) { return isOwnPart(partAt(row)); }});
    table->setRecords([this] { return land().allParts(); },
                      {
                          categoryColumn(),
                          Column("Výměra m2", 92, &Part::vymera)
                              .editIf(isOwnPart)
                              .needed(isOwnPart)
                              .adapt(markComputed)
                              .adapt(markCut)
                              .tip(aboutCut)
                              .onEdit([](Part &part) { part.vymera_zadana = 0; }),
                          Column("Počet ks", 62, &Part::ks).editIf(isCounted).needed(isCounted),
                          priceColumn(),
                          Column("Hodnota", 90, &Part::hodnota).decimals(0).suffix(" Kč").adapt(markComputed),
                          rows->bin<Part>().adapt(onlyOwnParts),
                      });
    table->fitRows();
}

GridColumn<DKarta_PorovnavaciP_Item> View_DKarta_Poz_Porovnavaci::categoryColumn()
{
    const auto choose = [this](Part &part, const CellClick &where) {
        const auto id = chooseAtCell(landCategoryMenu({}, true), where);
        if (const auto chosen = id ? chosenCategory(*id) : std::nullopt) {
            part.setCategory(*chosen);
            changed();
        }
    };
    const auto offerMenu = [this](const Part &part, Cell &cell) {
        cell.clickable = cell.tabStop = canDivide(part);
        if (!cell.clickable)
            return;
        cell.icons = {look::icon(menuIcon)};
        if (!isUsed(part)) {
            cell = QString("část pozemku za jinou cenu");
            cell.colour = look::Colour::Faint;
        }
    };
    const auto name = [](const Part &part) { return part.kategorie().text; };
    return GridColumn<Part>("Kategorie", 220, name).stretch().onClick(choose).adapt(offerMenu);
}

GridColumn<DKarta_PorovnavaciP_Item> View_DKarta_Poz_Porovnavaci::priceColumn()
{
    const auto isLost = [this](const Part &part) {
        return isUsed(part) && land().hasLostPrice(part, *g_Posudek.marketEvaluation);
    };
    const auto aboutLost = [=, this](const Part &part) {
        const bool isFarmland = land().Ceny_Lock == DKarta_PorovnavaciP::AgriculturalPrices; // its price can't be typed
        return isFarmland && isLost(part)
                   ? QString("Analýza trhu už pro tento druh pozemku cenu nemá. Platí poslední známá.")
                   : lostPriceText(isLost(part));
    };
    const auto showPrice = [=, this](const Part &part, Cell &cell) {
        cell.editable = false;
        cell.suffix = part.kategorie_jednotka == AreaUnit::Pieces ? " Kč/ks" : " Kč/m2";
        if (isUsed(part) || &part == &land().PlochaZ)
            showUnitPrice(cell, land().isLocked(part, *g_Posudek.marketEvaluation), isLost(part));
    };
    return GridColumn<Part>("Jednotková cena", 120, &Part::cena_m2)
        .orBelow()
        .edit()
        .adapt(showPrice)
        .tip(aboutLost)
        .onEdit([](Part &part) { part.puvod = PriceOrigin::Entered; });
}

void View_DKarta_Poz_Porovnavaci::toggleLock()
{
    QStringList replaced;
    for (const Part *part : land().allParts())
        replaced += replacedPrice(GetKategorieText(part->druh), part->cena_m2,
                                  g_Posudek.marketEvaluation->chosenPrice(part->druh));
    if (!confirmPriceLock(land().Ceny_Lock != DKarta_PorovnavaciP::EnteredPrices, replaced, false))
        return;
    land().toggleLock();
    changed();
}

void View_DKarta_Poz_Porovnavaci::showCard()
{
    if (land().Ceny_Lock == DKarta_PorovnavaciP::AgriculturalPrices)
        showPriceLock(form[lockButton], true, "Zemědělské pozemky");
    else
        showPriceLock(form[lockButton], land().Ceny_Lock != DKarta_PorovnavaciP::EnteredPrices);
}
