#include "toolkit/forms/dateedit.h"

#include "foundation/date.h"

#include <QAction>
#include <QCalendarWidget>
#include <QKeyEvent>
#include <QMenu>
#include <QTextCharFormat>
#include <QWidgetAction>

DateEdit::DateEdit(QWidget *parent)
    : ValueEdit(parent)
{
    setColumns(14);
    setPrompt({"Datum"});
    const QAction *calendar = addAction(look::icon("view-calendar"), QLineEdit::TrailingPosition);
    connect(calendar, &QAction::triggered, this, &DateEdit::showCalendar);
}

QString DateEdit::textOf(const QVariant &value) const
{
    return dateToText(value.value<DateDMY>());
}

// 1.3.20 may go on to 1.3.2026.
bool DateEdit::isComplete() const
{
    return text().trimmed().isEmpty() || dateFromText(text()).isSet();
}

void DateEdit::keyPressEvent(QKeyEvent *event)
{
    const bool opens =
        event->key() == Qt::Key_F4 || (event->key() == Qt::Key_Down && event->modifiers().testFlag(Qt::AltModifier));
    if (opens && !isReadOnly())
        showCalendar();
    else
        ValueEdit::keyPressEvent(event);
}

void DateEdit::showCalendar()
{
    if (isReadOnly())
        return;
    QMenu menu(this);
    auto *days = new QCalendarWidget(&menu);
    days->setLocale(QLocale(QLocale::Czech, QLocale::Czechia));
    days->setFirstDayOfWeek(Qt::Monday);
    days->setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
    QTextCharFormat weekend;
    weekend.setForeground(look::colour(look::Colour::Muted));
    days->setWeekdayTextFormat(Qt::Saturday, weekend);
    days->setWeekdayTextFormat(Qt::Sunday, weekend);
    days->setMinimumSize(280, 240);
    const auto shown = value().value<DateDMY>();
    days->setSelectedDate(shown.isSet() ? shown.toDate() : QDate::currentDate());
    auto *item = new QWidgetAction(&menu);
    item->setDefaultWidget(days);
    menu.addAction(item);
    const auto take = [&](const QDate &day) {
        choose(QVariant::fromValue(DateDMY::from(day)));
        menu.close();
    };
    connect(days, &QCalendarWidget::clicked, &menu, take);
    connect(days, &QCalendarWidget::activated, &menu, take);
    days->setFocus();
    menu.exec(mapToGlobal(QPoint(0, height())));
}
