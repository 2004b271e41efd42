#include "foundation/xml.h"
#include "toolkit/frame/commandids.h"
#include "toolkit/frame/commands.h"
#include "toolkit/frame/documentview.h"
#include "toolkit/look/look.h"

#include <gmock/gmock.h>

#include <QFile>
#include <QMenu>
#include <QSet>
#include <QTest>
#include <QWidget>

using testing::ElementsAre;

// ---- the program's own description

static void collect(XmlNode node, QHash<QString, QStringList> &described, QStringList &icons)
{
    if (*node.attribute("id") && (*node.attribute("text") || *node.attribute("icon")) && !node.is("category"))
        described[node.attribute("id")] += QString::fromUtf8(node.attribute("text"));
    if (*node.attribute("icon"))
        icons += QString::fromUtf8(node.attribute("icon"));
    for (XmlNode child : node.children())
        collect(child, described, icons);
}

TEST(CommandDescription, NamesEachCommandOnceWithAnIconThatExists)
{
    XmlDocument document;
    ASSERT_EQ(document.load(SOURCE_DIR "/resources/ribbon.xml"), XmlDocument::Loaded);
    QHash<QString, QStringList> described;
    QStringList icons;
    collect(document.root(), described, icons);
    EXPECT_GT(described.size(), 150);
    for (auto command = described.begin(); command != described.end(); ++command)
        EXPECT_EQ(command->size(), 1) << command.key().toStdString() << " is described as "
                                      << command->join(", ").toStdString();
    look::icon("table");
    for (const QString &icon : icons)
        EXPECT_TRUE(QFile::exists(":/icons/" + icon + ".svg")) << icon.toStdString();
}

// ---- what commands do

static const QByteArray description = R"(<ribbon>
  <category id="ID_TAB_UVOD" text="A">
    <panel text="P">
      <large id="ID_POSUDEK_OPEN_LOCAL" text="Open" shortcut="Ctrl+O"/>
      <large id="ID_UVOD_DOWN" text="More"><item id="ID_UVOD_DOWN_KN1" text="One"/><item id="ID_UVOD_DOWN_KN2" text="Two"/></large>
      <small id="ID_NEM_PR_EDIT" text="Recent" menu="open"/>
    </panel>
  </category>
</ribbon>)";

struct CommandsTest : testing::Test {
    CommandDescription texts = CommandDescription::parse(description);
    Commands commands{texts};
    QWidget window;
    WindowCommands offered{commands, &window};
    QStringList done;

    std::function<void()> note(const QString &what)
    {
        return [this, what] { done += what; };
    }
};

struct TestView : QWidget, DocumentView {};

TEST_F(CommandsTest, CommandIsDisabledUntilSomebodyHandlesIt)
{
    EXPECT_FALSE(offered.action(ID_POSUDEK_OPEN_LOCAL)->isEnabled());
    EXPECT_FALSE(offered.action(ID_UVOD_DOWN)->isEnabled());
    EXPECT_FALSE(offered.run(ID_POSUDEK_OPEN_LOCAL));

    bool ready = false;
    commands.on(ID_POSUDEK_OPEN_LOCAL, note("open"), enabledWhen([&] { return ready; }, "Not <ready>"));
    commands.on(ID_UVOD_DOWN_KN2, note("two"));
    offered.refresh();
    EXPECT_FALSE(offered.action(ID_POSUDEK_OPEN_LOCAL)->isEnabled());
    EXPECT_TRUE(offered.action(ID_POSUDEK_OPEN_LOCAL)->toolTip().contains("Not &lt;ready&gt;"));
    EXPECT_TRUE(offered.action(ID_UVOD_DOWN)->isEnabled()) << "a menu lives as long as one of its commands";

    ready = true;
    offered.refresh();
    EXPECT_FALSE(offered.action(ID_POSUDEK_OPEN_LOCAL)->toolTip().contains("ready"));
    offered.action(ID_POSUDEK_OPEN_LOCAL)->trigger();
    offered.action(ID_UVOD_DOWN_KN2)->trigger();
    EXPECT_THAT(done, ElementsAre("open", "two"));
}

TEST_F(CommandsTest, ActiveViewComesBeforeTheWindowAndTheProgram)
{
    auto view = std::make_unique<TestView>();
    commands.on(ID_POSUDEK_OPEN_LOCAL, note("program"));
    offered.own.on(ID_POSUDEK_OPEN_LOCAL, note("window"));
    view->commands.on(ID_POSUDEK_OPEN_LOCAL, note("view"));
    offered.run(ID_POSUDEK_OPEN_LOCAL);
    offered.setActiveView(view.get());
    offered.run(ID_POSUDEK_OPEN_LOCAL);
    view.reset();
    offered.run(ID_POSUDEK_OPEN_LOCAL);
    EXPECT_THAT(done, ElementsAre("window", "view", "window"));
}

TEST_F(CommandsTest, CommandMayCloseTheViewItBelongsTo)
{
    auto *view = new TestView;
    view->commands.on(ID_POSUDEK_OPEN_LOCAL, [&, view] {
        delete view;
        done += "closed";
    });
    offered.setActiveView(view);
    EXPECT_TRUE(offered.run(ID_POSUDEK_OPEN_LOCAL));
    EXPECT_THAT(done, ElementsAre("closed"));
}

TEST_F(CommandsTest, StateIsAskedAgainAfterWhatTheUserDid)
{
    bool shown = false;
    commands.on(
        ID_POSUDEK_OPEN_LOCAL, [&] { shown = !shown; },
        [&](CommandState &state) {
            state.checked = shown;
            state.text = shown ? "Hide" : "";
        });
    QAction *action = offered.action(ID_POSUDEK_OPEN_LOCAL);
    offered.refresh();
    window.show();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&window));
    QTest::keyClick(&window, Qt::Key_O, Qt::ControlModifier);
    EXPECT_TRUE(QTest::qWaitFor([&] { return action->isChecked(); }));
    EXPECT_EQ(action->text(), "Hide");
    action->trigger();
    EXPECT_TRUE(QTest::qWaitFor([&] { return action->text() == "Open"; }));
    EXPECT_FALSE(action->isChecked());
}

TEST_F(CommandsTest, OpenMenuIsFilledAnewEachTime)
{
    QStringList recent{"a"};
    commands.onMenu(ID_NEM_PR_EDIT, [&](QMenu &menu) {
        for (const QString &text : recent)
            menu.addAction(text);
    });
    QMenu *menu = offered.action(ID_NEM_PR_EDIT)->menu();
    emit menu->aboutToShow();
    recent = {"b", "c"};
    emit menu->aboutToShow();
    QStringList texts;
    for (const QAction *item : menu->actions())
        texts += item->text();
    EXPECT_THAT(texts, ElementsAre("b", "c"));
}
