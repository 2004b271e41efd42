#include "documents/excel/cellrange.h"

#include <QRegularExpression>

constexpr int letters = 26;

QByteArray columnName(int column)
{
    QByteArray name;
    for (; column >= 0; column = column / letters - 1)
        name.prepend(char('A' + column % letters));
    return name;
}

static int columnNamed(const QString &name)
{
    int number = 0;
    for (const QChar letter : name)
        number = number * letters + letter.unicode() - 'A' + 1;
    return number - 1;
}

std::optional<CellRange> CellRange::named(const QString &name)
{
    static const QRegularExpression form(R"(^\$?([A-Z]{1,3})\$?([1-9]\d{0,6})(?::\$?([A-Z]{1,3})\$?([1-9]\d{0,6}))?$)");
    const QRegularExpressionMatch match = form.match(name);
    if (!match.hasMatch())
        return {};
    const int end = match.hasCaptured(3) ? 3 : 1;
    return CellRange{match.captured(2).toInt() - 1, columnNamed(match.captured(1)), match.captured(end + 1).toInt() - 1,
                     columnNamed(match.captured(end))};
}

QString CellRange::name(const QString &anchor) const
{
    const auto cell = [&](int row, int column) -> QString {
        return anchor + QString::fromLatin1(columnName(column)) + anchor + QString::number(row + 1);
    };
    return cell(top, left) + ':' + cell(bottom, right);
}
