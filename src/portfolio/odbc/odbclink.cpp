#include "portfolio/sqllink.h"

#include <QSqlDatabase>
#include <QSqlError>
#include <QSqlQuery>
#include <QSqlRecord>
#include <QUuid>

static SqlFailure failureOf(const QSqlError &error)
{
    SqlFailure failure{(error.databaseText().isEmpty() ? error.text() : error.databaseText()).trimmed()};
    if (const int code = error.nativeErrorCode().section(';', 0, 0).toInt())
        failure.code = quint32(code);
    return failure;
}

namespace {

class OdbcLink : public SqlLink {
public:
    ~OdbcLink() override
    {
        database = {};
        QSqlDatabase::removeDatabase(name);
    }

    std::optional<SqlFailure> open(const QString &connectionString) override
    {
        database.setDatabaseName(connectionString);
        database.setConnectOptions("SQL_ATTR_LOGIN_TIMEOUT=15");
        if (!database.open())
            return failureOf(database.lastError());
        return {};
    }

    std::optional<SqlFailure> select(const QString &statement, SqlRows &rows) override
    {
        QSqlQuery query(database);
        query.setForwardOnly(true);
        query.setNumericalPrecisionPolicy(QSql::HighPrecision); // or ids of 64 bits lose digits
        if (!query.exec(statement))
            return failureOf(query.lastError());
        const QSqlRecord columns = query.record();
        for (int i = 0; i < columns.count(); ++i)
            rows.columns += columns.fieldName(i);
        while (query.next()) {
            QVariantList &row = rows.values.emplace_back();
            for (int i = 0; i < columns.count(); ++i)
                row += query.value(i);
        }
        if (query.lastError().isValid())
            return failureOf(query.lastError());
        return {};
    }

private:
    const QString name = QUuid::createUuid().toString();
    QSqlDatabase database = QSqlDatabase::addDatabase("QODBC", name);
};

} // namespace

extern "C" Q_DECL_EXPORT SqlLink *createSqlLink()
{
    return new OdbcLink;
}
