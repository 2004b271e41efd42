// Files on the program's own servers.
#pragma once

#include "foundation/net/sftpconfig.h"
#include "foundation/net/watch.h"

#include <QDateTime>

#include <chrono>
#include <memory>

class QIODevice;
class Transfer;

// For how long a silent server is waited for. Tests shorten it.
inline std::chrono::seconds sftpPatience{10};

// One connection, for one task on one thread. Every operation returns 0 when it succeeded; FormatErrorText tells why
// the last one did not. Remote paths may have backslashes.
class SFtpClient {
public:
    enum State {
        NoFailure = 0,
        ConnectionFailed = 1,
        FingerprintDiffers = 2,
        LoginFailed = 3,
        DownloadFailed = 4,
        UploadFailed = 5,
    };

    explicit SFtpClient(const TransferWatch &watch = {});
    ~SFtpClient();

    // Logs in with the password once the server has proved that it is the one of the settings' fingerprint. Without a
    // fingerprint no server is good enough, and without a password none is asked.
    int Connect(const SFTPConfigFile &settings);
    void disconnect();
    // A server that has fallen silent is left.
    bool isConnected() const { return transfer != nullptr; }

    // The local file gets the time of the remote one. It appears once it is complete.
    int DownloadFile(const QString &localPath, const QString &remotePath);
    int ReadFile(const QString &remotePath, QByteArray &bytes);
    // The remote file gets the time of the local one.
    int UploadFile(const QString &localPath, const QString &remotePath);
    // Fails when the folder exists.
    bool createFolder(const QString &remotePath);
    // When the remote file was last written; invalid when there is none.
    QDateTime fileTime(const QString &remotePath);

    int state() const { return failure; }
    // Puts the last failure after the heading, or appends it to the text when there is none. The hint tells the user
    // that he can copy the message.
    void FormatErrorText(QString &text, const QString &heading = {}, bool copyHint = false) const;

private:
    int fail(State state, const QString &localPath = {}, const QString &remotePath = {});
    QDateTime lastFileTime() const;
    int run(const QString &remotePath, QIODevice *target = nullptr, QIODevice *source = nullptr);
    bool command(const QString &name, const QString &remotePath);

    TransferWatch watch;
    std::unique_ptr<Transfer> transfer;
    int failure = NoFailure;
    SFTPConfigFile server;
    QString fingerprint; // the one that the server reported
    QString local, remote;
    QString details;
};
