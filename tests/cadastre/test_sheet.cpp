#include "cadastre/rightssummary.h"
#include "sheets.h"

#include <QFile>
#include <QTemporaryDir>

#include <gmock/gmock.h>

using namespace testing;

static constexpr quint64 yard = 740505707; // a parcel of burdened_house.xml

TEST(Sheet, CountsWhatBurdensAnItem)
{
    KN_LV_Ex sheet = sampleSheet("burdened_house.xml");
    for (auto *part : {&sheet.CastC, &sheet.CastD})
        for (KN_JPV &relation : *part)
            relation.concernsOwners = true;
    const auto counted = [](const KN_JPV_Souhrn &summary) {
        std::map<int, quint32> counts;
        for (int i = 0; i < KN_JPV_Souhrn::CounterCount; ++i)
            if (summary[i])
                counts[i] = summary[i];
        return counts;
    };
    using Counts = std::map<int, quint32>;
    const int commercial = KN_JPV_Souhrn::FirstBank + 22;
    EXPECT_EQ(counted(RightsOfItems(sheet).of(PropertyKind::Parcel, yard)), (Counts{{commercial, 1},
                                                                                    {KN_JPV_Souhrn::ExecutorPledges, 1},
                                                                                    {KN_JPV_Souhrn::OtherPledges, 2},
                                                                                    {KN_JPV_Souhrn::Restrictions, 1},
                                                                                    {KN_JPV_Souhrn::OtherRights, 2}}));
    for (KN_JPV &relation : sheet.CastC)
        relation.concernsOwners = false;
    EXPECT_EQ(counted(RightsOfItems(sheet).of(PropertyKind::Parcel, yard)), (Counts{{KN_JPV_Souhrn::Restrictions, 1}}));

    KN_JPV_Souhrn ofBank;
    for (const auto *part : {&sheet.CastC, &sheet.CastD})
        for (const KN_JPV &relation : *part)
            if (namesProperty(relation.Povinni, PropertyKind::Parcel, yard))
                ofBank.Count(relation, "Komerční banka");
    EXPECT_EQ(counted(ofBank), (Counts{{KN_JPV_Souhrn::NamedBankPledges, 1},
                                       {KN_JPV_Souhrn::NamedBankSaleBans, 1},
                                       {KN_JPV_Souhrn::ExecutorPledges, 1},
                                       {KN_JPV_Souhrn::OtherPledges, 2},
                                       {KN_JPV_Souhrn::Restrictions, 1},
                                       {KN_JPV_Souhrn::OtherRights, 2}}));
}

TEST(Sheet, SortsRightsByTheirType)
{
    const std::pair<quint32, int> types[] = {
        {31, KN_JPV_Souhrn::OtherPledges},  {35, KN_JPV_Souhrn::OtherRights},   {55, KN_JPV_Souhrn::UnitOwnership},
        {68, KN_JPV_Souhrn::Restrictions},  {79, KN_JPV_Souhrn::OtherRights},   {163, KN_JPV_Souhrn::ExecutorPledges},
        {286, KN_JPV_Souhrn::OtherPledges}, {297, KN_JPV_Souhrn::Restrictions}, {318, KN_JPV_Souhrn::OtherRights},
    };
    for (const auto &[type, counter] : types) {
        KN_JPV relation;
        relation.TYP_PRAVNIHO_VZTAHU = type;
        KN_JPV_Souhrn summary;
        summary.Count(relation);
        EXPECT_EQ(summary[counter], 1u) << type;
    }
}

TEST(Sheet, ListsValuedItemsUnderTheirProtections)
{
    KN_LV_Ex sheet = sampleSheet("burdened_house.xml");
    sheet.BuildOchranyList();
    EXPECT_TRUE(sheet.protections.empty());
    sheet.forEachItem([](auto &item) { item.inSubject = true; });
    sheet.BuildOchranyList();
    std::map<quint32, QString> protections;
    for (const Ochrany_item &item : sheet.protections)
        protections[item.ZPOCHR_KOD] = item.text;
    EXPECT_EQ(protections,
              (std::map<quint32, QString>{{4, "bez čp/če  na parcele St. 655"}, {16, "St. 101/1, 88"}, {27, "88"}}));
}

TEST(Sheet, RemembersFourTerritories)
{
    KN_LV_Ex sheet;
    sheet.CastC.resize(1);
    for (const quint32 code : {5, 0, 6, 5, 7, 8, 9})
        sheet.CastC[0].Povinni.Parcely.emplace_back().KATUZE_KOD = code;
    sheet.CollectKuCodes();
    EXPECT_THAT(sheet.territories, ElementsAre(5, 6, 7, 8));
    sheet.source = SheetSource::PropertySet;
    sheet.Reset();
    EXPECT_TRUE(sheet.CastC.empty());
    EXPECT_EQ(sheet.source, SheetSource::PropertySet);
    EXPECT_EQ(sheet.territories[0], 5u);
}

TEST(Sheet, AsksTheOrdinaryParcelFirst)
{
    KN_LV_Ex sheet;
    sheet.Parcely.emplace_back().IdKN = 1;
    for (const quint64 id : {1, 2}) {
        sheet.ParcelyZE.emplace_back().IdKN = id;
        sheet.ParcelyZE.back().inSubject = true;
    }
    EXPECT_FALSE(sheet.IsParcelInSubject(1));
    EXPECT_TRUE(sheet.IsParcelInSubject(2));
    EXPECT_FALSE(sheet.IsParcelInSubject(3));
}

TEST(Relation, DiffersByDeedsAndNames)
{
    KN_JPV a;
    a.JPV_LISTINY.resize(1);
    a.JPV_LISTINY[0].IDENT_RIZENI = {"V", 12, 2020, 707};
    a.Povinni.Osoby.resize(2);
    a.Povinni.Osoby[0].id = 7;
    KN_JPV b = a;
    b.JPV_LISTINY[0].LISTIN_ID = 99;
    b.TYP_PRAVNIHO_VZTAHU = 32;
    EXPECT_FALSE(a.DiffersFrom(b));
    std::swap(b.Povinni.Osoby[0], b.Povinni.Osoby[1]);
    EXPECT_TRUE(a.DiffersFrom(b));
    EXPECT_FALSE(a.ListinyDiffer(b));
    b.JPV_LISTINY[0].IDENT_RIZENI.typriz_kod = "v";
    EXPECT_TRUE(a.ListinyDiffer(b));
}

// The program keeps only what it adds to a sheet: buildings and parcels.
TEST(Sheet, KeepsBuildingsAndParcelsInItsOwnFile)
{
    KN_LV_Ex sheet = sampleSheet("burdened_house.xml");
    sheet.Stavby.resize(2);
    sheet.Stavby[1].ParcelyStavby = {sheet.Parcely[0], sheet.Parcely[1]};
    sheet.Stavby[1].JE_SOUCASTI = 'P';
    const QTemporaryDir folder;
    const QString path = folder.filePath("NEM-101_[765546].xml");
    ASSERT_EQ(SaveFile(sheet, path, "LV_User"), FileOk);

    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    const QByteArray text = file.readAll();
    EXPECT_TRUE(text.contains("<Platnost>15.09.2026 08:35:00</Platnost>"));
    EXPECT_TRUE(text.contains("<ParcelyStavby ArrayCount=\"2\">"));

    KN_LV_Ex read;
    ASSERT_EQ(LoadFile(read, path, "LV_User"), FileOk);
    for (KN_Parcela_Ex &parcel : sheet.Parcely) // only the office tells protections
        parcel.Ochrany.clear();
    for (KN_Stavba_Ex &building : sheet.Stavby)
        building.Ochrany.clear();
    EXPECT_TRUE(sameFields(sheet, read));
    EXPECT_EQ(read.Stavby.at(1).ParcelyStavby.at(1).number(), "88");
    EXPECT_EQ(read.Parcely.at(0).PLOMBA_PARCELY, "P");
    EXPECT_FALSE(read.Parcely[0].hasBuildingPart);
    EXPECT_TRUE(read.Vlastnici.empty());
    EXPECT_TRUE(read.CastC.empty());
}
