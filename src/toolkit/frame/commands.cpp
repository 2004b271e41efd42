#include "toolkit/frame/commands.h"

#include "foundation/notices.h"
#include "toolkit/forms/openinput.h"
#include "toolkit/forms/shown.h"
#include "toolkit/frame/documentview.h"
#include "toolkit/look/look.h"

#include <QCoreApplication>
#include <QEvent>
#include <QMenu>

CommandUpdate enabledWhen(std::function<bool()> condition, const QString &whyNot)
{
    return [condition = std::move(condition), whyNot](CommandState &state) {
        state.enabled = condition();
        state.whyNot = whyNot;
    };
}

CommandUpdate checkedWhen(std::function<bool()> condition)
{
    return [condition = std::move(condition)](CommandState &state) { state.checked = condition(); };
}

// ---- CommandHandlers

void CommandHandlers::on(CommandId id, std::function<void()> run, CommandUpdate update)
{
    handlers[id] = {[run = std::move(run)](int) { run(); }, {}, std::move(update)};
}

void CommandHandlers::onValue(CommandId id, std::function<void(int)> run, CommandUpdate update)
{
    handlers[id] = {std::move(run), {}, std::move(update)};
}

void CommandHandlers::onMenu(CommandId id, std::function<void(QMenu &)> fill, CommandUpdate update)
{
    handlers[id] = {{}, std::move(fill), std::move(update)};
}

void CommandHandlers::show(CommandId id, CommandUpdate update)
{
    handlers[id] = {{}, {}, std::move(update)};
}

const CommandHandlers::Handler *CommandHandlers::find(CommandId id) const
{
    const auto found = handlers.find(id);
    return found == handlers.end() ? nullptr : &found->second;
}

bool CommandHandlers::run(CommandId id, int value) const
{
    const Handler *handler = find(id);
    if (!handler || !handler->run)
        return false;
    // A copy: the command may close the view that it belongs to.
    const auto run = handler->run;
    run(value);
    return true;
}

// ---- Commands

Commands::Commands(const CommandDescription &description)
    : texts(description)
{
    timer.setSingleShot(true);
    // Between two notices that belong together a command may seem impossible, and a key pressed then would be lost.
    connect(&timer, &QTimer::timeout, this, [this] {
        notices::deliverPosted();
        emit refreshing();
    });
    QCoreApplication::instance()->installEventFilter(this);
}

void Commands::refresh()
{
    if (!timer.isActive())
        timer.start(0);
}

bool Commands::eventFilter(QObject *, QEvent *event)
{
    switch (event->type()) {
    case QEvent::MouseButtonRelease:
    case QEvent::KeyRelease:
    case QEvent::Drop:
    case QEvent::WindowActivate: refresh(); break;
    default: break;
    }
    return false;
}

// ---- CommandAction

static QString describe(const CommandText &command, const CommandState &state)
{
    const QString text = state.tip.isEmpty() ? command.tip : state.tip;
    const QString whyNot = state.enabled ? QString() : state.whyNot;
    if (text.isEmpty() && whyNot.isEmpty() && command.shortcut.isEmpty())
        return {};
    QString tip = "<b>" + (state.text.isEmpty() ? command.text : state.text).toHtmlEscaped() + "</b>";
    if (!command.shortcut.isEmpty())
        tip += " &nbsp;" + command.shortcut.toString(QKeySequence::NativeText).toHtmlEscaped();
    if (!text.isEmpty())
        tip += "<p style='margin-top: 4px'>" + text.toHtmlEscaped().replace('\n', "<br>") + "</p>";
    return tipWithReason(tip, whyNot);
}

CommandAction::CommandAction(CommandId id, const CommandText &command, QObject *parent)
    : QAction(parent)
    , id(id)
    , command(command)
{
    setText(command.text);
    setIcon(look::icon(command.icon));
    setShortcut(command.shortcut);
    exemptFromInput(this);
    setAutoRepeat(false); // a key that is still held after it has closed a dialog
    setEnabled(false);
    current.enabled = false;
    setToolTip(describe(command, current));
}

void CommandAction::setState(const CommandState &state)
{
    const CommandState before = std::exchange(current, state);
    if (before.text != state.text)
        setText(state.text.isEmpty() ? command.text : state.text);
    if (before.text != state.text || before.tip != state.tip || before.whyNot != state.whyNot
        || before.enabled != state.enabled)
        setToolTip(describe(command, state));
    if (before.icon != state.icon)
        setIcon(look::icon(state.icon.isEmpty() ? command.icon : state.icon));
    setEnabled(state.enabled);
    setCheckable(state.checked);
    setChecked(state.checked);
    setVisible(state.visible);
    if (before.value != state.value || before.choices != state.choices)
        emit changed();
}

void CommandAction::choose(int value)
{
    // That is what the user sees now, until the next state confirms or corrects it.
    current.value = value;
    emit chosen(value);
}

// ---- WindowCommands

WindowCommands::WindowCommands(Commands &program, QWidget *window)
    : QObject(window)
    , commands(program)
    , window(window)
{
    const auto &texts = program.description().commands;
    for (auto command = texts.begin(); command != texts.end(); ++command)
        if (!command->shortcut.isEmpty())
            window->addAction(action(command.key()));
    connect(&program, &Commands::refreshing, this, &WindowCommands::refresh);
}

CommandAction *WindowCommands::action(CommandId id)
{
    const auto found = actions.find(id);
    if (found != actions.end())
        return found->second;
    static const CommandText unknown;
    const auto text = commands.description().commands.constFind(id);
    const CommandText &command = text == commands.description().commands.constEnd() ? unknown : *text;
    auto *action = new CommandAction(id, command, this);
    actions[id] = action;
    connect(action, &QAction::triggered, this, [this, id] { run(id); });
    connect(action, &CommandAction::chosen, this, [this, id](int value) { run(id, value); });
    if (command.hasMenu())
        addMenu(action, command);
    action->setState(stateOf(id));
    return action;
}

void WindowCommands::addMenu(CommandAction *action, const CommandText &command)
{
    auto *menu = new QMenu(window);
    menu->setToolTipsVisible(true);
    for (CommandId item : command.items)
        menu->addAction(this->action(item));
    if (command.filledMenu)
        connect(menu, &QMenu::aboutToShow, this, [this, menu, id = action->id] {
            menu->clear();
            if (const auto *handler = handlersOf(id).find(id); handler && handler->fill)
                handler->fill(*menu);
        });
    action->setMenu(menu);
}

const CommandHandlers &WindowCommands::handlersOf(CommandId id) const
{
    if (const auto *view = dynamic_cast<const DocumentView *>(activeView.data()); view && view->commands.find(id))
        return view->commands;
    return own.find(id) ? own : commands;
}

bool WindowCommands::run(CommandId id, int value)
{
    const auto *handler = handlersOf(id).find(id);
    const bool isTaken = handler && handler->letsTypeOn ? storeInput() : takeOverInput();
    const bool done = isTaken && handlersOf(id).run(id, value);
    commands.refresh();
    return done;
}

CommandState WindowCommands::stateOf(CommandId id)
{
    CommandState state;
    if (const auto *handler = handlersOf(id).find(id)) {
        if (handler->update)
            handler->update(state);
        return state;
    }
    // A menu lives as long as one of its commands does.
    const auto &texts = commands.description().commands;
    const auto command = texts.constFind(id);
    state.enabled = false;
    if (command == texts.constEnd())
        return state;
    QStringList reasons;
    for (const CommandId item : command->items) {
        const CommandState itemState = stateOf(item);
        state.enabled |= itemState.enabled;
        reasons += itemState.whyNot;
    }
    if (reasons.removeDuplicates(); reasons.size() == 1)
        state.whyNot = reasons.front();
    return state;
}

void WindowCommands::setActiveView(QWidget *view)
{
    activeView = view;
    refresh();
}

void WindowCommands::refresh()
{
    for (const auto &[id, action] : actions)
        action->setState(stateOf(id));
}
