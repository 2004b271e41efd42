// Buildings that imports found, beside the sheets of the cadastral office.
#include "foundation/files.h"
#include "support/matchers.h"
#include "support/valuation_fixture.h"
#include "valuation/open/loadjob.h"
#include "valuation/open/propertysets.h"

using namespace testing;

namespace {

constexpr quint32 noSheet = 600016, territoryOfOverview = 687693;

class PropertySets : public ValuationFixture {
protected:
    static KN_Stavba_Ex building(quint64 id, quint32 KU, quint32 LV)
    {
        KN_Stavba_Ex building;
        building.IdKN = id;
        building.KATUZE_KOD = KU;
        building.CISLO_TEL = LV;
        building.inSubject = true;
        building.ParcelyStavby.push_back({.IdKN = id + 1, .par_cis = 45});
        return building;
    }
    static int add(const std::vector<KN_Stavba_Ex> &buildings) { return AddRUIANStavba(*g_Posudek.sheets, buildings); }

    // Each set as "territory/sheet: its buildings", those in brackets that aren't valued.
    static QStringList sets()
    {
        QStringList texts;
        for (const auto &sheet : g_Posudek.sheets->items) {
            if (sheet->source != SheetSource::PropertySet)
                continue;
            QString text = QString("%1/%2:").arg(sheet->KU_Kod).arg(sheet->LV_Cislo);
            for (const KN_Stavba_Ex &building : sheet->Stavby)
                text += QString(building.inSubject ? " %1" : " (%1)").arg(building.IdKN);
            texts += text;
        }
        return texts;
    }
    void reopen()
    {
        ASSERT_TRUE(g_Posudek.Save());
        g_Posudek.Close();
        ASSERT_TRUE(g_Posudek.Open(identity, "OCENENI"));
    }
};

} // namespace

TEST_F(PropertySets, TakeOnlyWhatNoSheetHolds)
{
    const LV_Item &house = load("house_with_garden.xml"), &right = load("building_right.xml");
    const quint32 KU = house.KU_Kod, LV = house.LV_Cislo;
    const quint64 part = house.Parcely.at(0).SOUCASTI_STAVBA.IdKN,
                  ofRight = right.PravaStavby.at(0).SOUCASTI_STAVBA.IdKN;

    EXPECT_EQ(add({building(part, KU, LV), building(ofRight, right.KU_Kod, 0), building(1, KU, LV), building(3, KU, 7),
                   building(1, KU, 7), building(5, noSheet, 0)}),
              3);
    EXPECT_EQ(add({building(3, KU, 0), building(7, noSheet, 0)}), 1);
    const auto expected = UnorderedElementsAre(QString("%1/0: 1").arg(KU), QString("%1/7: 3").arg(KU), "600016/0: 5 7");
    EXPECT_THAT(sets(), expected);

    reopen();
    EXPECT_THAT(sets(), expected);
    const auto found = g_Posudek.sheets->FindNemByIdKN(noSheet, 7);
    ASSERT_TRUE(found);
    EXPECT_EQ(std::get<KN_Stavba_Ex *>(found->property)->ParcelyStavby.at(0).IdKN, 8u);
    EXPECT_THAT(user.heard, IsEmpty());
}

TEST_F(PropertySets, ALaterImportValuesOnlyWhatItAdds)
{
    add({building(1, noSheet, 7), building(3, noSheet, 7)});
    LV_Item &set = *g_Posudek.sheets->find(noSheet, 7);
    g_Posudek.sheets->setValued(set, &set.Stavby.at(0), false);
    EXPECT_EQ(add({building(1, noSheet, 7), building(5, noSheet, 7)}), 1);
    EXPECT_THAT(sets(), ElementsAre("600016/7: (1) 3 5"));
}

TEST_F(PropertySets, GiveWayToSheetsThatComeLater)
{
    LoadedSheets sample;
    PosudekLVitem file;
    file.LV_FNAME = "house_with_garden.xml";
    QString error;
    ASSERT_TRUE(sample.load(file, SAMPLES_DIR, error));
    const quint32 KU = file.KU, LV = file.LV;
    const quint64 part = sample.items[0]->Parcely.at(0).SOUCASTI_STAVBA.IdKN;

    add({building(part, KU, LV), building(1, KU, LV), building(3, KU, LV), building(5, KU, 7)});
    LV_Item &set = *g_Posudek.sheets->find(KU, LV);
    g_Posudek.sheets->setValued(set, &set.Stavby.at(2), false);
    reopen();

    const LV_Item &house = load("house_with_garden.xml");
    const auto expected = ElementsAre(QString("%1/0: 1 (3)").arg(KU), QString("%1/7: 5").arg(KU));
    EXPECT_THAT(sets(), expected);
    EXPECT_EQ(g_Posudek.sheets->find(KU, LV), &house);
    EXPECT_THAT(fileNames(g_Posudek.folders.lv, "NEM*"),
                UnorderedElementsAre(QString("NEM-0_[%1].xml").arg(KU), QString("NEM-7_[%1].xml").arg(KU)));

    g_Posudek.sheets->setValued(*g_Posudek.sheets->find(KU, LV), &g_Posudek.sheets->find(KU, LV)->Parcely.at(1), false);
    reopen();
    EXPECT_THAT(sets(), expected);
    const LV_Item &again = *g_Posudek.sheets->find(KU, LV);
    EXPECT_EQ(g_Posudek.sheets->CountSubjectItems(again).parcels, again.Parcely.size() - 1);
    EXPECT_THAT(user.heard, IsEmpty());

    g_Posudek.RemoveLV(again);
    add({building(7, territoryOfOverview, 88)});
    g_Posudek.AddLVFiles(PosudekLVitem::Overview, {{QString(SAMPLES_DIR) + "/overview.xml"}});
    Progress2 progress;
    LoadRun run(g_Posudek, progress);
    loadSteps().run(run);
    EXPECT_EQ(run.news(), "") << "a set is no other overview";
}

TEST_F(PropertySets, ThatCannotBeWrittenAreToldOfAndTriedAgain)
{
    const QString path = g_Posudek.folders.lv + "/NEM-0_[600016].xml";
    CreateFolderPath(path + "/in the way");
    add({building(1, noSheet, 0)});
    EXPECT_FALSE(g_Posudek.Save());
    EXPECT_THAT(user.heard, ElementsAre(mentions("NEM-0_[600016].xml")));
    QDir(path).removeRecursively();
    reopen();
    EXPECT_THAT(sets(), ElementsAre("600016/0: 1"));
}
