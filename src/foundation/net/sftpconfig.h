// How the program reaches one of its own servers.
#pragma once

#include "foundation/record.h"

struct SFTPConfigFile {
    static constexpr const char *element = "SFTPConfig";
    static std::span<const Field> fields();

    Text<50> SFTP_SERVER;       // empty: there is no such server
    quint32 SFTP_PORT = 0;      // 0: the usual one
    Text<100> SFTP_FINGERPRINT; // of its host key, such as "SHA256:uNiVztksCsDhcc0u9e8BgrJXVGDLgGmGg..."
    Text<50> SFTP_LOGIN;

    // The password and what it is enciphered with, in hexadecimal digits. The services file never holds them.
    Text<256> SFTP_PASSW;
    Text<65> passwordKey;
    Text<33> passwordVector;

    // The password in the clear; empty when the key doesn't fit.
    QString DecryptPassword() const;
};

// The same for any password of the secrets file; all three are hexadecimal digits.
QString decipherPassword(const QString &password, const QString &key, const QString &vector);
