#include "support/sftp_server.h"

#include <csignal>
#include <stdexcept>

SftpServer::SftpServer()
{
    process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    process.start("/usr/bin/python3", {"-W", "ignore", SFTP_SERVER_SCRIPT, root.path(), login, password});
    while (!process.canReadLine())
        if (!process.waitForReadyRead())
            throw std::runtime_error("the SFTP server does not start");
    const QString line = process.readLine().trimmed();

    settings.SFTP_SERVER = "127.0.0.1";
    settings.SFTP_PORT = line.section(' ', 0, 0).toUInt();
    settings.SFTP_FINGERPRINT = line.section(' ', 1);
    settings.SFTP_LOGIN = login;
    settings.SFTP_PASSW = "b578949a80b5e06eb5830e84a8c606e9";
    settings.passwordKey = "000102030405060708090a0b0c0d0e0f101112131415161718191a1b1c1d1e1f";
    settings.passwordVector = "f0f1f2f3f4f5f6f7f8f9fafbfcfdfeff";
}

SftpServer::~SftpServer()
{
    process.kill();
    process.waitForFinished();
    sftpPatience = usualPatience;
}

int SftpServer::passwordsSent()
{
    process.waitForReadyRead(0);
    return int(process.readAll().count('\n'));
}

void SftpServer::stall()
{
    sftpPatience = std::chrono::seconds(2);
    kill(pid_t(process.processId()), SIGUSR1);
}

void SftpServer::freeze()
{
    kill(pid_t(process.processId()), SIGSTOP);
}
