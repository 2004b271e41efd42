// Texts of limited length, as records hold them.
#pragma once

#include <QString>

class QCollatorSortKey;

// The longest beginning of a text that fits into so many UTF-16 units, without half a character at its end.
QString cutText(const QString &text, qsizetype units);

// Compares names by Czech rules: "ch" after "h", accents and letter case decide last.
int compareNames(const QString &a, const QString &b);
// A name in the form that sorts a long list fast by the same rules.
QCollatorSortKey nameSortKey(const QString &name);

// What all Text<N> have in common, for code that gets the capacity as a number.
class LimitedText {
public:
    const QString &operator*() const { return value; }
    const QString *operator->() const { return &value; }
    operator const QString &() const { return value; }
    bool isEmpty() const { return value.isEmpty(); }
    friend bool operator==(const LimitedText &a, const LimitedText &b) { return a.value == b.value; }
    friend bool operator==(const LimitedText &a, const QString &b) { return a.value == b; }
    friend bool operator==(const LimitedText &a, const char *b) { return a.value == b; }

protected:
    QString value;
};

// A text of at most Capacity - 1 UTF-16 units: assigning a longer one keeps its beginning.
template <int Capacity> class Text : public LimitedText {
public:
    static constexpr int maxLength = Capacity - 1;

    Text() = default;
    Text(const QString &text) { *this = text; }
    Text(const char *text) { *this = QString(text); }
    Text &operator=(const QString &text)
    {
        value = text.size() > maxLength ? cutText(text, maxLength) : text;
        return *this;
    }
    Text &operator=(const char *text) { return *this = QString(text); }
};
