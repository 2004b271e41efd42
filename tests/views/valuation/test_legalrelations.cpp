// The view of one sheet's legal relations with its ribbon category, and the search for their deeds.
#include "foundation/notices.h"
#include "support/cells.h"
#include "support/valuation_fixture.h"
#include "toolkit/frame/commandids.h"
#include "toolkit/grid/cellpainter.h"
#include "valuation/open/deeds.h"
#include "views/valuation/deedsearch.h"
#include "views/valuation/legalrelations.h"

#include <QApplication>
#include <QFile>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr CommandId SectionC = ID_LV_C, CategoryC = ID_LV_C_FILTR, Owner = ID_LV_VLASTNIK, Person = ID_LV_PRO_OS,
                    SubjectOnly = ID_LV_PREDMET, ClearRow = ID_LV_CLEARMAP;

class LegalRelations : public ValuationFixture {
protected:
    LegalRelations()
        : sheet(load("burdened_house.xml"))
        , view(sheet.key())
    {
        notices::receive(Notice::ShowOnMap, &view, [this](const MapNotice &data) { onMap.push_back(data); });
        notices::receive(Notice::LegalRelationsChanged, &view, [this] { view.refresh(); });
        view.resize(1100, 3000);
        view.show();
        g_Listiny = ListinyStore(place.path() + "/LISTINY", "KN\\LISTINY");
        g_ListinyNaZkousku = ListinyStore(place.path() + "/ZKOUSKA", "KN\\LISTINY_NA_ZKOUSKU");
        QDir().mkpath(g_Listiny.root);
        QDir().mkpath(g_ListinyNaZkousku.root);
    }
    ~LegalRelations() override { g_Listiny = g_ListinyNaZkousku = ListinyStore(); }

    Grid &grid() { return *view.findChild<Grid *>(); }
    // The first row with that text.
    int rowOf(const QString &text, const ColumnName &column = "Typ vztahu")
    {
        for (int row = 0; row < grid().rowCount(); ++row)
            if (!grid().row(row).caption && cellText(grid(), row, column) == text)
                return row;
        return -1;
    }
    int rowsOf(const QString &section) { return int(textsOf(grid(), "O").count(section)); }
    void click(int row, const ColumnName &column)
    {
        QTest::mouseClick(grid().viewport(), Qt::LeftButton, {}, grid().cellRect(row, column.in(grid())).center());
        QApplication::processEvents();
    }
    CommandState stateOf(CommandId command)
    {
        CommandState state;
        view.commands.find(command)->update(state);
        return state;
    }
    static void writeDeed(const ListinyStore &store, const KN_JPV_Listina &deed)
    {
        QFile file(QString("%1/%2_listina.pdf").arg(store.root).arg(deed.LISTIN_ID));
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
    }

    LV_Item &sheet;
    View_LV_JPV2 view;
    std::vector<MapNotice> onMap;
};

} // namespace

TEST_F(LegalRelations, StandBelowTheirProceedings)
{
    const int pledge = rowOf("Zástavní právo smluvní"), ban = rowOf("Zákaz zcizení");
    EXPECT_EQ(grid().row(pledge - 1)[0].text(), "V-604/2014-707    Zástavní právo smluvní");
    // The ban rests on the pledge's deed, which is offered only once.
    EXPECT_EQ(ban, pledge + 2);
    EXPECT_TRUE(cellOf(grid(), pledge + 1, "Povinnost k").clickable);
    EXPECT_FALSE(cellOf(grid(), ban + 1, "Povinnost k").clickable);
    EXPECT_EQ(cellText(grid(), ban + 1, "Typ vztahu"), "V-604/2014-707");
}

TEST_F(LegalRelations, AreChosenInTheRibbon)
{
    const int all = int(sheet.CastC.size());
    EXPECT_EQ(rowsOf("C"), all);
    EXPECT_EQ(stateOf(SectionC).text, QString("C - (%1 záznamů)").arg(all));

    const QStringList categories = stateOf(CategoryC).choices;
    ASSERT_EQ(categories.size(), 6);
    EXPECT_EQ(categories[1], "zástavní práva (5 / 5)");
    view.commands.run(CategoryC, 1);
    EXPECT_EQ(rowsOf("C"), 5); // with the ban that belongs to a pledge
    ASSERT_EQ(onMap.size(), 1u);
    EXPECT_EQ(onMap[0].property, sheet.key(PropertyKind::SheetRights));
    view.commands.run(CategoryC, 0);

    // A person's relations, without titles, which nobody is entitled by.
    const int person = int(stateOf(Person).choices.size()) - 1;
    view.commands.run(Person, person);
    EXPECT_LT(rowsOf("C"), all);
    EXPECT_EQ(rowsOf("E"), 0);
    view.commands.run(Person, 0);

    // Only what concerns the valued parcel.
    g_Posudek.sheets->setValued(sheet, &sheet.Parcely.at(0), false);
    view.commands.run(SubjectOnly);
    view.commands.run(SubjectOnly);
    const int shown = rowsOf("C");
    EXPECT_LT(shown, all);
    EXPECT_EQ(stateOf(SectionC).text, QString("C - (%1 / %2 záznamů)").arg(shown).arg(all));

    view.commands.run(SectionC);
    EXPECT_EQ(rowsOf("C"), 0);
    EXPECT_FALSE(stateOf(CategoryC).enabled);
}

TEST_F(LegalRelations, ShowTheSelectedRowOnTheMap)
{
    QFocusEvent keyboard(QEvent::FocusIn);
    QApplication::sendEvent(&grid(), &keyboard);
    EXPECT_FALSE(stateOf(ClearRow).enabled) << "the keyboard alone selects nothing";

    const KN_JPV &pledge = sheet.CastC.front();
    view.SelectRelationRow(pledge.HJPV_ID);
    EXPECT_EQ(grid().selectedRows(), std::vector{rowOf("Zástavní právo smluvní")});
    EXPECT_EQ(onMap.size(), 1u);
    EXPECT_EQ(sheet.filter.obliged.size(), pledge.Povinni.Parcely.size());
    EXPECT_THAT(sheet.filter.entitled, IsEmpty());

    click(rowOf("Zástavní právo smluvní") + 1, "Popis");
    EXPECT_EQ(sheet.filter.obliged.size(), pledge.Povinni.Parcely.size());
    click(rowOf("D1", "O"), "Popis");
    EXPECT_THAT(sheet.filter.obliged, IsEmpty());
    EXPECT_EQ(onMap.size(), 3u);
    view.commands.run(ClearRow);
    EXPECT_FALSE(sheet.filter.obliged.empty());
    EXPECT_FALSE(stateOf(ClearRow).enabled);
}

TEST_F(LegalRelations, LeaveNoRowSelectedWhenTheFilterChanges)
{
    view.SelectRelationRow(sheet.CastC.front().HJPV_ID);
    view.commands.run(CategoryC, 1);
    EXPECT_THAT(grid().selectedRows(), IsEmpty());
}

TEST_F(LegalRelations, GoToTheMapWithThePeopleOfTheChosenOwner)
{
    // The last person is a creditor of only one of the owners.
    for (int owner = 2; owner < stateOf(Owner).choices.size(); ++owner) {
        view.commands.run(Owner, 0);
        view.commands.run(Person, int(stateOf(Person).choices.size()) - 1);
        view.commands.run(Owner, owner);
        const std::vector<Nem_Item> sent = sheet.filter.obliged;
        sheet.filter.Apply(sheet);
        EXPECT_EQ(sent, sheet.filter.obliged) << owner;
    }
}

TEST_F(LegalRelations, AreWhollyInSightInASmallWindow)
{
    view.resize(750, 580);
    QApplication::processEvents();
    EXPECT_EQ(grid().horizontalScrollBar()->maximum(), 0);
    for (int row = 0; row < grid().rowCount(); ++row)
        for (const ColumnName column : {"Typ vztahu", "Popis", "Oprávnění pro", "Povinnost k"}) {
            const QRect place = grid().cellRect(row, column.in(grid()));
            const int lines = std::as_const(grid()).row(row).lines;
            EXPECT_FALSE(isCellCut(cellOf(grid(), row, column), place, {0, lines}, view.font())) << row;
        }
}

TEST_F(LegalRelations, TakeTheirDeedsFromTheStores)
{
    const KN_JPV_Listina &deed = sheet.CastC.front().JPV_LISTINY.front();
    const int row = rowOf("Zástavní právo smluvní") + 1;
    click(row, "Povinnost k");
    ASSERT_EQ(user.heard.size(), 1);
    EXPECT_TRUE(user.heard[0].endsWith("přihlaste k webovým službám dálkového přístupu KN."));

    writeDeed(g_Listiny, deed);
    g_Listiny.Scan(true);
    click(row, "Povinnost k");
    EXPECT_EQ(user.heard.last(), "V úložišti KN\\LISTINY nalezeno  1  listin.\r\n\r\n(Prohledáno 1 listin)");
    EXPECT_EQ(cellText(grid(), row, "Povinnost k"), "prohlížet listinu");
    EXPECT_TRUE(QFile::exists(QString("%1/%2_listina.pdf").arg(g_Posudek.folders.listiny).arg(deed.LISTIN_ID)));
}

TEST_F(LegalRelations, AskBeforeTheyTakeDeedsOfTheTrialService)
{
    const KN_JPV_Listina &deed = sheet.CastD.front().JPV_LISTINY.front();
    writeDeed(g_ListinyNaZkousku, deed);
    user.willAnswer({user::Answer::Yes, user::Answer::No});
    FindValuationDeedsInStore();
    ASSERT_EQ(user.heard.size(), 3);
    EXPECT_EQ(user.heard[1],
              "V úložišti KN\\LISTINY nalezeno  0  listin pro toto ocenění.\r\n\r\n(Prohledáno 0 listin)");
    EXPECT_FALSE(deed.inStore);

    user.willAnswer({user::Answer::Yes, user::Answer::Yes});
    FindValuationDeedsInStore();
    EXPECT_TRUE(deed.inStore);
}
