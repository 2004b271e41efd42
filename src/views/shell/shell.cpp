#include "views/shell/shell.h"

#include <QDockWidget>

static constexpr char needsValuation[] = "Nejdříve otevřete nebo založte ocenění.";

Shell::Shell(FrameWindow &window)
    : QObject(&window)
    , frame(window)
{
}

void Shell::SetMode(FrameMode mode)
{
    current = mode;
    for (QDockWidget *pane : panes) {
        pane->setVisible(hasValuation());
        pane->toggleViewAction()->setVisible(hasValuation());
    }
    emit modeChanged();
    commands().refresh();
}

CommandUpdate Shell::withValuation() const
{
    return enabledWhen([this] { return hasValuation(); }, needsValuation);
}

CommandUpdate Shell::withValuation(std::function<bool()> condition, const QString &whyNot) const
{
    return [this, condition = std::move(condition), whyNot](CommandState &state) {
        state.enabled = hasValuation() && condition();
        state.whyNot = hasValuation() ? whyNot : QString(needsValuation);
    };
}

CommandUpdate Shell::withoutValuation() const
{
    return [this](CommandState &state) {
        state.enabled = current == FrameMode::NoValuation;
        state.whyNot = hasValuation() ? "Nejdříve zavřete otevřené ocenění." : "";
    };
}

void Shell::addViewCommand(CommandId command, const QString &kind, CommandUpdate update)
{
    const auto open = [this, kind] { documents().open(kind); };
    commands().on(command, open, std::move(update));
}

void Shell::addPane(const char *name, const QString &title, Qt::DockWidgetArea area, QWidget *content)
{
    auto *pane = new QDockWidget(title);
    pane->setObjectName(name);
    pane->setWidget(content);
    frame.addDockWidget(area, pane);
    frame.offerPane(pane);
    panes += pane;
}

void Shell::showPane(QWidget &content) const
{
    if (hasValuation())
        content.parentWidget()->show();
}
