// A valuation tells the same figure wherever it shows one: in its windows, its report, its workbook and to the bank.
#include "analysis/analyses.h"
#include "datacard/store/allcards.h"
#include "datacard/store/subjectsums.h"
#include "foundation/xml.h"
#include "reports/overviewworkbook.h"
#include "reports/property/propertywriter.h"
#include "reports/whole/reportwriter.h"
#include "server/bank/bankdocument.h"
#include "support/controls.h"
#include "support/read_workbook.h"
#include "support/sample_cards.h"
#include "support/sample_valuation.h"
#include "valuation/head.h"
#include "valuation/methodology.h"
#include "valuation/open/loadjob.h"
#include "views/analysis/overview/overviewgrid.h"
#include "views/analysis/overview/overviewview.h"
#include "views/chapters/conclusionview.h"
#include "views/chapters/risks/pledgeview.h"
#include "views/datacard/recapgrid.h"
#include "views/inspector/inspector.h"

#include <QRegularExpression>

#include <gmock/gmock.h>

using testing::SizeIs;

namespace {

// "1 234 000 Kč  (podíl)"
double amountOf(QString text)
{
    static const QRegularExpression blank("\\s", QRegularExpression::UseUnicodePropertiesOption),
        number("^[-−]?\\d+(\\.\\d+)?");
    return number.match(text.remove(blank)).captured().replace("−", "-").toDouble();
}

double amountOf(const Grid &grid, const QRegularExpression &label, int column = 1)
{
    for (int row = 0; row < grid.rowCount(); ++row)
        if (grid.row(row)[0].text().contains(label))
            return amountOf(grid.row(row)[column].text());
    ADD_FAILURE() << "no row " << label.pattern().toStdString();
    return 0;
}

template <class Block> std::vector<Block> written(const std::function<void(Report &)> &write)
{
    Progress2 job;
    Report report(job);
    write(report);
    std::vector<Block> found;
    for (const Report::Block &block : report.blocks())
        if (const auto *wanted = std::get_if<Block>(&block))
            found.push_back(*wanted);
    return found;
}

double sumRow(const Table &table, qsizetype column)
{
    const auto sum = std::ranges::find(table.rows, Table::Row::Sum, &Table::Row::kind);
    return sum == table.rows.end() ? 0 : amountOf(sum->cells.value(column));
}

// A house as it is and as it will be, two thirds of a house under construction that is partly let for euros, a flat with
// a parking place, and land, one piece of it without a price. 39 flats stand outside the subject.
class Figures : public testing::Test {
protected:
    Figures()
    {
        g_Posudek.metodika->KursEUR = 24.335;
        g_Posudek.metodika->changed = true;
        EXPECT_TRUE(g_Posudek.Save()); // loading reads all cards anew
        sample.addSheet("burdened_house.xml");
        sample.addSheet("block_of_flats.xml");
        describeSharedHouse(sample.sheet(sheetOf("burdened_house.xml")));
        describeFlat(sample.sheet(sheetOf("block_of_flats.xml")));
        card(sample.sheet(sheetOf("house_with_garden.xml")).Parcely.back().IdKN).CenyRekap.Necenotvorna = true;
        sample.recalculate();
    }

    static std::size_t sheetOf(const QString &file)
    {
        const auto &sheets = g_Posudek.sheets->items;
        return std::size_t(std::ranges::find(sheets, file, &LV_Item::fileName) - sheets.begin());
    }
    static DKartaBase &card(quint64 IdKN)
    {
        for (DKartaBase *card : g_DKarty.all())
            if (card->IdKN == IdKN && !card->isFuture())
                return *card;
        throw std::runtime_error("no such card");
    }

    static void describeSharedHouse(const LV_Item &sheet)
    {
        const KN_Vlastnik &owner = sheet.Vlastnici.front();
        g_Posudek.sheets->list.AddValuedOwner(sheet.KU_Kod, sheet.LV_Cislo, owner.id, owner.citatel, owner.jmenovatel);
        DKartaStavba &house = *card(sheet.Parcely.front().IdKN).as<DKartaStavba>();
        sample::describeHouse(house);
        house.Vymery.Ceny_Lock = true; // the prices of the analysis
        house.Vynosova.Pronajate.front().mena_kod = DKarta_VynosNajemce::EUR;
        house.Vynosova.Pronajate.front().najem_mesic = 351;
        house.Provedeni.rozestavenost = DKarta_Provedeni::ByElements;
        house.Provedeni.Konstrukce.at(1).Dokonceno = 35;
        house.Provedeni.Recalculate();
        DKarta_Ceny &prices = house.CenyRekap;
        prices.SB_stav = DKarta_Ceny::BothStates;
        prices.soucasna_metoda_lock = Method::Income;
        prices.Podil_Vypocet = DKarta_Ceny::AdjustedShare;
        prices.Podil_koeficient = -7.5;

        auto &outbuilding = *card(sheet.Stavby.front().IdKN).as<DKartaStavba>();
        sample::describeHouse(outbuilding);
        outbuilding.PozOdpocet = {.Odpocet = true, .vymera = 41.5, .cena_m2 = 1333.33};
        outbuilding.PozOdpocet.Calculate();
        sample::describeGarden(*card(sheet.Parcely.back().IdKN).as<DKartaParcela>());
    }

    static void describeFlat(LV_Item &sheet)
    {
        std::vector<PropertyPointer> others;
        sheet.forEachProperty([&](PropertyKind, auto &property) { others.push_back(&property); });
        std::erase(others, PropertyPointer(&sheet.Jednotky.front()));
        g_Posudek.sheets->setValued(sheet, others, false);
        for (std::size_t i = 0; i < 2; ++i) {
            auto &flat = *card(sheet.Jednotky.at(i).IdKN).as<DKartaJednotka>();
            sample::describeUnit(flat);
            flat.Vymery.Ceny_Lock = false;
            flat.Vymery.Ceny = {{category::Residential, 0, 61'234.56}};
        }
        UpdateUsedFlags(g_DKarty, g_Posudek.sheets->list);
    }

    // The price in the property's own chapter, which doesn't repeat one that stays the same.
    static double priceInChapter(CardKey key)
    {
        const bool future = key.future;
        key.future = future && g_DKarty.find(key);
        const auto chapter = [&key](Report &report) { writeCardChapter(report, g_Posudek, g_DKarty, key); };
        for (const Table &table : written<Table>(chapter))
            for (const Table::Row &row : table.rows)
                if (row.cells.first().endsWith(future ? "budoucím stavu" : "současném stavu"))
                    return amountOf(row.cells.last());
        return future ? priceInChapter(key.inState(false)) : 0;
    }

    QStringList workbookOf(const std::vector<OverviewRow> &rows) const
    {
        std::vector<const OverviewRow *> properties;
        for (const OverviewRow &row : rows)
            properties.push_back(&row);
        QString error;
        const QString path = sample.place.filePath("prehled.xlsx");
        EXPECT_TRUE(writeOverviewWorkbook(properties, true, path, error)) << error.toStdString();
        return readWorkbook(path);
    }
    // Counted below the two rows of headings.
    static QString cellOf(const QStringList &workbook, int column, int row)
    {
        QString letters = QChar('A' + column % 26);
        if (column >= 26)
            letters.prepend(QChar('A' + column / 26 - 1));
        const QString beginning = QString("Nemovitosti!%1%2=").arg(letters).arg(row + 3);
        const auto cell =
            std::ranges::find_if(workbook, [&](const QString &line) { return line.startsWith(beginning); });
        return cell == workbook.end() ? QString() : cell->mid(beginning.size());
    }

    SampleValuation sample{SampleValuation::House};
};

} // namespace

// What doesn't show a state has no figure for it: the card's window and the inspector leave out a future that has no
// card of its own or is the same, and the pledges are about the present.
TEST_F(Figures, OfAPropertyAreTheSameEverywhere)
{
    View_NemPrehled overview;
    overview.refresh();
    View_Insolvence pledges;
    pledges.refresh();
    const Grid &pledged = *control<Grid>(pledges, "Nemovitosti zobrazit");
    CPropertiesWnd inspector;
    const Grid &inspected = *inspector.findChild<Grid *>();
    const std::vector<OverviewRow> rows = Overview(g_Posudek, g_DKarty).rows();
    const QStringList workbook = workbookOf(rows);
    ASSERT_THAT(rows, SizeIs(7));

    for (const bool future : {false, true}) {
        const QRegularExpression inCard(future ? "^\\(B\\)" : "^\\(S\\)"),
            inInspector(future ? "\\(B\\)$" : "\\(S\\)$");
        const std::vector<Table> tables = written<Table>(
            [](Report &report) { PosudekWordWriter(report, g_Posudek, g_DKarty).WriteRekapitulaceNem(1); });
        QList<Table::Row> printed = tables.at(future).rows;
        printed.removeIf([](const Table::Row &row) { return row.kind != Table::Row::Plain; });
        int withPrice = 0;
        for (std::size_t i = 0; i < rows.size(); ++i) {
            const PropertyKey &key = rows[i].key;
            SCOPED_TRACE(rows[i].name.toStdString() + (future ? " (B)" : " (S)"));
            const DKartaBase &card = *cardOfState(g_DKarty, {key.territory, key.id, future});
            const DKarta_Ceny &prices = card.CenyRekap;
            const double inReport = priceInChapter({key.territory, key.id, future});
            withPrice += inReport != 0;

            const int column = firstValueColumn(future);
            std::map<std::string, double> others = {
                {"recapitulation", amountOf(printed.at(qsizetype(i)).cells.last())},
                {"overview", amountOf(overview.table().row(overview.table().rowOf(qHash(key)))[column].text())},
                {"workbook", amountOf(cellOf(workbook, column, int(i)))},
            };
            if (future ? prices.hasFutureState() : prices.hasCurrentState()) {
                DKarta_Ceny_GridCtrl window(DKarta_Ceny_GridCtrl::Left);
                window.Fill(card, false);
                others["card"] = amountOf(window, inCard);
            }
            if (!future || prices.SB_stav == DKarta_Ceny::BothStates) {
                g_Selected = SelectedObject{.property = key};
                inspector.ShowSelection();
                others["inspector"] = amountOf(inspected, inInspector);
            }
            if (!future)
                others["pledges"] = amountOf(pledged.row(pledged.rowOf(key.id))[2].text());
            for (const auto &[place, price] : others)
                EXPECT_EQ(price, inReport) << place;
        }
        EXPECT_EQ(withPrice, 6) << "all but the drive";
    }
}

TEST_F(Figures, OfTheWholeSubjectAreTheSameUpToTheirRounding)
{
    const std::vector<OverviewRow> rows = Overview(g_Posudek, g_DKarty).rows();
    const QStringList workbook = workbookOf(rows);
    View_NemPrehled overview;
    overview.refresh();
    View_Zaver conclusion;
    XmlDocument bank;
    const QString bankPath = g_Posudek.folders.work + "/odhad.xml";
    ASSERT_TRUE(writeBankDocument(g_Posudek, g_DKarty, g_Analyzy, bankPath));
    ASSERT_EQ(bank.load(bankPath), XmlDocument::Loaded);
    const auto rounded = [](double price) { return RoundPrice(price, g_Posudek.metodika->zaokrouhlovani); };
    const auto write = [](void (PosudekWordWriter::*chapter)()) {
        return [chapter](Report &report) { (PosudekWordWriter(report, g_Posudek, g_DKarty).*chapter)(); };
    };
    const std::vector<Table> recapitulation =
        written<Table>([](Report &report) { PosudekWordWriter(report, g_Posudek, g_DKarty).WriteRekapitulaceNem(1); });

    for (const bool future : {false, true}) {
        SCOPED_TRACE(future ? "future" : "current");
        const Grid &concluded = *control<Grid>(conclusion, future ? "Budoucí cena" : "Současná cena");
        const int column = firstValueColumn(future);
        const XmlNode prices = bank.root().child("Ceny");
        const XmlNode methods = prices.at(future ? "BudouciStav|Ceny" : "StavajiciStav|Ceny");
        const Table &recapitulated = recapitulation.at(future);
        const qsizetype last = recapitulated.columns.size() - 1;

        // The result is rounded once, after adding.
        const double price = amountOf(concluded.row(1)[1].text());
        EXPECT_EQ(prices.text(future ? "ObvyklaCenaBudouci" : "ObvyklaCenaStavajici").toDouble(), price);
        EXPECT_EQ(amountOf(overview.table().sums()[column].text()), price);
        EXPECT_EQ(sumRow(recapitulated, last), price);
        for (const auto chapter : {&PosudekWordWriter::WriteZaver, &PosudekWordWriter::WriteZaverZP}) {
            EXPECT_EQ(sumRow(written<Table>(write(chapter)).front(), 1 + future), price);
            EXPECT_EQ(amountOf(written<QList<Report::Result>>(write(chapter)).front().at(future).value), price);
        }

        // The workbook can be filtered, so it adds up the rows that it shows.
        double sumOfRows = 0;
        for (const OverviewRow &row : rows)
            sumOfRows += row.state(future).market.value;
        const QString total = cellOf(workbook, column, int(rows.size()) + 2);
        EXPECT_EQ(amountOf(total.section("-> ", 1)), sumOfRows) << total.toStdString();

        // The methods' values have whole crowns in the conclusion and the report, and a price's rounding in the overview.
        const struct {
            const char *concluded, *bank;
            qsizetype recapitulated;
            OverviewFigure OverviewValues::*figure;
        } ofMethods[] = {
            {"^Porovnávací hodnota", "PorovnavaciHodnota", last - 2, &OverviewValues::comparative},
            {"^Výnosová hodnota", "VynosovaHodnota", last - 1, &OverviewValues::income},
            {"^Věcná hodnota staveb", "VecnaHodnota", -1, &OverviewValues::buildingCost},
            {"^Reprodukční hodnota", "ReprodukcniHodnota", -1, &OverviewValues::reproduction},
        };
        for (const auto &method : ofMethods) {
            SCOPED_TRACE(method.bank);
            const double value = methods.text(method.bank).toDouble();
            EXPECT_GT(value, 0);
            EXPECT_EQ(amountOf(concluded, QRegularExpression(method.concluded)), value);
            if (method.recapitulated > 0) {
                EXPECT_EQ(sumRow(recapitulated, method.recapitulated), value);
            }
            EXPECT_EQ((Overview(g_Posudek, g_DKarty).sumsOf(rows).state(future).*method.figure).value, rounded(value));
        }
    }
}

// By a reader with a calculator.
TEST_F(Figures, FollowShareStateAndCurrency)
{
    const LV_Item &sheet = sample.sheet(sheetOf("burdened_house.xml"));
    const DKarta_Ceny &house = card(sheet.Parcely.front().IdKN).CenyRekap;
    const double land = house.NakladovaParcelaHodnota, income = house.VynosovaHodnota;
    EXPECT_LT(house.Dokonceno, 100);
    EXPECT_NEAR(house.priceOfShare(false), (land + (income - land) * house.Dokonceno / 100) * 2 / 3 * 0.925, 0.01);
    EXPECT_NEAR(house.priceOfShare(true), house.PorovnavaciHodnota * 2 / 3 * 0.925, 0.01);
    EXPECT_GT(house.VynosovaPrijem, 351 * 24.335 * 12);

    const DKarta_Ceny &outbuilding = card(sheet.Stavby.front().IdKN).CenyRekap;
    EXPECT_NEAR(outbuilding.priceOfShare(false), (outbuilding.PorovnavaciHodnota - 41.5 * 1333.33) * 2 / 3, 1);

    const DKarta_Ceny &flat = sample.card<DKartaJednotka>().CenyRekap;
    constexpr double parkingAndGarden = 120'000 + 24 * 2500;
    EXPECT_NEAR(flat.priceOfShare(false), flat.PorovnavaciHodnota + parkingAndGarden, 0.01);
}

TEST_F(Figures, AreTheSameWhenTheValuationIsOpenedAgain)
{
    ASSERT_TRUE(g_Posudek.Save());
    const PosudekHead head = *g_Posudek.head;
    g_Posudek.Close();
    const LoadNews news;
    ASSERT_TRUE(g_Posudek.Open(head, "OCENENI"));
    EXPECT_EQ(news.text, "");
    EXPECT_FALSE(std::ranges::any_of(g_DKarty.all(), &DKartaBase::changed));
}
