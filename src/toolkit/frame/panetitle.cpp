#include "toolkit/frame/panetitle.h"

#include "toolkit/look/look.h"

#include <QDockWidget>
#include <QHBoxLayout>
#include <QLabel>
#include <QToolButton>

static constexpr QSize buttonSize(26, 26);

PaneTitle::PaneTitle(QDockWidget *pane)
    : QWidget(pane)
{
    setAttribute(Qt::WA_StyledBackground);
    auto *title = new QLabel(pane->windowTitle());
    title->setProperty("look", "group");
    title->setTextFormat(Qt::PlainText);
    title->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred); // a long one doesn't widen the pane
    connect(pane, &QWidget::windowTitleChanged, title, &QLabel::setText);

    auto *parts = new QHBoxLayout(this);
    parts->setContentsMargins(10, 3, 3, 3);
    parts->setSpacing(0);
    parts->addWidget(title, 1);
    addButton("pane-float", "Uvolnit / ukotvit panel", [pane] { pane->setFloating(!pane->isFloating()); });
    addButton("tab-close", "Zavřít panel", [pane] { pane->toggleViewAction()->trigger(); });
    pane->setTitleBarWidget(this);

    // With a title bar of ours a floating pane would have no frame, by which it is told from the rest and resized.
    pane->setAttribute(Qt::WA_StyledBackground);
    connect(pane, &QDockWidget::topLevelChanged, this, [pane](bool floats) {
        look::restyle(pane, "look", floats ? "floating" : "");
        pane->layout()->invalidate();
    });
}

void PaneTitle::addButton(const QString &icon, const QString &tip, std::function<void()> action)
{
    auto *button = new QToolButton;
    button->setIcon(look::icon(icon));
    button->setFixedSize(buttonSize);
    button->setFocusPolicy(Qt::NoFocus);
    button->setToolTip(tip);
    button->setAccessibleName(tip);
    connect(button, &QToolButton::clicked, this, std::move(action));
    layout()->addWidget(button);
}
