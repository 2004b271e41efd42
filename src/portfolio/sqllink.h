// What the program asks of the plug-in that speaks ODBC (the folder "odbc"). A link belongs to one thread.
#pragma once

#include <QStringList>
#include <QVariant>

#include <optional>
#include <vector>

struct SqlFailure {
    static constexpr quint32 Unspecified = 0x80004005;

    QString text;
    quint32 code = Unspecified; // the server's own where it names one
};

struct SqlRows {
    QStringList columns;
    std::vector<QVariantList> values; // of each row, in the order of the columns
};

class SqlLink {
public:
    virtual ~SqlLink() = default;

    virtual std::optional<SqlFailure> open(const QString &connectionString) = 0;
    // Appends all rows of a statement. A failure may come after some of them.
    virtual std::optional<SqlFailure> select(const QString &statement, SqlRows &rows) = 0;
};

// The plug-in's one function. The caller owns the link.
extern "C" SqlLink *createSqlLink();
