#include "gallery.h"

#include "toolkit/grid/grid.h"

// Legal relations: tall rows of several kinds under captions.
static QWidget *createRelations()
{
    auto *grid = new Grid;
    enum { Part, Type, Description, Entitled, Obliged, Rank };
    using Column = GridColumn<>;
    grid->setColumns({
        Column("O", 34).bold(),
        Column("Typ vztahu", 200),
        Column("Popis", 400).stretch(),
        Column("Oprávnění pro", 200),
        Column("Povinnost k", 200),
        Column("Pořadí k", 110),
    });
    const auto addRelation = [grid](const QString &type, const QString &text, const QString &entitled) {
        GridRow &row = grid->addRow(quint64(grid->rowCount()), 1);
        row.lines = 5;
        row.setGround(look::Colour::GreenMark);
        row[Part] = "C";
        row[Type] = type;
        row[Type].bold = true;
        row[Description] = text;
        row[Entitled] = entitled;
        row[Obliged] = "Parcela: 2215/3\nParcela: 2215/4\nStavba: Kročehlavy, č.p. 12";
        row[Rank] = "12.04.2019  10:42";
    };
    const auto addDeed = [grid](const QString &code, const QString &text) {
        GridRow &row = grid->addRow(0, 1);
        row.lines = 2;
        row.setGround(look::Colour::YellowMark);
        row[Type] = code;
        row[Description] = "Listina:  " + text;
        row[Entitled] = "koupit listinu";
        row[Entitled].icons = {look::icon("document-open")};
        row[Entitled].clickable = true;
    };
    grid->refill([&] {
        grid->addCaption("V-3521/2019-203    Zástavní právo smluvní");
        addRelation(
            "Zástavní právo smluvní",
            "k zajištění pohledávek: dluhy ze smlouvy o úvěru ve výši 3.200.000,- Kč s příslušenstvím, budoucí "
            "dluhy do celkové výše 4.800.000,- Kč vzniklé nejpozději do 31.12.2049 a dluhy související, které "
            "mohou vzniknout do 31.12.2049, dále k zajištění dalších budoucích peněžitých pohledávek zástavního "
            "věřitele vůči zástavci",
            "Severní hypoteční banka, a.s., Dlouhá 929/62, Krč, 14000 Praha 4");
        addDeed("V-3521/2019-203", "Smlouva o zřízení zástavního práva podle obč.z. ze dne 09.04.2019. "
                                   "Právní účinky zápisu k okamžiku 12.04.2019 10:42.");
        grid->addCaption("V-884/2007-203    Věcné břemeno chůze a jízdy");
        addRelation("Věcné břemeno chůze a jízdy",
                    "podle čl. IV smlouvy a v rozsahu geometrického plánu č. 731-12/2007",
                    "Parcela: 2216/1\nParcela: 2216/2");
        addDeed("V-884/2007-203", "Smlouva o zřízení věcného břemene - bezúplatná ze dne 02.03.2007.");
    });
    return grid;
}

// Areas of the country with check boxes that follow each other.
static QWidget *createAreas()
{
    auto *grid = new Grid;
    enum { Area, Number, Prices, Period };
    using Column = GridColumn<>;
    grid->setColumns({
        Column("Území (Okres / Obec / KÚ)", 280).checkAll().stretch(),
        Column("KÚ", 60).rightAligned(),
        Column("CÚ celkem", 80).rightAligned(),
        Column("Časové rozpětí", 110).rightAligned(),
    });
    const auto add = [grid](int level, const QString &name, bool ticked) -> GridRow & {
        GridRow &row = grid->addRow(0, level);
        row[Area] = name;
        row[Area] = ticked;
        row[Area].bold = level == 0;
        return row;
    };
    grid->refill([&] {
        for (const char *district : {"Kladno", "Beroun"}) {
            add(0, district, false);
            for (const char *town : {"Kladno  [532053]", "Slaný  [532819]", "Stochov  [532860]"}) {
                add(1, town, false)[Number] = "2 / 3";
                for (const char *area : {"Kročehlavy  [665126]", "Dubí u Kladna  [665169]", "Vrapice  [665177]"}) {
                    GridRow &row = add(2, area, area[0] != 'V');
                    row[Prices] = 1234;
                    row[Period] = "1/2019 - 6/2024";
                    if (area[0] != 'V')
                        row.setGround(area[0] == 'K' ? look::Colour::GreenMark : look::Colour::RedMark);
                }
            }
        }
    });
    return grid;
}

static const GalleryPage relations("Tabulka různých řádků", createRelations);
static const GalleryPage areas("Strom", createAreas);
