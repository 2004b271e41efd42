// Tables of the client's databases. A table is described once, by the struct of its rows:
//
//     struct CPledra_LV : DbRow {
//         quint64 ASSET_ID = column("ASSET_ID");
//         Text<100> typ = column("typ");
//     };
//
//     Data<CPledra_LV> sheets;
//     sheets.Load(database, "SELECT * FROM dbo.Pledra_LV");
//
// Columns are found by name, whatever their case, order and type in the database. NULL is zero or empty, and a long
// text is cut.
#pragma once

#include "foundation/date.h"
#include "foundation/text.h"
#include "portfolio/dbcore.h"

#include <concepts>

// One value, which becomes whatever its member is.
class DbValue {
public:
    explicit DbValue(const QVariant &value)
        : value(value)
    {
    }
    template <std::integral T> operator T() const { return static_cast<T>(integer()); }
    operator double() const { return value.toDouble(); }
    operator DateDMY() const;
    template <int N> operator Text<N>() const { return text(); }

private:
    quint64 integer() const;
    QString text() const;

    QVariant value;
};

class DbRow {
public:
    // What a row is made from.
    struct Source {
        const QStringList &columns;
        const QVariantList &values;
        QStringList missing; // columns that the row asked for in vain
    };
    explicit DbRow(Source &source)
        : source(&source)
    {
    }

protected:
    // For the initialisers of members only: the source is gone once the row is made.
    DbValue column(const char *name) const;

private:
    Source *source;
};

template <std::derived_from<DbRow> Row> struct Data {
    std::vector<Row> rows;

    // Replaces the rows by those of the statement. When it fails or lacks a column there are none, and the user knows.
    void Load(DBCore &database, const QString &statement)
    {
        rows.clear();
        const std::optional<SqlRows> answer = database.select(statement);
        if (!answer)
            return;
        // A row of nothing but NULL tells which columns are missing, also where the answer has no rows.
        const QVariantList nulls(answer->columns.size());
        DbRow::Source trial{answer->columns, nulls};
        [[maybe_unused]] const Row empty{DbRow(trial)};
        if (!trial.missing.isEmpty())
            return database.ShowError("V tabulce databáze chybí sloupce: " + trial.missing.join(", "));

        rows.reserve(answer->values.size());
        for (const QVariantList &values : answer->values) {
            DbRow::Source source{answer->columns, values};
            rows.push_back(Row{DbRow(source)});
        }
    }
};
