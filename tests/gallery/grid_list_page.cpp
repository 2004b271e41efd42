#include "gallery.h"

#include "toolkit/grid/grid.h"

// A wide list to look through: sorted, filtered, with frozen columns, chosen columns and sums.
static QWidget *createOverview()
{
    auto *grid = new Grid;
    enum { Town, Area, Kind, Name, Size, Use, Map, Limits, Done, FirstPrice };
    using Column = GridColumn<>;
    std::vector columns = {
        Column("Obec", 90).filter(),
        Column("KÚ", 100).filter().sum("SOUČTY:"),
        Column("Typ", 50),
        Column("Nemovitost", 110).bold().sum([](const auto &passing) {
            return QString("%1 nemovitostí").arg(passing.size());
        }),
        Column("Výměra p.", 72).rightAligned().sum(),
        Column("Druh", 110).filter(),
        Column("Mapa", 40).under("Rizika"),
        Column("Omez.", 70).under("Rizika"),
        Column("Měsíce", 80).centred(),
    };
    for (const char *state : {"Ceny přehled (současný stav)", "Ceny přehled (budoucí stav)"})
        for (const char *method : {"Tržní/Obvyklá", "Nákladová", "Porovnávací", "Výnosová"})
            columns.push_back(Column(method, 90).decimals(0).rightAligned().under(state).sum());
    grid->setColumns(columns);
    grid->setFrozenColumns(4);
    grid->setSorting(true);
    grid->setMultiSelection(true);

    const char *towns[] = {"Kladno", "Číčovice", "Slaný"}, *areas[] = {"Kročehlavy", "Chomutice", "Dubí u Kladna"};
    const char *uses[] = {"orná půda", "zahrada", "ostatní plocha", "lesní pozemek"};
    grid->refill([&] {
        for (int number = 0; number < 20000; ++number) {
            GridRow &row = grid->addRow(quint64(number) + 1);
            row[Town] = towns[number % 3];
            row[Area] = areas[number / 7 % 3];
            row[Kind].icons = {look::icon("folder")};
            if (number % 4 == 0)
                row[Kind].badge = look::icon("dialog-warning");
            row[Name] = QString("%1/%2").arg(2215 - number % 900).arg(number % 40);
            row[Size] = number * 317 % 9000;
            row[Use] = uses[number % 4];
            row[Limits] = number % 4;
            if (number % 4)
                row[Limits].icons = {look::icon("dialog-warning"), look::icon("dialog-error")};
            row[Done] = QString("%1 / 12").arg(number % 13);
            row[Done].bar = number % 13 / 12.0;
            for (int price = FirstPrice; price < int(columns.size()); ++price)
                row[price] = double(number * price * 79L % 9000000);
        }
    });
    return grid;
}

static const GalleryPage page("Dlouhý seznam", createOverview);
