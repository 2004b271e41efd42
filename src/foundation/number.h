// Numbers in files and on the screen. The user's locale never takes part: always a full stop as decimal
// separator and a blank between groups of three digits.
#pragma once

#include <QByteArray>
#include <QString>

// Integer digits grouped by three: 1234567.891 with two decimals is "1 234 567.89".
QString FormatGrouped0(double value);
QString FormatGrouped1(double value);
QString FormatGrouped2(double value);
QString FormatGroupedPrec(double value, int decimals);
QString FormatGroupedInt64(qint64 value);

// Puts the blanks into a printed number; a sign takes no part in the grouping.
QString groupDigits(const QString &printed);

// A company's number (IČO) with all its eight digits: "00001350".
QString FormatICO(quint64 ICO);

// The pattern with the number in place of its %1; nothing for 0.
QString unlessZero(const char *pattern, quint32 number);

// What a person typed: blanks are ignored, a comma counts as decimal separator. 0 for anything unreadable.
double numberFromText(const QString &text, bool *ok = nullptr);

// Reals in the program's files: six significant digits when they read back to the same value, otherwise as
// many digits as it takes, without an exponent.
QByteArray realToXml(double value);
QByteArray realToXml(double value, int decimals);
double realFromXml(const char *text);

// Decimal digits after leading blanks, up to the first other character; 0 when there are none. Too large a
// number gives the largest one of its type; a minus sign gives the two's complement.
quint32 uintFromXml(const char *text);
quint64 uint64FromXml(const char *text);
qint32 intFromXml(const char *text);
qint64 int64FromXml(const char *text);
