#include "views/analysis/comparablegrid.h"

#include "analysis/comparablelist.h"
#include "foundation/number.h"
#include "foundation/unitprice.h"

namespace {

enum ColumnIndex { Number, Source, Name, Price, Area, UnitPrice, Description };

} // namespace

PorovnavaciNem_GridCtrl::PorovnavaciNem_GridCtrl(const AnalyzaList &list)
    : list(list)
{
    using Column = GridColumn<>;
    const auto askForMenu = [this](GridRow &row, const CellClick &click) {
        emit rowMenuRequested(row.data.toUuid(), click.place.bottomLeft());
    };
    setColumns({
        Column("Č.", 24).centred(),
        Column("Zdroj / Lokalita", 170).stretch(),
        Column("Název", 170).stretch(),
        Column("Cena", 64).orBelow().rightAligned(),
        Column("Plocha", 78).rightAligned(),
        (list.kind.rent ? Column("cena /m2/měsíc", 88) : Column("Jedn.cena /m2", 96)).rightAligned(),
        Column("Popis", 220).stretch(),
        Column("", 26).icon("edit-delete").onClick(askForMenu),
    });
    setEmptyText(QString("Tady zatím není žádná nemovitost.\n\nPřidejte ji tlačítkem %1, nebo Přidat ručně.")
                     .arg(list.kind.sales ? "Přidat z CÚ" : "Přidat z webu"));
    connect(this, &Grid::menuRequested, this, [this](int index, const QPoint &place) {
        if (index >= 0)
            emit rowMenuRequested(row(index).data.toUuid(), place);
    });
}

void PorovnavaciNem_GridCtrl::FillRow(GridRow &row, const AnalyzaItem &item) const
{
    constexpr int lines = 4, mostLettersInThem = 800;
    const PorovnavaciDB &db = item.db;
    const auto unitPrice = [this](double price) {
        if (price == 0)
            return QString();
        return list.kind.land ? FormatUnitPrice(price) : FormatGroupedPrec(price, list.kind.rent ? 2 : 0);
    };
    const QString unit = AreaUnit(db.kategorie_jednotka) == AreaUnit::Pieces ? " ks" : " m2";

    row.data = item.id();
    row.lines = lines;
    row.setColour(item.isActive() ? look::Colour::Text : look::Colour::Faint);
    if (item.isActive())
        row[Number] = item.number;
    else
        row[Number].icons = {look::icon("view-hidden")};
    row[Source] = *db.zdroj + "\r\n" + *db.lokalita;
    row[Name] = *db.nazev + "\r\n" + *db.dispozice;
    row[Price] = db.cena != 0 ? FormatGrouped0(db.cena) : QString();
    row[Area] = (db.vymera != 0 ? FormatGrouped0(db.vymera) + unit : QString()) + "\r\n"
                + (item.hasEstimatedArea() ? estimatedFromShare : "")
                + (db.pozemek != 0 ? "\r\nPoz: " + FormatGrouped0(db.pozemek) + " m2" : "");
    row[UnitPrice] = unitPrice(db.cena_m2) + QString::asprintf("\r\n\r\nKC:  \t%.2f\r\n Upr: \t", item.upr.KC)
                     + unitPrice(item.upr.cena_m2);
    row[UnitPrice].ground = item.isActive() && !item.hasUnitPrice() ? look::Colour::RedMark : look::Colour::Sheet;
    row[Description] = cutText(db.popis, mostLettersInThem);
}

void PorovnavaciNem_GridCtrl::fill(std::optional<quint32> category, const QUuid &selected)
{
    refill([&] {
        for (const AnalyzaItem &item : list.items)
            if (item.db.kategorie_druh == category)
                FillRow(addRow(), item);
    });
    if (const int index = rowWith(selected); index < 0)
        clearSelection();
    else if (selectedId() != selected)
        select(index);
}

void PorovnavaciNem_GridCtrl::showChanged(const AnalyzaItem &item)
{
    if (const int index = rowWith(item.id()); index >= 0)
        FillRow(row(index), item);
}

int PorovnavaciNem_GridCtrl::rowWith(const QUuid &id) const
{
    for (int index = 0; index < rowCount(); ++index)
        if (row(index).data.toUuid() == id)
            return index;
    return -1;
}

QUuid PorovnavaciNem_GridCtrl::selectedId() const
{
    const std::vector<int> selected = selectedRows();
    return selected.empty() ? QUuid() : row(selected.front()).data.toUuid();
}
