#include "valuation/open/pledges.h"
#include "valuation/sheets.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr quint32 pledgeType = 31, pledgeByCourtType = 318, easementType = 36, territory = 612952;
enum Parcel : quint64 { House = 1, Garden, Field, Forest };
enum Pledge : quint64 { None, Bank = 100, Office, Easement };

class Pledges : public testing::Test {
protected:
    Pledges()
    {
        KN_LV_Ex content;
        content.KU_Kod = territory;
        content.LV_Cislo = 12;
        for (const quint64 id : {House, Garden, Field, Forest}) {
            KN_Parcela_Ex &parcel = content.Parcely.emplace_back();
            parcel.IdKN = id;
            parcel.inSubject = id != Forest;
        }
        content.CastC = {relation(Easement, easementType, {House}), relation(Bank, pledgeType, {House, Forest}),
                         relation(Office, pledgeByCourtType, {House, Garden})};
        sheets.items.push_back(std::make_unique<LV_Item>(sheets.list, std::move(content)));
        load();
    }

    const JPV_Veritel *creditor(quint64 pledge) const
    {
        return &*std::ranges::find(model.creditors, pledge, &JPV_Veritel::HJPV_ID);
    }
    std::vector<quint64> pledgesOn(std::size_t property) const
    {
        std::vector<quint64> ids;
        for (const auto &pledge : model.properties[property].pledges)
            ids.push_back(pledge.HJPV_ID);
        return ids;
    }
    // Judges and adds up anew after a change of the sheets.
    void load()
    {
        for (const auto &sheet : sheets.items)
            UpdateJPVRelevance(*sheet);
        model.load(sheets, [](quint32, quint64 id) -> std::optional<CardValue> {
            if (id == Garden)
                return std::nullopt;
            return CardValue{id == Field, id * 1000.0};
        });
    }

    static KN_JPV relation(quint64 id, quint32 type, std::initializer_list<quint64> parcels)
    {
        KN_JPV relation;
        relation.HJPV_ID = id;
        relation.TYP_PRAVNIHO_VZTAHU = type;
        relation.Opravneni.Osoby.emplace_back().id = id;
        for (const quint64 parcel : parcels)
            relation.Povinni.Parcely.emplace_back().IdKN = parcel;
        return relation;
    }

    LoadedSheets sheets;
    ZastavyModel model;
};

} // namespace

TEST_F(Pledges, AddUpByRank)
{
    ASSERT_EQ(model.properties.size(), 3u);
    EXPECT_THAT(pledgesOn(0), ElementsAre(Bank, Office));
    EXPECT_TRUE(model.properties[2].excluded);
    EXPECT_EQ(model.properties[2].value, 0);

    ASSERT_EQ(model.creditors.size(), 3u);
    const auto &[bank, office, unsecured] = std::tie(model.creditors[0], model.creditors[1], model.creditors[2]);
    EXPECT_EQ(bank.HJPV_ID, quint64(Bank));
    EXPECT_EQ(bank.propertyCount, 2);
    EXPECT_EQ(bank.first.count, 1);
    EXPECT_EQ(bank.first.value, 1000);
    EXPECT_EQ(office.first.count, 1);
    EXPECT_EQ(office.first.value, 0);
    EXPECT_EQ(office.later.count, 1);
    EXPECT_EQ(office.later.value, 1000);
    EXPECT_EQ(unsecured.first.count, 1);
    EXPECT_EQ(unsecured.creditors.front().FormatText(KN_OsobaBase::NoIds, false), "nezajištěno");

    model.RemoveEmptyCreditors(false);
    EXPECT_EQ(model.creditors.size(), 3u);
    model.RemoveEmptyCreditors(true);
    EXPECT_EQ(model.creditors.size(), 2u);
}

TEST_F(Pledges, ChooseTheirProperties)
{
    const struct {
        Pledge pledge;
        ZastavyModel::Filter filter;
        std::vector<int> shown;
    } cases[] = {
        {Office, ZastavyModel::AllProperties, {0, 1, 2}},
        {Office, ZastavyModel::FirstRank, {1}},
        {Office, ZastavyModel::AnyRank, {1, 0}},
        {None, ZastavyModel::AnyRank, {2}},
    };
    for (const auto &each : cases) {
        model.FilterProperties(each.pledge ? creditor(each.pledge) : nullptr, each.filter);
        EXPECT_EQ(model.shown, each.shown);
    }
    const ZastavyModel::Ranks ranks = model.SplitPropertiesByRank(*creditor(Office));
    EXPECT_THAT(ranks.first, ElementsAre(Garden));
    EXPECT_THAT(ranks.later, ElementsAre(House));
}

TEST_F(Pledges, CountIfTheyBurdenTheValuedShare)
{
    constexpr quint32 ownership = 30, stateOffice = 92, naturalPerson = 2, state = 3, couple = 1;
    enum Person : quint64 { Couple = 1, Husband, Wife, State, Manager, Neighbour, Stranger };
    LV_Item &sheet = *sheets.items.front();
    sheet.Vlastnici = {
        {{.id = Couple, .char_os = couple, .bsm1 = {.id = Husband}, .bsm2 = {.id = Wife}}, ownership, 1, 4},
        {{.id = State, .char_os = state}, ownership, 1, 4},
        {{.id = Neighbour, .char_os = naturalPerson}, ownership, 2, 4},
        {{.id = Manager, .char_os = 4}, stateOffice, 1, 4}};
    PosudekLVitem &entry = sheets.list.LV.emplace_back();
    entry.KU = territory;
    entry.LV = 12;
    const struct {
        Person valued, obliged;
        bool counts;
    } cases[] = {
        {Couple, Couple, true},   {Couple, Wife, true},     {Couple, Neighbour, false}, {State, Manager, true},
        {Couple, Manager, false}, {Neighbour, Wife, false}, {State, State, true},       {State, Stranger, false},
    };
    for (const auto &each : cases) {
        SCOPED_TRACE(QString("%1 %2").arg(each.valued).arg(each.obliged).toStdString());
        entry.VL_LIST = {{each.valued, 1, 4}};
        sheet.CastC = {relation(Bank, pledgeType, {House, Garden, Parcel::Field})};
        sheet.CastC[0].Povinni.Osoby.emplace_back().id = each.obliged;
        load();
        model.RemoveEmptyCreditors(false);
        ASSERT_EQ(model.creditors.size(), 1u);
        EXPECT_EQ(model.creditors[0].HJPV_ID, each.counts ? quint64(Bank) : 0) << "otherwise it is unsecured";
        EXPECT_EQ(model.creditors[0].first.count, 3);
    }
}

TEST_F(Pledges, RankAndCountByTheOwnersWhomTheyBurden)
{
    constexpr quint32 ownership = 30, naturalPerson = 2;
    enum Person : quint64 { His = 1, Hers, Childs };
    enum : quint64 { Third = 102, Fourth };
    LV_Item &sheet = *sheets.items.front();
    sheet.Vlastnici = {{{.id = His, .char_os = naturalPerson}, ownership, 1, 4},
                       {{.id = Hers, .char_os = naturalPerson}, ownership, 1, 4},
                       {{.id = Childs, .char_os = naturalPerson}, ownership, 1, 2}};
    PosudekLVitem &entry = sheets.list.LV.emplace_back();
    entry.KU = territory;
    entry.LV = 12;
    const auto burden = [&](quint64 id, std::initializer_list<quint64> people) {
        KN_JPV &pledge = sheet.CastC.emplace_back(relation(id, pledgeType, {House}));
        for (const quint64 person : people)
            pledge.Povinni.Osoby.emplace_back().id = person;
    };
    sheet.CastC.clear();
    burden(Bank, {His});
    burden(Office, {Hers});
    burden(Third, {Hers, Childs});
    burden(Fourth, {});

    using Rank = std::tuple<quint64, int, double>;
    const auto ranks = [&] {
        load();
        std::vector<Rank> found;
        for (const auto &pledge : model.properties[0].pledges)
            found.emplace_back(pledge.HJPV_ID, pledge.rank, pledge.part);
        return found;
    };
    EXPECT_THAT(ranks(),
                ElementsAre(Rank(Bank, 1, 0.25), Rank(Office, 1, 0.25), Rank(Third, 2, 0.75), Rank(Fourth, 3, 1)));
    EXPECT_EQ(creditor(Office)->first.value, 250);
    EXPECT_EQ(creditor(Third)->later.value, 750);
    EXPECT_EQ(creditor(Third)->first.count, 0);
    model.FilterProperties(creditor(Office), ZastavyModel::FirstRank);
    EXPECT_THAT(model.shown, ElementsAre(0));

    entry.VL_LIST = {{His, 1, 4}, {Childs, 1, 2}}; // three quarters are valued
    EXPECT_THAT(ranks(), ElementsAre(Rank(Bank, 1, 1 / 3.0), Rank(Third, 1, 2 / 3.0), Rank(Fourth, 2, 1)));
}

TEST_F(Pledges, RankByTheirDatesWhereAllHaveOne)
{
    LV_Item &sheet = *sheets.items.front();
    sheet.CastC = {relation(Bank, pledgeType, {House}), relation(Office, pledgeType, {House}),
                   relation(Easement, easementType, {House})};
    const auto ranks = [&] {
        load();
        return pledgesOn(0);
    };
    sheet.CastC[0].PORADI_K = QDateTime({2021, 9, 10}, {8, 0});
    EXPECT_THAT(ranks(), ElementsAre(Bank, Office)) << "as the file has them";
    sheet.CastC[1].PORADI_K = QDateTime({2014, 2, 7}, {12, 30});
    EXPECT_THAT(ranks(), ElementsAre(Office, Bank));
    sheet.CastC[0].text_o_prednostnim_poradi = "přednostní pořadí před V-1/2014";
    EXPECT_THAT(ranks(), ElementsAre(Bank, Office));
}

TEST_F(Pledges, CountOnEachOfTheirSheets)
{
    KN_LV_Ex second;
    second.KU_Kod = territory;
    second.LV_Cislo = 13;
    for (const quint64 id : {21, 22}) {
        KN_Parcela_Ex &parcel = second.Parcely.emplace_back();
        parcel.IdKN = id;
        parcel.inSubject = true;
    }
    second.CastC = {relation(Bank, pledgeType, {21})};
    sheets.items.push_back(std::make_unique<LV_Item>(sheets.list, std::move(second)));
    load();
    ASSERT_EQ(model.creditors.size(), 5u);
    const JPV_Veritel &onFirst = model.creditors[0], &onSecond = model.creditors[3], &unsecured = model.creditors[4];
    EXPECT_EQ(onFirst.first.value, 1000);
    EXPECT_EQ(onSecond.first.value, 21000);
    model.FilterProperties(&onFirst, ZastavyModel::AnyRank);
    EXPECT_THAT(model.shown, ElementsAre(0));
    model.FilterProperties(&onSecond, ZastavyModel::FirstRank);
    EXPECT_THAT(model.shown, ElementsAre(3));
    model.FilterProperties(&unsecured, ZastavyModel::FirstRank);
    EXPECT_THAT(model.shown, ElementsAre(4));
    EXPECT_THAT(model.SplitPropertiesByRank(onSecond).first, ElementsAre(21));
}

TEST_F(Pledges, AreNotTakenFromOverviews)
{
    sheets.items.front()->source = SheetSource::Overview;
    model.load(sheets, [](quint32, quint64) { return CardValue(); });
    EXPECT_THAT(model.creditors, IsEmpty());
    EXPECT_THAT(model.properties, IsEmpty());
}
