// A real PostgreSQL server of our own that stands for the corporate client's databases, for as long as it lives. It has
// their tables (database_server.sql) and listens only to a socket in its own folder.
#pragma once

#include "portfolio/configdb.h"

#include <QProcess>
#include <QTemporaryDir>

class DatabaseServer {
public:
    DatabaseServer();
    ~DatabaseServer();

    // Runs statements as the server's administrator, and throws when one fails.
    void execute(const QString &sql);
    // Back to empty tables that the program may read.
    void reset();
    // Ends all connections of the program.
    void cutLinks();
    // Lets the program make no new ones until the next reset.
    void refuseLogins();

    // How the program is told of this server. The password has all that troubles a connection string.
    ConfigDB1 settings;

private:
    void start(QProcess &process, const QString &program, const QStringList &arguments);
    bool succeeds(const QString &program, const QStringList &arguments, const QString &input = {});

    QTemporaryDir folder;
    QProcess server;
};
