#include "toolkit/forms/dateedit.h"

#include <QAction>
#include <QCalendarWidget>
#include <QKeyEvent>
#include <QMenu>
#include <QTextCharFormat>
#include <QTimer>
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

DateDMY DateEdit::typed() const
{
    return dateFromText(text(), current.isSet() ? current.year : QDate::currentDate().year());
}

// The window that takes the keyboard may ask whether to end the program: a short date counts from now on.
void DateEdit::focusOutEvent(QFocusEvent *event)
{
    if (const DateDMY date = typed(); isModified() && date.isSet())
        accept(date);
    LineEdit::focusOutEvent(event);
}

void DateEdit::leave()
{
    if (!isModified())
        return;
    if (typed().isSet() || text().trimmed().isEmpty())
        showText(dateToText(current));
    else
        // The focus is still on its way to the next control.
        QTimer::singleShot(0, this, &DateEdit::check);
}

bool DateEdit::check()
{
    if (!isModified() || !isVisible() || text().trimmed().isEmpty() || typed().isSet())
        return true;
    refuse(QString("%1 není datum.\r\n\r\nVložte den, měsíc a rok, například 31.12.2026.").arg(text().trimmed()));
    return false;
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
