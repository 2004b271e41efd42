// What a person can't see whole.
#pragma once

#include <QLayout>
#include <QStringList>
#include <QWidget>

// The controls of a form that don't get the height they need at their width, or stand outside of what holds them.
inline std::string cutControls(const QWidget &form)
{
    QStringList cut;
    for (const QWidget *each : form.findChildren<QWidget *>()) {
        const QWidget &place = *each->parentWidget();
        if (!each->isVisible() || each->isWindow() || !place.layout())
            continue;
        const int needed =
            each->hasHeightForWidth() ? each->heightForWidth(each->width()) : each->minimumSizeHint().height();
        if (each->height() < needed || !place.rect().contains(each->geometry()))
            cut << QString("%1 %2 %3").arg(each->metaObject()->className(), each->objectName(), each->accessibleName());
    }
    return cut.join(", ").toStdString();
}
