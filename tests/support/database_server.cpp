#include "support/database_server.h"

#include <QFile>

#include <csignal>
#include <stdexcept>

#include <grp.h>
#include <sys/prctl.h>
#include <unistd.h>

static constexpr const char *administrator = "spravce";
static constexpr uid_t nobody = 65534; // PostgreSQL refuses to run as root

static void require(bool done, const char *what)
{
    if (!done)
        throw std::runtime_error(what);
}

// The folder's path has to be short, and open to whoever runs the server.
DatabaseServer::DatabaseServer()
    : folder("/tmp/merix-database-XXXXXX")
{
    require(geteuid() != 0 || chown(qPrintable(folder.path()), nobody, nobody) == 0, "cannot give away the folder");
    const QString data = folder.filePath("data");
    require(
        succeeds("initdb", {"-D", data, "-U", administrator, "-E", "UTF8", "--locale=C", "-A", "trust", "--no-sync"}),
        "cannot create the database");
    QFile access(data + "/pg_hba.conf");
    require(access.open(QIODevice::WriteOnly), "cannot say who may log in");
    access.write(QString("local all %1 trust\nlocal all all scram-sha-256\n").arg(administrator).toUtf8());
    access.close();

    server.setStandardErrorFile(QProcess::nullDevice());
    start(server, "postgres", {"-D", data, "-k", folder.path(), "-h", "", "-F", "-c", "shared_buffers=16MB"});
    while (!succeeds("pg_isready", {"-q", "-h", folder.path(), "-U", administrator}))
        require(!server.waitForFinished(20) && server.state() == QProcess::Running, "the database does not start");

    settings.SQL_DRIVER = "PostgreSQL Unicode";
    settings.SQL_SERVER = folder.path();
    settings.SQL_DB = "postgres";
    settings.SQL_LOGIN = "odhadce";
    settings.SQL_PASSWORD = "{tajné};Uid=spravce; %1";
    execute("CREATE ROLE odhadce PASSWORD '" + *settings.SQL_PASSWORD + "'; GRANT pg_read_all_data TO odhadce;");
    reset();
}

DatabaseServer::~DatabaseServer()
{
    if (server.processId() != 0)
        kill(pid_t(server.processId()), SIGQUIT); // ends it at once, with its helpers
    server.waitForFinished(-1);
}

void DatabaseServer::start(QProcess &process, const QString &program, const QStringList &arguments)
{
    process.setWorkingDirectory(folder.path());
    process.setChildProcessModifier([] {
        if (geteuid() == 0 && (setgroups(0, nullptr) != 0 || setgid(nobody) != 0 || setuid(nobody) != 0))
            _exit(1);
        prctl(PR_SET_PDEATHSIG, SIGQUIT); // a test that crashes leaves no server behind
    });
    process.start(POSTGRES_FOLDER "/" + program, arguments);
    require(process.waitForStarted(-1), "PostgreSQL is not installed");
}

bool DatabaseServer::succeeds(const QString &program, const QStringList &arguments, const QString &input)
{
    QProcess process;
    process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    start(process, program, arguments);
    process.write(input.toUtf8());
    process.closeWriteChannel();
    return process.waitForFinished(-1) && process.exitStatus() == QProcess::NormalExit && process.exitCode() == 0;
}

void DatabaseServer::execute(const QString &sql)
{
    require(succeeds("psql", {"-Xq", "-v", "ON_ERROR_STOP=1", "-h", folder.path(), "-U", administrator, "postgres"},
                     "SET client_encoding = UTF8; SET client_min_messages = error;\n" + sql),
            "a statement failed");
}

void DatabaseServer::reset()
{
    QFile tables(DATABASE_TABLES);
    require(tables.open(QIODevice::ReadOnly), "cannot read the tables");
    execute("ALTER ROLE odhadce LOGIN; DROP SCHEMA IF EXISTS dbo CASCADE;\n" + QString::fromUtf8(tables.readAll()));
}

void DatabaseServer::cutLinks()
{
    execute("SELECT pg_terminate_backend(pid, 300000) FROM pg_stat_activity WHERE usename = 'odhadce';");
}

void DatabaseServer::refuseLogins()
{
    execute("ALTER ROLE odhadce NOLOGIN;");
}
