#include "foundation/number.h"

#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>

QString groupDigits(const QString &printed)
{
    qsizetype first = 0;
    while (first < printed.size() && !printed[first].isDigit())
        ++first;
    qsizetype end = printed.indexOf('.', first);
    if (end < 0)
        end = printed.size();
    QString grouped(printed.size() + (end - first - 1) / 3, Qt::Uninitialized);
    auto next = grouped.begin();
    for (qsizetype i = 0; i < printed.size(); ++i) {
        if (i > first && i < end && (end - i) % 3 == 0)
            *next++ = ' ';
        *next++ = printed[i];
    }
    return grouped;
}

QString FormatGroupedPrec(double value, int decimals)
{
    return groupDigits(QString::number(value, 'f', decimals));
}

QString FormatGrouped0(double value)
{
    return FormatGroupedPrec(value, 0);
}
QString FormatGrouped1(double value)
{
    return FormatGroupedPrec(value, 1);
}
QString FormatGrouped2(double value)
{
    return FormatGroupedPrec(value, 2);
}

QString FormatGroupedInt64(qint64 value)
{
    return groupDigits(QString::number(value));
}

QString FormatICO(quint64 ICO)
{
    return QString("%1").arg(ICO, 8, 10, QChar('0'));
}

QString unlessZero(const char *pattern, quint32 number)
{
    return number ? QString(pattern).arg(number) : QString();
}

double numberFromText(const QString &text, bool *ok)
{
    QString plain;
    plain.reserve(text.size());
    for (const QChar c : text)
        if (!c.isSpace())
            plain += c == ',' ? QChar('.') : c;
    bool fine = false;
    const double value = plain.toDouble(&fine);
    const bool usable = fine && std::isfinite(value);
    if (ok)
        *ok = usable;
    return usable ? value : 0;
}

QByteArray realToXml(double value)
{
    if (!std::isfinite(value))
        return "0";
    char text[400];
    auto end = std::to_chars(text, text + sizeof text, value, std::chars_format::general, 6).ptr;
    if (realFromXml(QByteArray(text, end - text).constData()) != value)
        end = std::to_chars(text, text + sizeof text, value, std::chars_format::fixed).ptr;
    return QByteArray(text, end - text);
}

QByteArray realToXml(double value, int decimals)
{
    if (!std::isfinite(value))
        value = 0;
    return QByteArray::number(value, 'f', decimals);
}

// Registers pad their numbers with blanks of both kinds, plain ones and those that don't break a line.
static const char *skipBlanks(const char *text)
{
    for (;;) {
        if (*text == ' ' || (*text >= '\t' && *text <= '\r'))
            ++text;
        else if (text[0] == '\xC2' && text[1] == '\xA0')
            text += 2;
        else
            return text;
    }
}

double realFromXml(const char *text)
{
    text = skipBlanks(text);
    if (*text == '+')
        ++text;
    double value = 0;
    std::from_chars(text, text + std::strlen(text), value);
    return std::isfinite(value) ? value : 0;
}

template <class Unsigned> static Unsigned readUnsigned(const char *text)
{
    text = skipBlanks(text);
    const bool negative = *text == '-';
    if (negative || *text == '+')
        ++text;
    Unsigned value = 0;
    for (; *text >= '0' && *text <= '9'; ++text) {
        const unsigned digit = unsigned(*text - '0');
        if (value > (std::numeric_limits<Unsigned>::max() - digit) / 10)
            return std::numeric_limits<Unsigned>::max();
        value = value * 10 + digit;
    }
    return negative ? Unsigned(0) - value : value;
}

template <class Signed> static Signed readSigned(const char *text)
{
    text = skipBlanks(text);
    const bool negative = *text == '-';
    if (negative || *text == '+')
        ++text;
    if (*text == '-') // a second sign
        return 0;
    Signed value = 0;
    const auto result = std::from_chars(text, text + std::strlen(text), value);
    if (result.ec == std::errc::result_out_of_range)
        return negative ? std::numeric_limits<Signed>::min() : std::numeric_limits<Signed>::max();
    return negative ? -value : value;
}

quint32 uintFromXml(const char *text)
{
    return readUnsigned<quint32>(text);
}
quint64 uint64FromXml(const char *text)
{
    return readUnsigned<quint64>(text);
}
qint32 intFromXml(const char *text)
{
    return readSigned<qint32>(text);
}
qint64 int64FromXml(const char *text)
{
    return readSigned<qint64>(text);
}
