#include "chapter_fixture.h"
#include "datacard/store/cardchanges.h"
#include "reports/calculator.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"

using Row = Table::Row;
using testing::HasSubstr;

namespace {

int recompute(SampleValuation &sample)
{
    sample.recalculate();
    int formulas = 0;
    for (const Table &table : blocksOf<Table>(writeAll))
        if (table.columns.first().title.isEmpty())
            formulas += recomputeSteps(table);
    return formulas;
}

DKarta_Vymera_Item &room(DKarta_Vymery &areas, const char *name)
{
    return *std::ranges::find(areas.Vymery, QString(name), [](const auto &row) { return *row.nazev; });
}

} // namespace

TEST(Recomputing, EveryFormulaOfTheSamplesGivesItsAmountAndEverySumAddsUp)
{
    for (const auto kind : {SampleValuation::House, SampleValuation::Flats, SampleValuation::Farm}) {
        SampleValuation sample(kind);
        EXPECT_GT(recompute(sample), 30);
    }
}

TEST(Recomputing, AlsoWithAllSwitchesOnAndFiguresThatAreNotRound)
{
    SampleValuation sample(SampleValuation::House);
    DKartaStavba &house = sample.card<DKartaStavba>();
    useEverything(house);
    room(house.Vymery, "garáž").K2 = 0.8333;
    room(house.Vymery, "balkon").vymera = 91.7; // more than may count
    room(house.Vymery, "sklep").setCountableType(countableTypesOfBuildings()[8]);
    house.Vymery.Ceny.front().jcena = 41'234.5678;
    house.Vynosova.Nepronajate.front().K3 = 1.07;
    house.Prostor.Podlazi.front().zastavena_plocha = 112.7825;
    house.Prostor.Recalculate();

    DKarta_VynosPronajate lease = house.Vynosova.Pronajate.front();
    lease.ob_najem_m2_mesic = 77.77;
    house.Vynosova.Pronajate.push_back(lease);
    lease.ob_najem_m2_mesic = lease.vymera = 0; // a mast on the roof
    house.Vynosova.Pronajate.push_back(lease);
    g_Posudek.metodika->VynosNaklady = {.vydaje_hromadne = true,
                                        .Vydaje = {{"pojištění", 0, 0, 10'000.4}, {"daň", 0, 0, 700.4}}};

    DKarta_PorovnavaciP_Item &parking = sample.card<DKartaParcela>(1).PorovnavaciP.Plocha2;
    parking.setCategory(*GetKategorie(category::OutdoorParkingPlace));
    parking.vymera = 25;
    parking.ks = 2;
    parking.cena_m2 = 45'000;
    DKartaStavba &shed = *ChangeParcelaToStavba(g_DKarty, g_Posudek, sample.card<DKartaParcela>());
    shed.Vymery = house.Vymery;

    const LV_Item &sheet = sample.sheet();
    g_Posudek.sheets->list.AddValuedOwner(sheet.KU_Kod, sheet.LV_Cislo, 1, 1, 3);
    g_Posudek.sheets->list.AddValuedOwner(sheet.KU_Kod, sheet.LV_Cislo, 2, 1, 4);
    DKarta_Ceny &ceny = sample.card<DKartaStavba>().CenyRekap;
    ceny.Podil_Vypocet = DKarta_Ceny::AdjustedShare;
    ceny.Podil_koeficient = -12.5;

    recompute(sample);
    const std::string text = Written(writeAll).text;
    for (const char *way : {"Odpočet pozemku | ", "0,8333 (stav)", "Poměrně sníženo", "× (1/3 + 1/4) × (1 − 12,5 %)",
                            "(pozemek) + (", "2 ks × 45 000 Kč/ks", "Pozemek stavby nezapsané", "s obvyklým nájemným"})
        EXPECT_THAT(text, HasSubstr(way));

    ceny.SB_vypocet = DKarta_Ceny::ByCostsToComplete;
    ceny.soucasna_metoda_lock = Method::Income;
    g_Posudek.metodika->budouci.Nakladova_jednotka = 1;
    g_Posudek.metodika->budouci.Cena_typ = MetodikaCena::CostValue;
    recompute(sample);
    EXPECT_THAT(Written(writeAll).text, HasSubstr("Náklady na dokončení | −640 000 Kč"));
}

// The figures were checked by a separate calculation from what the sample enters.
TEST(Recomputing, TheHouseHasTheseFigures)
{
    SampleValuation sample(SampleValuation::House);
    EXPECT_THAT(linesOf(Written(chapterOf(sample.card<DKartaStavba>()))),
                testing::IsSupersetOf(QStringList{
                    "zastřešení | 11,4*9,8 | 111,72 | 3,60 | 0,50 | 201,096",
                    "1. část celkem | 1 030,506",
                    "sklep | bytové, zázemí (mimo) | 4,9*5,2 | 25,48 | 0,50 | 12,74",
                    "Celkem | 216,59 | 172,16",
                    "Věcná hodnota stavby | 6 860 939 Kč",
                    "Porovnávací hodnota | 7 198 098 Kč",
                    "1.NP, parkovací plochy, 19,72 m² | 1 200 Kč × 12 měs. × 1,161907 (index) | 16 731 Kč",
                    "Výnosová hodnota | 249 679 Kč ÷ 4,25 % (míra kapitalizace) | 5 874 800 Kč",
                    "Zaokrouhlení | +1 902 Kč",
                    "Tržní hodnota v současném stavu | 7 200 000 Kč",
                    "Tržní hodnota v budoucím stavu | 8 880 000 Kč",
                }));
}

TEST(Recomputing, AShortListGivesEachParcelTheResultOfItsCard)
{
    SampleValuation sample(SampleValuation::Farm);
    g_Posudek.metodika->SetupPrintPosudek.LES_POZEMKY = true;
    const QList<Table> tables = blocksOf<Table>(writeAll);
    const Table &forests = tables.at(tables.size() - 2);

    enum { Number, Area, CostPrice, Cost, Price, Compared, Share, Result };
    double sum = 0;
    constexpr int parcels = 22;
    const QList<Row> rows = forests.rows.mid(1); // below their kind of land
    ASSERT_EQ(rows.value(parcels).kind, Row::Sum);
    for (const Row &row : rows.first(parcels)) {
        const auto cell = [&row](int column) { return valueOf(row.cells[column]); };
        EXPECT_NEAR(cell(Area) * cell(CostPrice), cell(Cost), 0.51);
        EXPECT_NEAR(cell(Area) * cell(Price), cell(Compared), 0.51);
        EXPECT_NEAR(cell(Compared) * cell(Share), cell(Result), 51);
        sum += cell(Result);
    }
    EXPECT_EQ(valueOf(rows[parcels].cells[Result]), sum);
}
