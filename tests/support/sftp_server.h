// A real SFTP server of our own on this computer, with password login, for as long as it lives.
#pragma once

#include "foundation/net/services.h"
#include "foundation/net/sftp.h"

#include <QProcess>
#include <QTemporaryDir>

class SftpServer {
public:
    static constexpr const char *login = "odhadce", *password = "tajné heslo";

    SftpServer();
    ~SftpServer();

    // How many passwords it was sent since the last call.
    int passwordsSent();
    // From now on it answers nobody, as when the network is lost.
    void freeze();
    // From now on it greets everybody, but never gives a file. While it lives, the program has less patience than usual.
    void stall();

    // The folder that clients see as "/".
    const QTemporaryDir root;
    // How the program is told of this server.
    SFTPConfigFile settings;

private:
    QProcess process;
    const std::chrono::seconds usualPatience = sftpPatience;
};
