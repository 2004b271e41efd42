#include "reports/columnwidths.h"

#include <numeric>

namespace {

constexpr double usualFontSize = 9, smallestFontSize = 7, twipsPerPoint = 20;
constexpr double padding = 190; // both margins of a cell, and a little for another typeface

// Of a sans-serif letter, in font sizes. The typeface itself needn't be on this computer.
double widthOf(QChar letter)
{
    if (QStringView(u" \u00A0.,:;/|()[]-ijlftríIÍř²³").contains(letter))
        return 0.31;
    if (QStringView(u"mwMW%").contains(letter))
        return 0.87;
    if (letter == u'…')
        return 1;
    return letter.isUpper() ? 0.7 : 0.56;
}

// What a column's texts need, in font sizes.
struct Need {
    double word = 0; // the longest piece that can't be broken
    double line = 0;

    void add(const QString &text, bool isBold)
    {
        double inWord = 0, inLine = 0;
        for (const QChar letter : text) {
            const double width = widthOf(letter) * (isBold && letter.isLetter() ? 1.09 : 1);
            inWord = letter == ' ' || letter == '\n' ? 0 : inWord + width;
            inLine = letter == '\n' ? 0 : inLine + width;
            word = std::max(word, inWord);
            line = std::max(line, inLine);
        }
    }
};

// From the least to the best width of a column.
struct Range {
    double least, content, withTitle;
};

QList<Range> rangesOf(const Table &table, double fontSize, int room)
{
    QList<Range> ranges;
    for (qsizetype column = 0; column < table.columns.size(); ++column) {
        Need cells, title;
        title.add(table.columns[column].title, true);
        for (const Table::Row &row : table.rows)
            if (row.cells.size() == table.columns.size() && labelSpan(table, row, column) == 1)
                cells.add(row.cells[column], row.kind != Table::Row::Plain);
        const auto twips = [&](double sizes) { return sizes * fontSize * twipsPerPoint + padding; };
        // An address or a formula without blanks may be broken anywhere.
        const double least = std::min(twips(std::max(cells.word, title.word)), room / 4.0);
        const double inTwoLines = std::min(title.line, (title.line + title.word) / 2);
        ranges +=
            {least, std::max({least, twips(cells.line), twips(inTwoLines)}), twips(std::max(cells.line, title.line))};
    }
    return ranges;
}

double sumOf(const QList<Range> &ranges, double Range::*width)
{
    return std::accumulate(ranges.begin(), ranges.end(), 0.0,
                           [&](double sum, const Range &range) { return sum + range.*width; });
}

// Lets all columns grow from one of their widths towards another, the narrow ones first, until the room is used up.
QList<double> grown(const QList<Range> &ranges, double Range::*from, double Range::*to, int room)
{
    QList<double> widths(ranges.size());
    for (double low = 0, high = room; high - low > 1;) {
        const double level = (low + high) / 2;
        for (qsizetype i = 0; i < ranges.size(); ++i)
            widths[i] = std::max(ranges[i].*from, std::min(level, ranges[i].*to));
        (std::accumulate(widths.begin(), widths.end(), 0.0) > room ? high : low) = level;
    }
    return widths;
}

// Room that nobody needs goes mostly to texts, so that the figures stay together.
QList<double> padded(const Table &table, const QList<Range> &ranges, int room)
{
    QList<double> widths;
    for (const TableColumn &column : table.columns)
        widths += column.isFigures ? 1 : 3;
    const double share = (room - sumOf(ranges, &Range::withTitle)) / std::accumulate(widths.begin(), widths.end(), 0.0);
    for (qsizetype i = 0; i < ranges.size(); ++i)
        widths[i] = ranges[i].withTitle + widths[i] * share;
    return widths;
}

QList<int> scaledTo(const QList<double> &widths, int room)
{
    const double scale = room / std::accumulate(widths.begin(), widths.end(), 0.0);
    QList<int> whole;
    for (const double width : widths)
        whole += int(width * scale);
    whole.first() += room - std::accumulate(whole.begin(), whole.end(), 0);
    return whole;
}

} // namespace

int labelSpan(const Table &table, const Table::Row &row, qsizetype column)
{
    const bool isSum = row.kind == Table::Row::Sum || row.kind == Table::Row::Subtotal;
    int span = 1;
    while (isSum && !table.columns[column].isFigures && row.cells.value(column + span, "end").isEmpty())
        ++span;
    return span;
}

WordColumnWidths columnWidths(const Table &table, int room)
{
    if (std::ranges::all_of(table.columns, &TableColumn::width)) {
        QList<double> proportions;
        for (const TableColumn &column : table.columns)
            proportions += column.width;
        return {scaledTo(proportions, room)};
    }
    double fontSize = usualFontSize;
    QList<Range> ranges = rangesOf(table, fontSize, room);
    while (sumOf(ranges, &Range::least) > room && fontSize > smallestFontSize)
        ranges = rangesOf(table, fontSize -= 0.5, room);
    const QList<double> widths = sumOf(ranges, &Range::withTitle) <= room ? padded(table, ranges, room)
                                 : sumOf(ranges, &Range::content) <= room
                                     ? grown(ranges, &Range::content, &Range::withTitle, room)
                                     : grown(ranges, &Range::least, &Range::content, room);
    return {scaledTo(widths, room), fontSize < usualFontSize ? fontSize : 0};
}
