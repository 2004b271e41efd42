#include "toolkit/grid/linecounter.h"

#include <QTextBoundaryFinder>

#include <algorithm>

// Neighbouring letters move apart by less than this part of a line. Where they move together by more, a line is spare.
static constexpr double kerning = 0.025;

namespace {

// Lines of one width, filled word by word.
struct Lines {
    double width, used = 0;
    int count = 1;

    // What follows the word may hang over the edge.
    void add(double word, double blanks)
    {
        if (used + word > width) {
            ++count;
            used = 0;
        }
        used += word + blanks;
    }
};

} // namespace

LineCounter::LineCounter(const QFont &font)
    : metrics(font)
{
}

double LineCounter::widthOf(QStringView text)
{
    double sum = 0;
    for (const QChar letter : text) {
        float &width = letters[letter.unicode()];
        if (width == 0)
            width = float(metrics.horizontalAdvance(letter));
        sum += width;
    }
    return sum;
}

static bool isUnusual(QChar letter, std::size_t known)
{
    return letter == '\t' || letter.unicode() >= known;
}

double LineCounter::widthOfAny(QStringView text)
{
    const bool isRare = std::ranges::any_of(text, [this](QChar each) { return isUnusual(each, letters.size()); });
    return isRare ? metrics.horizontalAdvance(text.toString()) : widthOf(text);
}

double LineCounter::longestParagraph(const QString &text)
{
    double longest = 0;
    for (const QStringView paragraph : text.tokenize(u'\n'))
        longest = std::max(longest, widthOfAny(paragraph));
    return longest * (1 + kerning);
}

double LineCounter::longestPiece(const QString &text)
{
    double longest = 0;
    const auto isBlank = [](QChar letter) { return letter == ' ' || letter == '\n' || letter == '\r'; };
    for (qsizetype start = 0, end; start < text.size(); start = end + 1) {
        for (end = start; end < text.size() && !isBlank(text[end]);)
            ++end;
        const QStringView word = QStringView(text).sliced(start, end - start);
        if (widthOfAny(word) <= longest)
            continue;
        QTextBoundaryFinder breaks(QTextBoundaryFinder::Line, word);
        for (qsizetype from = 0, to; (to = breaks.toNextBoundary()) > 0; from = to)
            longest = std::max(longest, widthOfAny(word.sliced(from, to - from)));
    }
    return longest;
}

std::optional<int> LineCounter::countParagraph(QStringView text, int width)
{
    Lines most{width * (1 - kerning)}, fewest{width * (1 + kerning)};
    if (widthOf(text) <= most.width)
        return 1;
    QTextBoundaryFinder breaks(QTextBoundaryFinder::Line, text);
    for (qsizetype start = 0, end; (end = breaks.toNextBoundary()) > 0; start = end) {
        qsizetype wordEnd = end;
        while (wordEnd > start && text[wordEnd - 1] == ' ')
            --wordEnd;
        const double word = widthOf(text.sliced(start, wordEnd - start));
        if (word > most.width)
            return {};
        const double blanks = widthOf(text.sliced(wordEnd, end - wordEnd));
        most.add(word, blanks);
        fewest.add(word, blanks);
    }
    return most.count == fewest.count ? std::optional(most.count) : std::nullopt;
}

std::optional<int> LineCounter::count(const QString &text, int width)
{
    if (std::ranges::any_of(text, [this](QChar letter) { return isUnusual(letter, letters.size()); }))
        return {};
    int sum = 0;
    for (const QStringView paragraph : text.tokenize(u'\n')) {
        const std::optional<int> lines = countParagraph(paragraph, width);
        if (!lines)
            return {};
        sum += *lines;
    }
    return sum;
}
