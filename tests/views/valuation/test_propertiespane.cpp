// The pane in which people choose what is valued and go to a property.
#include "datacard/card.h"
#include "foundation/notices.h"
#include "inspector/selection.h"
#include "support/cards_fixture.h"
#include "support/cells.h"
#include "support/own_settings.h"
#include "support/valuation_fixture.h"
#include "valuation/methodology.h"
#include "views/valuation/propertiespane.h"

#include <QAction>
#include <QApplication>
#include <QMenu>
#include <QSignalSpy>
#include <QTest>
#include <QTimer>
#include <QToolBar>

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class PropertyListPane : public ValuationFixture {
protected:
    PropertyListPane()
    {
        const auto hear = [this](const AnyNotice &notice, const PropertyKey &property = {}) {
            heard.emplace_back(notice, property);
        };
        notices::receive(Notice::SelectedInList, &pane,
                         [hear](const PropertyNotice &data) { hear(Notice::SelectedInList, data.property); });
        notices::receive(Notice::ShowOnMap, &pane,
                         [hear](const MapNotice &data) { hear(Notice::ShowOnMap, data.property); });
        notices::receive(Notice::OpenDataCard, &pane,
                         [hear](const PropertyNotice &data) { hear(Notice::OpenDataCard, data.property); });
        notices::receive(Notice::SubjectChanged, &pane, [hear] { hear(Notice::SubjectChanged); });
    }

    void show()
    {
        pane.resize(300, 600);
        pane.refill();
        pane.show();
    }
    Grid &grid() { return *pane.findChild<Grid *>(); }
    // The row of that text, and the texts of all rows.
    int rowOf(const QString &text) { return int(texts().indexOf(text)); }
    QStringList texts()
    {
        QStringList texts;
        for (int row = 0; row < grid().rowCount(); ++row)
            texts += cellText(grid(), row, grid().row(row).caption ? ColumnName(0) : "Nemovitosti");
        return texts;
    }
    void click(int row, const ColumnName &column = "Nemovitosti")
    {
        const QRect cell = grid().cellRect(row, column.in(grid()));
        QTest::mouseClick(grid().viewport(), Qt::LeftButton, {}, cell.center());
        QApplication::processEvents();
    }
    QAction &button(const QString &text)
    {
        for (QAction *action : pane.findChild<QToolBar *>()->actions())
            if (action->text() == text)
                return *action;
        throw std::runtime_error(text.toStdString());
    }

    LVView pane;
    std::vector<std::pair<AnyNotice, PropertyKey>> heard;
};

} // namespace

TEST_F(PropertyListPane, ListsWhatIsValuedAndTellsWhatIsSelected)
{
    LV_Item &house = load("house_with_garden.xml");
    g_Posudek.sheets->setValued(house, &house.Parcely.back(), false);
    show();
    const QString sheet = QString("LV %1, KÚ ").arg(house.LV_Cislo);
    ASSERT_EQ(grid().rowCount(), 2 + int(house.Parcely.size()) - 1);
    EXPECT_THAT(texts()[0].toStdString(), HasSubstr(sheet.toStdString()));
    EXPECT_EQ(texts()[1], texts()[0]);
    EXPECT_EQ(texts()[2], house.Parcely.front().FormatShortText());

    click(2);
    click(1);
    click(0);
    ASSERT_EQ(heard.size(), 2u);
    EXPECT_EQ(heard[0].first, Notice::SelectedInList);
    EXPECT_EQ(heard[0].second, house.key(&house.Parcely.front()));
    EXPECT_EQ(heard[1].second, house.key(PropertyKind::Sheet));

    heard.clear();
    pane.SelectRow(house.key(&house.Parcely.front()));
    QApplication::processEvents();
    EXPECT_EQ(grid().selectedRows(), std::vector{2});
    pane.refill();
    EXPECT_EQ(grid().selectedRows(), std::vector{2});
    EXPECT_THAT(heard, IsEmpty());
}

TEST_F(PropertyListPane, TellsOfASelectedRowAgainWhenItIsClickedOrEntered)
{
    const LV_Item &house = load("house_with_garden.xml");
    show();
    click(1);
    click(1);
    QTest::keyClick(&grid(), Qt::Key_Return);
    QApplication::processEvents();
    ASSERT_EQ(heard.size(), 3u);
    EXPECT_EQ(heard.back().second, house.key(PropertyKind::Sheet));

    pane.SelectRow({});
    EXPECT_THAT(grid().selectedRows(), IsEmpty());
}

TEST_F(PropertyListPane, TicksWhatIsValued)
{
    LV_Item &farm = load("farm.xml");
    const std::size_t valued = g_Posudek.sheets->CountSubjectItems(farm).parcels;
    KN_Parcela_Ex &field = farm.Parcely[3];
    pane.SetMode(LVView::SelectSubject);
    show();
    const int row = rowOf(field.FormatShortText());
    click(row, "C");
    EXPECT_FALSE(field.inSubject);
    EXPECT_EQ(g_Posudek.sheets->CountSubjectItems(farm).parcels, valued - 1);
    ASSERT_EQ(heard.size(), 1u); // nothing was selected
    EXPECT_EQ(heard[0].first, Notice::ShowOnMap);
    EXPECT_EQ(heard[0].second, farm.key(PropertyKind::SheetSubject));

    click(row, "C");
    click(row, "C");
    click(row, "C");
    const auto &list = farm.entry()->NEM_LIST;
    EXPECT_EQ(std::count(list.begin(), list.end(), field.IdKN), 1);

    bool isRefreshed = false;
    QObject inspector;
    notices::receive(Notice::RefreshInspector, &inspector, [&] { isRefreshed = true; });
    g_Selected.property = farm.key(&field);
    click(row, "C");
    EXPECT_TRUE(isRefreshed) << "the inspector tells whether it is valued";
    g_Selected.Reset();
}

TEST_F(PropertyListPane, OpensOnlyTheMapWhileTheSubjectIsChosen)
{
    show();
    button("foto").trigger();
    button("mapa").trigger();
    EXPECT_TRUE(pane.switches().photos);
    EXPECT_FALSE(pane.switches().map);

    for (const bool isDevelopment : {true, false}) {
        g_Posudek.metodika->DeveloperskyProjekt = isDevelopment;
        button("d.karta").trigger();
        EXPECT_EQ(pane.switches().dataCard, !isDevelopment);
        EXPECT_EQ(button("d.karta").isChecked(), !isDevelopment);
    }
    g_Posudek.metodika->DeveloperskyProjekt = true; // another valuation, while the switch is on
    pane.refill();
    EXPECT_FALSE(pane.switches().dataCard || button("d.karta").isChecked());
    g_Posudek.metodika->DeveloperskyProjekt = false;

    pane.SetMode(LVView::SelectSubject);
    button("foto").trigger();
    EXPECT_THAT(user.heard, Contains(testing::ResultOf([](const QString &text) { return text.toStdString(); },
                                                       HasSubstr("lze zobrazit pouze mapu"))));
    EXPECT_FALSE(pane.switches().photos);
    EXPECT_FALSE(button("foto").isChecked());
    EXPECT_TRUE(pane.switches().map);
}

TEST_F(PropertyListPane, ASwitchActsAtOnceAndStaysUntilAnotherValuationIsBegun)
{
    LV_Item &house = load("house_with_garden.xml");
    const PropertyKey garden = house.key(&house.Parcely.back());
    show();
    pane.SelectRow(garden);
    button("d.karta").trigger();
    QApplication::processEvents();
    EXPECT_EQ(heard.back(), std::pair(AnyNotice(Notice::OpenDataCard), garden));
    heard.clear();
    button("d.karta").trigger();
    QApplication::processEvents();
    EXPECT_THAT(heard, IsEmpty());

    button("d.karta").trigger();
    button("foto").trigger();
    QApplication::processEvents();
    pane.reset(); // another one is opened
    EXPECT_TRUE(pane.switches().map && pane.switches().dataCard);
    EXPECT_FALSE(pane.switches().photos);
    const OwnSettings settings;
    pane.saveSwitches();
    pane.reset(true);
    EXPECT_FALSE(pane.switches().dataCard);
    pane.restoreSwitches(); // the program has been started again
    EXPECT_TRUE(pane.switches().map && pane.switches().dataCard);
    EXPECT_TRUE(button("d.karta").isChecked());
    pane.reset(true);
}

TEST_F(PropertyListPane, KnowsRoofsOnlyInTheSolarAssessment)
{
    load("house_with_garden.xml");
    PosudekMetodika &methodology = *g_Posudek.metodika;
    for (const bool future : {true, false}) {
        for (const bool solar : {true, false}) {
            methodology.CenaSB = future;
            methodology.Solar.ENABLE = solar;
            const LVView fresh;
            const auto isShown = [&grid = *fresh.findChild<Grid *>()](const ColumnName &column) {
                return grid.cellRect(1, column.in(grid)).left() > 0;
            };
            EXPECT_EQ(isShown("B"), future);
            EXPECT_EQ(isShown("S"), solar && !future);
        }
    }
    methodology.Solar.ENABLE = true;
    show();
    button("solár").trigger();
    EXPECT_TRUE(pane.switches().solar);
    methodology.Solar.ENABLE = false;
    pane.refill();
    EXPECT_FALSE(button("solár").isVisible());
}

TEST_F(PropertyListPane, ChoosesTheMainProperty)
{
    LV_Item &farm = load("farm.xml");
    show();
    // Chooses the menu's only entry, if that is possible.
    const auto chooseFromMenu = [this] {
        QTimer::singleShot(0, [] {
            auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
            ASSERT_TRUE(menu);
            QTest::keyClick(menu, Qt::Key_Down);
            QTest::keyClick(menu, menu->activeAction() ? Qt::Key_Return : Qt::Key_Escape);
        });
        button("další").trigger();
        QApplication::processEvents();
    };
    pane.SelectRow(farm.key());
    chooseFromMenu();
    pane.SelectRow({farm.KU_Kod, farm.LV_Cislo, PropertyKind::Parcel, g_Posudek.sheets->GetMainNemId()});
    chooseFromMenu();
    EXPECT_THAT(user.heard, IsEmpty());

    KN_Parcela_Ex &field = farm.Parcely[7];
    pane.SelectRow(farm.key(&field));
    chooseFromMenu();
    EXPECT_EQ(user.heard.size(), 1);
    EXPECT_NE(g_Posudek.sheets->GetMainNemId(), field.IdKN);
    user.willAnswer({user::Answer::Yes});
    chooseFromMenu();
    EXPECT_EQ(g_Posudek.sheets->GetMainNemId(), field.IdKN);
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_EQ(heard[0].first, Notice::SubjectChanged);
}

TEST_F(CardsFixture, ThePropertyListShowsTheNamesAndStatesOfCards)
{
    houseCard().NazevStavby = "Vila";
    houseCard().CenyRekap.SB_stav = DKarta_Ceny::BothStates;
    g_DKarty.Create<DKartaStavba>(keyOf(field, true))->NazevStavby = "Seník";
    g_Posudek.metodika->CenaSB = true;
    LVView pane;
    const auto cell = [&pane, &grid = *pane.findChild<Grid *>()](const PropertyKey &property, const char *column) {
        pane.SelectRow(property);
        return cellOf(grid, grid.selectedRows().at(0), column);
    };
    EXPECT_TRUE(cell(house, "Nemovitosti").text().endsWith("\n  (Vila)"));
    EXPECT_FALSE(cell(field, "Nemovitosti").text().contains("Seník"));
    EXPECT_EQ(cell(house, "B").icons.value(0).cacheKey(), look::icon("state-both").cacheKey());
    EXPECT_EQ(cell(field, "B").icons.value(0).cacheKey(), look::icon("state-future").cacheKey());
    EXPECT_THAT(cell(flat, "B").icons, IsEmpty());
}
