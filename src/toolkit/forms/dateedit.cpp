#include "toolkit/forms/dateedit.h"

#include <QAction>
#include <QCalendarWidget>
#include <QKeyEvent>
#include <QMenu>
#include <QTextCharFormat>
#include <QWidgetAction>

DateEdit::DateEdit(QWidget *parent)
    : LineEdit(parent)
{
    setColumns(14);
    setPrompt({"Datum"});
    calendar = addAction(look::icon("view-calendar"), QLineEdit::TrailingPosition);
    connect(calendar, &QAction::triggered, this, &DateEdit::showCalendar);
    connect(this, &QLineEdit::textEdited, this, [this](const QString &text) {
        const DateDMY typed = dateFromText(text);
        if (typed.isSet() || text.trimmed().isEmpty())
            accept(typed);
    });
}

void DateEdit::setDate(const DateDMY &date)
{
    current = date;
    showText(dateToText(date));
}

void DateEdit::accept(const DateDMY &date)
{
    if (date == current)
        return;
    current = date;
    emit dateEdited();
}

void DateEdit::leave()
{
    if (!isModified())
        return;
    const int year = current.isSet() ? current.year : QDate::currentDate().year();
    const DateDMY typed = dateFromText(text(), year);
    if (typed.isSet())
        accept(typed);
    showText(dateToText(current));
}

void DateEdit::keyPressEvent(QKeyEvent *event)
{
    const bool opens =
        event->key() == Qt::Key_F4 || (event->key() == Qt::Key_Down && event->modifiers().testFlag(Qt::AltModifier));
    if (opens && !isReadOnly())
        showCalendar();
    else
        LineEdit::keyPressEvent(event);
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
    days->setSelectedDate(current.isSet() ? current.toDate() : QDate::currentDate());
    auto *item = new QWidgetAction(&menu);
    item->setDefaultWidget(days);
    menu.addAction(item);
    const auto choose = [&](const QDate &day) {
        accept(DateDMY::from(day));
        showText(dateToText(current));
        menu.close();
    };
    connect(days, &QCalendarWidget::clicked, &menu, choose);
    connect(days, &QCalendarWidget::activated, &menu, choose);
    days->setFocus();
    menu.exec(mapToGlobal(QPoint(0, height())));
}
