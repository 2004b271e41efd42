// Short lists of codes with their texts: what a form offers, a menu lists and a report prints.
//
//     constexpr IdText defects[] = {{0, ""}, {1, "nevykazuje"}, {2, "vykazuje"}};
#pragma once

#include <QString>

#include <climits>
#include <span>

struct IdText {
    int id;
    const char *text;
};

using CodeTable = std::span<const IdText>;

// An entry with this id is a line between the items of a menu.
constexpr int separatorId = INT_MAX;

// The text of the first entry with that id, empty when there is none.
inline QString codeText(CodeTable table, int id)
{
    for (const IdText &entry : table)
        if (entry.id == id)
            return entry.text;
    return {};
}

// The id of the first entry with exactly that text.
inline int codeOfText(CodeTable table, const QString &text, int missing = 0)
{
    for (const IdText &entry : table)
        if (text == entry.text)
            return entry.id;
    return missing;
}
