// Calendar dates as records hold them.
#pragma once

#include <QDate>
#include <QDateTime>
#include <QString>

// A day of the calendar; all zero means no date.
struct DateDMY {
    quint8 day = 0;
    quint8 month = 0;
    quint16 year = 0;

    bool isSet() const { return day != 0 && month != 0 && year != 0; }
    QDate toDate() const { return isSet() ? QDate(year, month, day) : QDate(); }
    static DateDMY from(const QDate &date);
    static DateDMY today();

    bool operator==(const DateDMY &) const = default;
};

// Whole days from one date to another; 0 when either year is below 100.
double DaysBetween(const DateDMY &from, const DateDMY &to);

// Whole days from b to a. With a missing date 0 when both are the same, otherwise 1.
int DaysBetweenDbDates(const DateDMY &a, const DateDMY &b);
// Whole days since the date: positive for the past.
int DaysFromToday(const DateDMY &date);

// "2026-01-31", the form of the program's own files; no date is all zeros.
QByteArray dateToXml(const DateDMY &date);
// Reads that form. Parts from the first one that doesn't match on keep what they were.
void dateFromXml(const char *text, DateDMY &date);

// "31.01.2026 12:30:05" in files; no time is all zeros.
QByteArray dateTimeToXml(const QDateTime &time);
// Reads that form, by the same rule.
void dateTimeFromXml(const char *text, QDateTime &time);

// "31.1.2026" for people; no date is an empty text.
QString dateToText(const DateDMY &date);

// What a person typed: day, month and year with anything but digits between them. Where the caller has a year, it may
// be left out or have two digits. Not set when it is no day of the calendar.
DateDMY dateFromText(const QString &text, int year = 0);
