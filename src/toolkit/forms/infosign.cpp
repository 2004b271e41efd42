#include "toolkit/forms/infosign.h"

#include "toolkit/forms/shown.h"
#include "toolkit/look/look.h"

#include <QToolTip>

InfoSign::InfoSign(QWidget *parent)
    : QToolButton(parent)
{
    setIcon(look::icon("help-about"));
    setIconSize({16, 16});
    setAutoRaise(true);
    setFocusPolicy(Qt::NoFocus);
    connect(this, &QToolButton::clicked, this,
            [this] { QToolTip::showText(mapToGlobal(QPoint(width() / 2, height())), toolTip(), this); });
}

void InfoSign::setText(const QString &text)
{
    setToolTip(tipOf(text));
    setAccessibleDescription(text);
    setVisible(!text.isEmpty());
}
