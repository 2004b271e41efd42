#include "pricedata/territorytree.h"

#include <algorithm>

// Calls the function for the row, when it is a territory's, or for all territories below it.
template <class Row, class Visit> static void forTerritories(Row &row, const Visit &visit)
{
    if (row.level == TerritoryRow::Territory)
        visit(row);
    for (auto &child : row.children)
        forTerritories(child, visit);
}

Qt::CheckState TerritoryRow::check() const
{
    bool any = false, all = true;
    forTerritories(*this, [&](const TerritoryRow &territory) {
        any |= territory.isTicked;
        all &= territory.isTicked;
    });
    return !any ? Qt::Unchecked : all ? Qt::Checked : Qt::PartiallyChecked;
}

static TerritoryRow::Colour colourOf(const Coverage &coverage)
{
    if (coverage.missingMonths == 0)
        return TerritoryRow::Complete;
    return coverage.availableMonths ? TerritoryRow::Partial : TerritoryRow::Missing;
}

TerritoryRow::Colour TerritoryRow::colour() const
{
    return isTicked ? colourOf(coverage) : Plain;
}

// ---- filling

TerritoryTree::TerritoryTree(PriceDataSelection &selection, const QDate &today)
    : selection(selection)
    , today(today)
{
    const auto year = quint32(today.year());
    if (!std::exchange(selection.yearsInitialised, true))
        selection.years.insert({year - 2, year - 1, year});
    fill();
}

void TerritoryTree::fill()
{
    districts.clear();
    for (const DistrictRow &district : OKRES_Table.rows()) {
        if (!selection.districts.contains(district.kod))
            continue;
        TerritoryRow row{TerritoryRow::District, district.kod, {district.nazev}};
        for (const MunicipalityRow &municipality : OBEC_Table.rows())
            if (municipality.okres == district.kod)
                addMunicipality(row, municipality);
        districts.push_back(std::move(row));
    }
    readTicks();
}

static QString outOf(quint32 part, quint32 whole)
{
    return QString("%1 / %2").arg(part).arg(whole);
}

void TerritoryTree::addMunicipality(TerritoryRow &district, const MunicipalityRow &municipality) const
{
    CacheListing cache;
    const CacheTotals totals(cache.ofMunicipality(municipality));
    if (!isListed(totals.records, selection.municipalities.contains(municipality.kod)))
        return;
    TerritoryRow row{
        TerritoryRow::Municipality, municipality.kod, {nameWithCode(municipality.nazev, municipality.kod)}};
    const std::vector<const KuRow *> territories = territoriesOf(municipality);
    for (const KuRow *territory : territories) {
        const CenoveUdajeCacheInfo cached(territory->kod, cache);
        TerritoryRow child = territoryRow(*territory, cached);
        const quint32 records = cached.totals().records;
        if (totals.records)
            child.cells[TerritoryRow::AllRecords] = QString::number(records);
        if (isListed(records, child.isTicked))
            row.children.push_back(std::move(child));
    }
    row.cells[TerritoryRow::Territories] = outOf(totals.territories, quint32(territories.size()));
    if (totals.records)
        row.cells[TerritoryRow::AllRecords] = QString::number(totals.records);
    row.cells[TerritoryRow::Period] = totals.period(" - ");
    district.children.push_back(std::move(row));
}

TerritoryRow TerritoryTree::territoryRow(const KuRow &territory, const CenoveUdajeCacheInfo &cached) const
{
    TerritoryRow row{TerritoryRow::Territory, territory.kod, {nameWithCode(territory.nazev, territory.kod)}};
    row.isTicked = selection.territories.contains(territory.kod);
    row.coverage = cached.coverage(selection.years, today);
    row.cells[TerritoryRow::Period] = cached.totals().period(" - ");
    if (row.coverage.records)
        row.cells[TerritoryRow::SelectedRecords] = QString::number(row.coverage.records);
    if (row.coverage.expectedMonths)
        row.cells[TerritoryRow::Months] = outOf(row.coverage.availableMonths, row.coverage.expectedMonths);
    return row;
}

bool TerritoryTree::isListed(quint32 records, bool isSelected) const
{
    return isSelected || selection.display == PriceDataSelection::All
           || (selection.display == PriceDataSelection::WithData && records > 0);
}

// ---- ticks

void TerritoryTree::readTicks()
{
    selection.territories.clear();
    for (const TerritoryRow &district : districts)
        forTerritories(district, [this](const TerritoryRow &territory) {
            if (territory.isTicked)
                selection.territories += territory.code;
        });
}

static void tickBelow(TerritoryRow &row, bool on)
{
    forTerritories(row, [on](TerritoryRow &territory) { territory.isTicked = on; });
}

static void tickAmong(std::vector<TerritoryRow> &rows, TerritoryRow::Level level, quint32 code, bool on)
{
    for (TerritoryRow &row : rows) {
        if (row.level != level)
            tickAmong(row.children, level, code, on);
        else if (row.code == code)
            tickBelow(row, on);
    }
}

void TerritoryTree::tick(TerritoryRow::Level level, quint32 code, bool on)
{
    tickAmong(districts, level, code, on);
    readTicks();
}

void TerritoryTree::tickAll(bool on)
{
    for (TerritoryRow &district : districts)
        tickBelow(district, on);
    readTicks();
}

void TerritoryTree::setDisplay(PriceDataSelection::Display display)
{
    const std::set<quint32> tickedDistricts = selection.districts;
    selection.DeriveDistrictsAndMunicipalities();
    selection.districts = tickedDistricts;
    selection.display = display;
    fill();
}

// ---- texts

QString TerritoryTree::summary() const
{
    constexpr quint32 crownsForMonth = 10; // at most; a month without sales is free
    quint32 counted = 0;
    std::array<quint32, TerritoryRow::Missing + 1> byColour = {};
    Coverage sum;
    for (const TerritoryRow &district : districts)
        forTerritories(district, [&](const TerritoryRow &territory) {
            if (!territory.isTicked || territory.coverage.expectedMonths == 0)
                return;
            ++counted;
            ++byColour[territory.colour()];
            sum.records += territory.coverage.records;
            sum.expectedMonths += territory.coverage.expectedMonths;
            sum.availableMonths += territory.coverage.availableMonths;
            sum.missingMonths += territory.coverage.missingMonths;
        });
    if (counted == 0)
        return {};
    const quint32 missing = sum.missingMonths;
    const QString text = QString::asprintf(
        "KÚ:  celkem    %u    z toho\r\n        se všemi CÚ  %u,    s částí CÚ  %u,    bez CÚ  %u\r\n\r\n"
        "CÚ:  celkem    %u\r\n\r\n"
        "KU*měsíc:  celkem    %u    z toho\r\n        k dispozici  %u,    chybí  %u",
        counted, byColour[TerritoryRow::Complete], byColour[TerritoryRow::Partial], byColour[TerritoryRow::Missing],
        sum.records, sum.expectedMonths, sum.availableMonths, missing);
    return missing ? text + QString("  (cena <= %1 Kč)").arg(missing * crownsForMonth) : text;
}

TerritoryTree::Tip TerritoryTree::tip(TerritoryRow::Column column, const TerritoryRow *row) const
{
    static const Tip tips[TerritoryRow::ColumnCount] = {
        {},
        {"Počet katastrálních území v obci", "Počet KÚ s cenovými údaji / Počet CÚ v obci celkem\r\n\r\n"
                                             "(cenové údaje kdykoli - bez ohledu na výběr roků)"},
        {"Počet cenových údajů v obci nebo katastrálních území",
         "Počet cenových údajů celkem (bez ohledu na výběr roků)"},
        {"Časové rozpětí CÚ", "Měsíc/Rok nejstaršího až nejnovějšího cenového údaje"},
        {"Počet cenových údajů v katastrálních území", "Počet cenových údajů podle výběru roků"},
        {"Měsíce výběr", "Počet měsíců ve kterých jsou cenové údaje v KÚ k dispozici /\r\n"
                         "počet měsíců vybraných podle roků\r\n\r\n"
                         "(v aktuálním roce se očekávají údaje nejméně 2 měsíce staré)"},
    };
    Tip tip = tips[column];
    const bool tellsMonths = column == TerritoryRow::Period || column == TerritoryRow::Months;
    if (!tellsMonths || !row || row->level != TerritoryRow::Territory)
        return tip;
    CacheListing cache;
    const CenoveUdajeCacheInfo cached(row->code, cache);
    const QString lines = cached.FormatMonths(column == TerritoryRow::Period ? allPriceYears(today) : selection.years);
    if (cached.totals().records > 0 && !lines.isEmpty())
        tip.text += "\r\n\r\n" + lines;
    return tip;
}
