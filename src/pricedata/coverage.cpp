#include "pricedata/coverage.h"

#include <QStringList>

#include <algorithm>

static constexpr quint32 december = 12;

PriceYears allPriceYears(const QDate &today)
{
    PriceYears years;
    for (int year = firstPriceYear; year <= today.year(); ++year)
        years.insert(quint32(year));
    return years;
}

// The last month of the year whose prices the office should have by now, 0 when there is none.
static quint32 lastExpectedMonth(quint32 year, const QDate &today)
{
    constexpr int delay = 2;
    if (year < firstPriceYear || int(year) > today.year())
        return 0;
    return int(year) < today.year() ? december : quint32(std::max(0, today.month() - delay));
}

CenoveUdajeCacheInfo::CenoveUdajeCacheInfo(quint32 KU, CacheListing &cache)
    : KU(KU)
    , ownFiles(cache.ofTerritory(KU))
{
}

CenoveUdajeCacheInfo::Year CenoveUdajeCacheInfo::dataOf(quint32 year) const
{
    Year data;
    for (const CacheFile &file : ownFiles) {
        if (file.months.year != year)
            continue;
        data.records += file.records;
        for (quint32 month = std::max(file.months.firstMonth, 1u); month <= std::min(file.months.lastMonth, december);
             ++month)
            data.months.set(month);
    }
    return data;
}

Coverage CenoveUdajeCacheInfo::coverage(const PriceYears &years, const QDate &today) const
{
    Coverage sum;
    for (const quint32 year : years) {
        const Year data = dataOf(year);
        sum.expectedMonths += lastExpectedMonth(year, today);
        sum.availableMonths += quint32(data.months.count());
        sum.records += data.records;
    }
    for (const PriceMonths &run : missingMonths(years, today))
        sum.missingMonths += run.lastMonth - run.firstMonth + 1;
    return sum;
}

QString CenoveUdajeCacheInfo::FormatMonths(const PriceYears &years) const
{
    QStringList lines;
    for (const quint32 year : years) {
        const Year data = dataOf(year);
        if (data.months.none())
            continue;
        QString line = QString::number(year) + " - ";
        for (quint32 month = 1; month <= december; ++month) {
            const QString number = QString::number(month);
            // Two blanks are as wide as a digit, which keeps the months in columns.
            line += (data.months[month] ? number : QString(2 * number.size(), ' ')) + ' ';
        }
        lines += line;
    }
    return lines.join("\r\n");
}

std::vector<PriceMonths> CenoveUdajeCacheInfo::missingMonths(const PriceYears &years, const QDate &today) const
{
    std::vector<PriceMonths> runs;
    for (const quint32 year : years) {
        const Year data = dataOf(year);
        for (quint32 month = 1; month <= lastExpectedMonth(year, today); ++month) {
            if (data.months[month])
                continue;
            if (month == 1 || data.months[month - 1])
                runs.push_back({KU, year, month});
            runs.back().lastMonth = month;
        }
    }
    return runs;
}
