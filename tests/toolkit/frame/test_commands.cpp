#include "foundation/xml.h"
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

static void collect(XmlNode node, QHash<int, QStringList> &described, QStringList &icons)
{
    if (*node.attribute("id") && (*node.attribute("text") || *node.attribute("icon")) && !node.is("category"))
        described[atoi(node.attribute("id"))] += QString::fromUtf8(node.attribute("text"));
    if (*node.attribute("icon"))
        icons += QString::fromUtf8(node.attribute("icon"));
    for (XmlNode child : node.children())
        collect(child, described, icons);
}

TEST(CommandDescription, NamesEachCommandOnceWithAnIconThatExists)
{
    XmlDocument document;
    ASSERT_EQ(document.load(SOURCE_DIR "/resources/ribbon.xml"), XmlDocument::Loaded);
    QHash<int, QStringList> described;
    QStringList icons;
    collect(document.root(), described, icons);
    EXPECT_GT(described.size(), 150);
    for (auto command = described.begin(); command != described.end(); ++command)
        EXPECT_EQ(command->size(), 1) << command.key() << " is described as " << command->join(", ").toStdString();
    look::icon("table");
    for (const QString &icon : icons)
        EXPECT_TRUE(QFile::exists(":/icons/" + icon + ".svg")) << icon.toStdString();
}

// ---- what commands do

static const QByteArray description = R"(<ribbon>
  <category id="1" text="A">
    <panel text="P">
      <large id="10" text="Open" shortcut="Ctrl+O"/>
      <large id="11" text="More"><item id="12" text="One"/><item id="13" text="Two"/></large>
      <small id="14" text="Recent" menu="open"/>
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
    EXPECT_FALSE(offered.action(10)->isEnabled());
    EXPECT_FALSE(offered.action(11)->isEnabled());
    EXPECT_FALSE(offered.run(10));

    bool ready = false;
    commands.on(10, note("open"), enabledWhen([&] { return ready; }));
    commands.on(13, note("two"));
    offered.refresh();
    EXPECT_FALSE(offered.action(10)->isEnabled());
    EXPECT_TRUE(offered.action(11)->isEnabled()) << "a menu lives as long as one of its commands";

    ready = true;
    offered.refresh();
    offered.action(10)->trigger();
    offered.action(13)->trigger();
    EXPECT_THAT(done, ElementsAre("open", "two"));
}

TEST_F(CommandsTest, ActiveViewComesBeforeTheWindowAndTheProgram)
{
    auto view = std::make_unique<TestView>();
    commands.on(10, note("program"));
    offered.own.on(10, note("window"));
    view->commands.on(10, note("view"));
    offered.run(10);
    offered.setActiveView(view.get());
    offered.run(10);
    view.reset();
    offered.run(10);
    EXPECT_THAT(done, ElementsAre("window", "view", "window"));
}

TEST_F(CommandsTest, CommandMayCloseTheViewItBelongsTo)
{
    auto *view = new TestView;
    view->commands.on(10, [&, view] {
        delete view;
        done += "closed";
    });
    offered.setActiveView(view);
    EXPECT_TRUE(offered.run(10));
    EXPECT_THAT(done, ElementsAre("closed"));
}

TEST_F(CommandsTest, StateIsAskedAgainAfterWhatTheUserDid)
{
    bool shown = false;
    commands.on(
        10, [&] { shown = !shown; },
        [&](CommandState &state) {
            state.checked = shown;
            state.text = shown ? "Hide" : "";
        });
    QAction *action = offered.action(10);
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
    commands.onMenu(14, [&](QMenu &menu) {
        for (const QString &text : recent)
            menu.addAction(text);
    });
    QMenu *menu = offered.action(14)->menu();
    emit menu->aboutToShow();
    recent = {"b", "c"};
    emit menu->aboutToShow();
    QStringList texts;
    for (const QAction *item : menu->actions())
        texts += item->text();
    EXPECT_THAT(texts, ElementsAre("b", "c"));
}
