#include "portfolio/dbcore.h"

#include "foundation/user.h"
#include "platform/platform.h"
#include "portfolio/connectionstring.h"
#include "portfolio/separatelink.h"

#include <QLibrary>
#include <QTemporaryFile>

static constexpr const char *caption = "Chyba databáze";

namespace {

// Shows FreeTDS a configuration of ours for as long as it lives.
class FreeTdsFile {
public:
    ~FreeTdsFile()
    {
        if (file.isOpen())
            before.isEmpty() ? qunsetenv(variable) : qputenv(variable, before);
    }
    bool write(const QByteArray &content)
    {
        return file.open() && file.write(content) == content.size() && file.flush()
               && qputenv(variable, QFile::encodeName(file.fileName()));
    }

private:
    static constexpr const char *variable = "FREETDSCONF";
    const QByteArray before = qgetenv(variable);
    QTemporaryFile file;
};

} // namespace

std::optional<SqlFailure> DBCore::open()
{
    if (settings.SQL_SERVER.isEmpty())
        return SqlFailure{"Server není uveden v souboru CFG/Config_ExtDB.xml."};
    const auto text = connectionString(settings);
    if (!text)
        return SqlFailure{"Heslo ani jiný údaj připojení nesmí obsahovat dvojici znaků };"};

    QLibrary plugIn(platform::programFolder() + "/MerixOdbc");
    const auto create = reinterpret_cast<decltype(&createSqlLink)>(plugIn.resolve("createSqlLink"));
    if (!create)
        return SqlFailure{plugIn.errorString()};

    FreeTdsFile file;
    if (const QByteArray content = freeTdsConfiguration(settings); !content.isEmpty() && !file.write(content))
        return SqlFailure{"Nelze zapsat dočasný soubor s nastavením připojení."};
    link = std::make_unique<SeparateLink>(create, stop);
    return link->open(*text);
}

bool DBCore::Connect()
{
    Close();
    const auto failure = open();
    if (!failure)
        return true;
    Close();
    if (stop)
        return false;
    user::error(
        QString("Nelze otevřít databázi %1 na serveru %2 !\r\n\r\n(Chyba %3)\r\n\r\n%4")
            .arg(*settings.SQL_DB, *settings.SQL_SERVER, QString::asprintf("%08X", failure->code), failure->text),
        caption);
    return false;
}

// Each driver has its own words for a lost link, and goes on calling it open.
bool DBCore::isLinkLost()
{
    SqlRows rows;
    return link->select("SELECT 1", rows).has_value();
}

std::optional<SqlRows> DBCore::select(const QString &statement)
{
    constexpr int mostRetries = 3;
    for (int retries = 0; Connected(); ++retries) {
        SqlRows rows;
        const auto failure = link->select(statement, rows);
        if (!failure)
            return rows;
        if (stop) {
            Close();
            break;
        }
        if (!isLinkLost()) {
            ShowError(failure->text);
            break;
        }
        if (retries == mostRetries) {
            Close();
            ShowError(failure->text);
            break;
        }
        user::error("Připojení k databázi bylo přerušeno.\r\nProgram provede znovu připojení.", caption);
        Connect();
    }
    return {};
}

void DBCore::ShowError(const QString &text)
{
    ++failures;
    if (shown.contains(text))
        return;
    shown.insert(text);
    user::error(text, caption);
}
