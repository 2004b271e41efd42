#include "views/datacard/helppanel.h"

#include "toolkit/forms/infobox.h"
#include "toolkit/forms/unseen.h"
#include "toolkit/look/look.h"

#include <QVBoxLayout>

static constexpr int panelWidth = 320;

HelpPanel::HelpPanel()
{
    setFrameShape(NoFrame);
    setFixedWidth(panelWidth);
    setFocusPolicy(Qt::NoFocus);
    setWidgetResizable(true);
    auto *column = new QWidget;
    column->setProperty("look", "form");
    boxes = new QVBoxLayout(column);
    boxes->setContentsMargins(0, look::groupSpacing, look::groupSpacing, look::groupSpacing);
    boxes->setSpacing(look::groupSpacing);
    boxes->addStretch(1);
    setWidget(column);
}

QWidget *HelpPanel::add(const QString &heading, const QString &text)
{
    auto *box = new InfoBox(heading, text);
    boxes->insertWidget(boxes->count() - 1, box);
    return box;
}

bool HelpPanel::event(QEvent *event)
{
    return needsNoLayout(*this, *event) ? QAbstractScrollArea::event(event) : QScrollArea::event(event);
}

bool HelpPanel::isEmpty() const
{
    return !findChild<InfoBox *>();
}
