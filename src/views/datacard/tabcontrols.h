// Controls and columns that several tabs of a data card have.
#pragma once

#include "datacard/arealayout.h"
#include "views/datacard/cardtab.h"

// Of cells that the program works out.
inline constexpr look::Colour computedGround = look::Colour::Ground;
// Of cells that open a menu, and of values that are decided elsewhere.
inline constexpr char menuIcon[] = "arrow-down", lockedIcon[] = "lock";
// Why a value can't be entered on the card.
inline constexpr char sharedByAll[] =
    "Zadává se společně pro celé ocenění: Analýza nájemného - Výnosová metoda společné údaje.";

// ---- rows of areas and rents

bool isMeasured(const AreaRow &row);
bool isCounted(const AreaRow &row);
// Whether the row brings nothing without its area or pieces.
template <class Row> bool needsSize(const Row &row)
{
    if constexpr (requires { row.needsSize(); })
        return row.needsSize();
    return true;
}

ComboItems storeyItems(const std::vector<ComboPodlaziItem> &storeys);

// "Umístění": the storeys of the tab's card, or none. A storey that the building no longer has is still shown.
template <class Row> GridColumn<Row> storeyColumn(const CardTab &tab, int width = 80);

// "Kategorie plochy", with the menu of the tab's card.
template <class Row> GridColumn<Row> categoryColumn(CardTab &tab);
void chooseCategory(CardTab &tab, AreaRow &row, const CellClick &where);
// What stands for the rows without one in a table of categories.
void showMissingCategory(Cell &cell);

// "ks", for rows that are counted.
template <class Row> GridColumn<Row> piecesColumn();

// The storey for a new row, or nothing after the user was told to count the storeys first.
std::optional<quint32> storeyOfNewRow(const DKartaBase &card, const QString &caption);

// Opens a model's menu at a cell; the id of what was chosen.
std::optional<qint64> chooseAtCell(const MenuList &menu, const CellClick &where);

// ---- the current price of an unfinished building

inline constexpr char progressTitle[] = "Současná cena rozestavěné stavby";
// Shows the warning with that title only while something is wrong with it.
void showProgressProblem(FormItem &warning, const DKartaBase &card);

// ---- the coefficients K1 to K3

// The check boxes 1204 to 1206 for a method's three switches, and the button 1272 for their names.
void addCoefficients(CardTab &tab, const std::array<FieldRef, 3> &switches, const QString &moreInfo = {});
// Writes the card's names on them.
void showCoefficientNames(CardTab &tab);
inline constexpr std::array coefficientIds = {1204, 1205, 1206};

// ---- unit prices that are locked to an analysis

FormItem &addPriceLock(Form &form, int id, std::function<void()> pressed);
void showPriceLock(FormItem &button, bool isLocked, const QString &lockedText = "Ceny z analýzy");
// What a lock would replace, with its category; empty where the price stays.
QString replacedPrice(const QString &category, double price, std::optional<double> ofAnalysis);
QStringList replacedPrices(const std::vector<DKarta_Vymera_Cena> &prices, const AnalyzaVyhodnoceni &analysis);
// Asks whether to lock prices that are free, or to free locked ones, which are to be explained where a tab can.
bool confirmPriceLock(bool isLocked, QStringList replaced, bool hasComment = true);
// A figure in a cell: with a lock, or with a pencil and to be typed. Red while it is 0.
void showEnteredOrLocked(Cell &cell, bool isLocked);
// The same in bold. Red, too, while the analysis has lost it; then typing the same amount makes it the appraiser's own.
void showUnitPrice(Cell &cell, bool isLocked, bool isLost);
// What its tip says.
QString lostPriceText(bool isLost);

template <class Row> GridColumn<Row> storeyColumn(const CardTab &tab, int width)
{
    GridColumn<Row> column("Umístění", width, &Row::umisteni_ID);
    column.choices([&tab](const Row &) { return storeyItems(storeysOf(tab.card()).choices); }).edit();
    // The list is needed only by an open cell; making it for every row would slow each keystroke down.
    column.fill.back() = [](void *row, Cell &cell) { cell = FormatPodlaziKod(static_cast<Row *>(row)->umisteni_ID); };
    return column;
}

template <class Row> GridColumn<Row> categoryColumn(CardTab &tab)
{
    const auto choose = [&tab](Row &row, const CellClick &where) { chooseCategory(tab, row, where); };
    return GridColumn<Row>("Kategorie plochy", 108, &Row::kategorie_txt)
        .stretch()
        .icon(menuIcon)
        .needed()
        .onClick(choose)
        .tabStop();
}

template <class Row> GridColumn<Row> piecesColumn()
{
    const auto isNeeded = [](const Row &row) { return isCounted(row) && needsSize(row); };
    return GridColumn<Row>("ks", 32, &Row::ks).ungrouped().editIf(isCounted).needed(isNeeded);
}
