#include "portfolio/connectionstring.h"

#include "foundation/files.h"

#include <QRegularExpression>

static constexpr const char *checkedServer = "checked"; // the section of the FreeTDS file

static bool isFreeTds(const ConfigDB1 &settings)
{
    return settings.SQL_DRIVER->contains("tds", Qt::CaseInsensitive);
}

static bool needsConfiguration(const ConfigDB1 &settings)
{
    return isFreeTds(settings) && !settings.SQL_CA_FILE.isEmpty();
}

// FreeTDS speaks nothing but TCP, and would take "tcp:" for a part of the host's name.
static QString serverOf(const ConfigDB1 &settings)
{
    const QString &server = settings.SQL_SERVER;
    return isFreeTds(settings) && server.startsWith("tcp:", Qt::CaseInsensitive) ? server.section(':', 1) : server;
}

// Other drivers double a closing brace within braces; for FreeTDS the value ends at the first "};".
static std::optional<QString> escaped(QString value, bool freeTds)
{
    static const QRegularExpression special(R"([;{}=\s])");
    if (!value.contains(special))
        return value;
    if (freeTds && value.contains("};"))
        return {};
    return '{' + (freeTds ? value : value.replace('}', "}}")) + '}';
}

std::optional<QString> connectionString(const ConfigDB1 &settings)
{
    using Pairs = QList<std::pair<QString, QString>>;
    const bool freeTds = isFreeTds(settings);

    Pairs pairs = {{"Driver", settings.SQL_DRIVER}};
    pairs +=
        needsConfiguration(settings) ? Pairs{{"Servername", checkedServer}} : Pairs{{"Server", serverOf(settings)}};
    pairs.emplace_back("Database", settings.SQL_DB);
    pairs += settings.SQL_LOGIN.isEmpty() ? Pairs{{"Trusted_Connection", "yes"}}
                                          : Pairs{{"Uid", settings.SQL_LOGIN}, {"Pwd", settings.SQL_PASSWORD}};
    if (freeTds)
        pairs.emplace_back("ClientCharset", "UTF-8");
    if (!settings.SQL_CA_FILE.isEmpty())
        pairs += freeTds ? Pairs{{"Encryption", "require"}} : Pairs{{"Encrypt", "yes"}};

    QString text;
    for (const auto &[keyword, value] : pairs) {
        const auto safe = escaped(value, freeTds);
        if (!safe)
            return {};
        text += keyword + '=' + *safe + ';';
    }
    return text;
}

QByteArray freeTdsConfiguration(const ConfigDB1 &settings)
{
    if (!needsConfiguration(settings))
        return {};
    QString text = QString("[%1]\n").arg(checkedServer);
    const auto add = [&](const char *option, QString value) {
        if (!value.isEmpty())
            text += QString("%1 = %2\n").arg(option, value.remove('\n').remove('\r'));
    };
    const QString server = serverOf(settings), named = server.section(',', 0, 0), port = server.section(',', 1);
    add("host", named.section('\\', 0, 0));
    if (port.isEmpty())
        add("instance", named.section('\\', 1));
    add("port", port);
    add("ca file", MakeAbsolutePath(settings.SQL_CA_FILE));
    add("check certificate hostname", "yes");
    return text.toUtf8();
}
