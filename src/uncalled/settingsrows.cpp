#include "uncalled/settingsrows.h"

#include "foundation/number.h"

namespace settingsrows_detail {

QString realText(double value, int decimals)
{
    return QString::fromLatin1(realToXml(value, decimals));
}

QString dateText(const DateDMY &date)
{
    return date.isSet() ? QString::fromLatin1(dateToXml(date)) : QString();
}

DateDMY readDate(const QString &text)
{
    DateDMY date;
    dateFromXml(text.toLatin1().constData(), date);
    return date;
}

QString dateTimeText(const QDateTime &time)
{
    return time.isValid() ? time.toString("yyyy-MM-dd HH:mm:ss.00") : QString();
}

QDateTime readDateTime(const QString &text)
{
    return QDateTime::fromString(text.left(19), "yyyy-MM-dd HH:mm:ss");
}

} // namespace settingsrows_detail
