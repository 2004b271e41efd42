#include "foundation/date.h"

#include <QRegularExpression>

#include <charconv>
#include <cstdio>
#include <cstring>

DateDMY DateDMY::from(const QDate &date)
{
    if (!date.isValid())
        return {};
    return {quint8(date.day()), quint8(date.month()), quint16(date.year())};
}

DateDMY DateDMY::today()
{
    return from(QDate::currentDate());
}

double DaysBetween(const DateDMY &from, const DateDMY &to)
{
    if (from.year < 100 || to.year < 100)
        return 0;
    const QDate first = from.toDate(), last = to.toDate();
    return first.isValid() && last.isValid() ? double(first.daysTo(last)) : 0;
}

int DaysBetweenDbDates(const DateDMY &a, const DateDMY &b)
{
    if (a.day == 0 || b.day == 0)
        return a == b ? 0 : 1;
    return int(b.toDate().daysTo(a.toDate()));
}

int DaysFromToday(const DateDMY &date)
{
    return DaysBetweenDbDates(DateDMY::today(), date);
}

QByteArray dateToXml(const DateDMY &date)
{
    char text[32];
    const int length = std::snprintf(text, sizeof text, "%04u-%02u-%02u", date.year, date.month, date.day);
    return QByteArray(text, length);
}

// One number of a date, with the sign and blanks that a person may have typed before it.
template <class T> static bool readPart(const char *&text, T &part)
{
    while (*text == ' ' || *text == '\t')
        ++text;
    unsigned value = 0;
    const auto [end, error] = std::from_chars(text, text + std::strlen(text), value);
    if (error != std::errc())
        return false;
    part = T(value);
    text = end;
    return true;
}

void dateFromXml(const char *text, DateDMY &date)
{
    if (readPart(text, date.year) && *text++ == '-' && readPart(text, date.month) && *text++ == '-')
        readPart(text, date.day);
}

QByteArray dateTimeToXml(const QDateTime &time)
{
    return time.isValid() ? time.toString(u"dd.MM.yyyy HH:mm:ss").toLatin1() : "00.00.0000 00:00:00";
}

void dateTimeFromXml(const char *text, QDateTime &time)
{
    DateDMY date = DateDMY::from(time.date());
    int hour = time.time().hour(), minute = time.time().minute(), second = time.time().second();
    if (!time.isValid())
        hour = minute = second = 0;
    if (readPart(text, date.day) && *text++ == '.' && readPart(text, date.month) && *text++ == '.'
        && readPart(text, date.year) && readPart(text, hour) && *text++ == ':' && readPart(text, minute)
        && *text++ == ':')
        readPart(text, second);
    time = date.isSet() ? QDateTime(date.toDate(), QTime(hour, minute, second)) : QDateTime();
}

QString dateToText(const DateDMY &date)
{
    return date.isSet() ? QString("%1.%2.%3").arg(date.day).arg(date.month).arg(date.year) : QString();
}

// "26" is 2026, and "75" is 1975: people seldom mean a day that is far away in the future.
static int fullYear(int twoDigits)
{
    constexpr int farAway = 20;
    const int today = QDate::currentDate().year();
    const int year = today / 100 * 100 + twoDigits;
    return year > today + farAway ? year - 100 : year;
}

DateDMY dateFromText(const QString &text, int year)
{
    static const QRegularExpression notDigits("[^0-9]+");
    const QStringList parts = text.split(notDigits, Qt::SkipEmptyParts);
    if (parts.size() < 2 || parts.size() > 3 || (parts.size() == 2 && year == 0))
        return {};
    if (parts.size() == 3)
        year = year && parts[2].size() == 2 ? fullYear(parts[2].toInt()) : parts[2].toInt();
    return year < 1000 || year > 9999 ? DateDMY() : DateDMY::from(QDate(year, parts[1].toInt(), parts[0].toInt()));
}
