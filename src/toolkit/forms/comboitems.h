// What a drop-down list offers.
#pragma once

#include "foundation/codetable.h"

#include <QList>
#include <QStringList>

struct ComboItem {
    qint64 id;
    QString text;
};

// Made of a code table, or of plain texts whose ids are their positions.
class ComboItems : public QList<ComboItem> {
public:
    ComboItems() = default;
    ComboItems(CodeTable table);
    ComboItems(const QStringList &texts);
    ComboItems(std::initializer_list<ComboItem> items)
        : QList<ComboItem>(items)
    {
    }
    template <std::size_t N>
    ComboItems(const IdText (&table)[N])
        : ComboItems(CodeTable(table))
    {
    }
    // Numbers from the first to the last, which are their own ids.
    static ComboItems numbers(qint64 first, qint64 last);
};
