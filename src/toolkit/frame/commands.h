// The program's commands. What a command is called and where it stands in the ribbon says resources/ribbon.xml;
// what it does is attached here by its id:
//
//     commands.on(ID_POSUDEK_SAVE_LOCAL, [&] { save(); }, enabledWhen([&] { return isOpen(); }, "Nic není otevřené."));
//
// A command goes to the active view first and then to the program. One that nobody handles is disabled.
#pragma once

#include "toolkit/frame/commanddescription.h"

#include <QAction>
#include <QObject>
#include <QPointer>
#include <QStringList>
#include <QTimer>

#include <functional>
#include <unordered_map>

class QMenu;

// How a command looks at the moment.
struct CommandState {
    bool enabled = true;
    bool checked = false;
    bool visible = true;
    QString text;   // empty: the command's own
    QString icon;   // empty: the command's own
    QString tip;    // the same
    QString whyNot; // below the tip while it is disabled: the reason, or what to do first
    QStringList choices;
    int value = 0; // the chosen line of a combo box, the position of a slider or progress bar (-1: busy)
};
using CommandUpdate = std::function<void(CommandState &)>;

CommandUpdate enabledWhen(std::function<bool()> condition, const QString &whyNot = {});
CommandUpdate checkedWhen(std::function<bool()> condition);

// What commands do, for the program or for one view. The update is asked again after whatever the user did.
class CommandHandlers {
public:
    struct Handler {
        std::function<void(int)> run;
        std::function<void(QMenu &)> fill;
        CommandUpdate update;
        bool letsTypeOn = false;
    };

    void on(CommandId id, std::function<void()> run, CommandUpdate update = {});
    // For combo boxes and sliders: gets the chosen line or the position.
    void onValue(CommandId id, std::function<void(int)> run, CommandUpdate update);
    // For a button whose menu is filled each time it opens.
    void onMenu(CommandId id, std::function<void(QMenu &)> fill, CommandUpdate update = {});
    // For labels, captions and progress bars.
    void show(CommandId id, CommandUpdate update);

    // After this command the user types on where he was, as after saving.
    void letTypeOn(CommandId id) { handlers[id].letsTypeOn = true; }

    const Handler *find(CommandId id) const;
    // Does what the command does, enabled or not. False when nobody handles it here.
    bool run(CommandId id, int value = 0) const;

private:
    std::unordered_map<CommandId, Handler> handlers;
};

// The commands of the program, whatever window they are called from.
class Commands : public QObject, public CommandHandlers {
    Q_OBJECT

public:
    explicit Commands(const CommandDescription &description = CommandDescription::program());

    const CommandDescription &description() const { return texts; }
    // Asks for all states again, once the program has nothing else to do. Needed only where something changes
    // that the user didn't do.
    void refresh();

signals:
    void refreshing();

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    const CommandDescription &texts;
    QTimer timer;
};

// One command in one window: ribbon, menus and shortcuts share it.
class CommandAction : public QAction {
    Q_OBJECT

public:
    CommandAction(CommandId id, const CommandText &command, QObject *parent);

    const CommandId id;
    const CommandState &state() const { return current; }
    void setState(const CommandState &state);
    // The user chose a line of a combo box or moved a slider.
    void choose(int value);

signals:
    void chosen(int value);

private:
    const CommandText &command;
    CommandState current;
};

// The commands as one window offers them, with the view that is active in it.
class WindowCommands : public QObject {
    Q_OBJECT

public:
    WindowCommands(Commands &program, QWidget *window);

    Commands &program() const { return commands; }
    CommandAction *action(CommandId id);
    // Does what the command does, enabled or not. False when nobody handles it.
    bool run(CommandId id, int value = 0);

    // For what the window itself does, such as closing its views. It is asked after the active view.
    CommandHandlers own;
    // The view that is asked first; one without commands of its own may be given too.
    void setActiveView(QWidget *view);
    void refresh();

private:
    const CommandHandlers &handlersOf(CommandId id) const;
    CommandState stateOf(CommandId id);
    void addMenu(CommandAction *action, const CommandText &command);

    Commands &commands;
    QWidget *window;
    QPointer<QWidget> activeView;
    std::unordered_map<CommandId, CommandAction *> actions;
};
