#include "valuation/open/pledges.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr quint32 pledgeType = 31, easementType = 36, territory = 612952;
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
                         relation(Office, pledgeType, {House, Garden})};
        sheets.items.push_back(std::make_unique<LV_Item>(sheets.list, std::move(content)));
        UpdateJPVRelevance(*sheets.items.front());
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
    EXPECT_THAT(model.properties[0].pledges, ElementsAre(Bank, Office));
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
        model.FilterProperties(each.pledge, each.filter);
        EXPECT_EQ(model.shown, each.shown);
    }
    const ZastavyModel::Ranks ranks = model.SplitPropertiesByRank(Office);
    EXPECT_THAT(ranks.first, ElementsAre(Garden));
    EXPECT_THAT(ranks.later, ElementsAre(House));
}

TEST_F(Pledges, AreNotTakenFromOverviews)
{
    sheets.items.front()->source = SheetSource::Overview;
    model.load(sheets, [](quint32, quint64) { return CardValue(); });
    EXPECT_THAT(model.creditors, IsEmpty());
    EXPECT_THAT(model.properties, IsEmpty());
}
