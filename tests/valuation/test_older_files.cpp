// What files of earlier versions, or ones that people have edited, mean.
#include "valuation/access.h"
#include "valuation/banks.h"
#include "valuation/comparables.h"
#include "valuation/conclusion.h"
#include "valuation/experts.h"
#include "valuation/head.h"
#include "valuation/locality.h"
#include "valuation/methodology.h"
#include "valuation/noise.h"
#include "valuation/pledgesettings.h"
#include "valuation/prices.h"
#include "valuation/risks.h"
#include "valuation/sheets.h"
#include "valuation/zoningplan.h"

#include <gtest/gtest.h>

namespace {

// What a new record holds at that path once it has read the text and written itself.
template <class R> QByteArray valueAfterReading(const char *xml, const char *path)
{
    XmlDocument read, written;
    EXPECT_TRUE(read.parse(xml)) << xml;
    R record;
    ReadXml(record, read.root());
    XmlNode root = written.createRoot("r");
    WriteXml(record, root);
    const XmlNode node = root.at(path);
    EXPECT_TRUE(bool(node)) << path;
    return node.raw();
}

const struct {
    QByteArray (*valueAfterReading)(const char *xml, const char *path);
    const char *xml, *path, *value;
} cases[] = {
    // what a file lacks keeps its default, also where that isn't zero
    {valueAfterReading<PosudekHead>, "<r/>", "ZP_Obor1", "Ekonomika - Oceňování nemovitých věcí"},
    {valueAfterReading<PosudekHead>, "<r><adresa/></r>", "adresa|typCisloDomovni", "1"},
    {valueAfterReading<Hluk>, "<r/>", "Mapa_Okoli", "100"},
    {valueAfterReading<ZastavyNastaveni>, "<r/>", "print_mode", "1"},
    {valueAfterReading<AnalyzaVyhodnoceni>, "<r/>", "osm_okoli", "50"},
    {valueAfterReading<ZP_Cfg>, "<r><enable>1</enable></r>", "ZnaleckyDenik", "1"},
    {valueAfterReading<Banky_Cfg>, "<r><FIO><enable>1</enable></FIO></r>", "CS|enable", "0"},
    // options of the two reports have defaults of their own
    {valueAfterReading<PosudekMetodika>, "<r/>", "SetupPrintPosudek|NEM_MAP", "1"},
    {valueAfterReading<PosudekMetodika>, "<r/>", "SetupPrintPosudek|NEM_MAP_M", "20"},
    {valueAfterReading<PosudekMetodika>, "<r/>", "SetupPrintPrehled|NEM_MAP", "0"},
    {valueAfterReading<PosudekMetodika>, "<r><SetupPrintPrehled/></r>", "SetupPrintPrehled|NEM_MAP_M", "50"},
    {valueAfterReading<PosudekMetodika>, "<r><SetupPrintPrehled/></r>", "SetupPrintPrehled|NEM_KRAJ", "1"},
    // the parts of a file's name have defaults only as long as nothing has been stored
    {valueAfterReading<PosudekMetodika>, "<r/>", "Solar|file_item|item", "9"},
    {valueAfterReading<PosudekMetodika>, "<r><Solar/></r>", "Solar|file_item|item", "0"},
    // names of earlier versions count until the present one is there
    {valueAfterReading<Objednatel>, "<r><Spolecnost>A</Spolecnost></r>", "spolecnost", "A"},
    {valueAfterReading<Objednatel>, "<r><spolecnost>B</spolecnost><Spolecnost>A</Spolecnost></r>", "spolecnost", "B"},
    {valueAfterReading<PosudekHead>, "<r><platce><PSC>60200</PSC></platce></r>", "platce|psc", "60200"},
    // numbers
    {valueAfterReading<UzemniPlan>, "<r><enable>257</enable></r>", "enable", "1"},
    {valueAfterReading<Zaver>, "<r><kupni_cena>1500000</kupni_cena></r>", "kupni_cena", "1.5e+06"},
    {valueAfterReading<Zaver>, "<r><kupni_cena>1234567.89</kupni_cena></r>", "kupni_cena", "1234567.89"},
    {valueAfterReading<PosudekMetodika>, "<r><KursEUR>25.125</KursEUR></r>", "KursEUR", "25.125"},
    {valueAfterReading<PorovnavaciDB>, "<r><POS_lat>50.1</POS_lat></r>", "POS_lat", "50.1000000000000"},
    {valueAfterReading<PorovnavaciDB>, "<r><ID>?</ID></r>", "ID", "00000000-0000-0000-0000-000000000000"},
    {valueAfterReading<PorovnavaciUpr>, "<r/>", "K7", "1"},
    // a place that can't be read is no place
    {valueAfterReading<Pristup>, "<r><user_box>sem</user_box></r>", "user_box", "POLYGON((0 0,0 0,0 0,0 0,0 0))"},
    // lists of the same items are told apart by their own names, and foreign items are left out
    {valueAfterReading<Rizika>,
     "<r><rizika_LVB1><Riziko_LVC><rizeni>V-1/2020-5</rizeni></Riziko_LVC></rizika_LVB1></r>",
     "rizika_LVB1|Riziko_LVC|rizeni", "V-1/2020-5"},
    {valueAfterReading<ZemedelskePozemkyCeny>,
     "<r><CenyNakl><ZPCENA><cena_m2>1</cena_m2></ZPCENA><ZPCENA_NAKL><cena_m2>2</cena_m2></ZPCENA_NAKL></CenyNakl></r>",
     "CenyNakl|ZPCENA_NAKL|cena_m2", "2"},
    {valueAfterReading<Pristupy>, "<r><Pristupy><Jiny/><Pristup><nazev>A</nazev></Pristup></Pristupy></r>",
     "Pristupy|Pristup|povrch", "asfaltový"},
    {valueAfterReading<PosudekLV>, "<r><LV><Popis><NEM_LIST><NEM_ID>7</NEM_ID></NEM_LIST></Popis></LV></r>",
     "LV|Popis|NEM_LIST|NEM_ID", "7"},
};

} // namespace

TEST(OlderFiles, MeanWhatTheyAlwaysMeant)
{
    for (const auto &row : cases)
        EXPECT_EQ(row.valueAfterReading(row.xml, row.path), row.value) << row.xml << "  " << row.path;
}

TEST(OlderFiles, MissingExpertSettingsKeepTheExpert)
{
    ZP_Cfg settings;
    settings.enable = true;
    settings.Znalec.prijmeni = "Novák";
    settings.ZnaleckyDenik = false;
    settings.Osoby.emplace_back();
    Reset(settings);
    EXPECT_FALSE(settings.enable);
    EXPECT_TRUE(settings.Osoby.empty());
    EXPECT_EQ(settings.Znalec.prijmeni, "Novák");
    EXPECT_FALSE(settings.ZnaleckyDenik);
}
