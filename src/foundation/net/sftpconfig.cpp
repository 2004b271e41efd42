#include "foundation/net/sftpconfig.h"

#include "foundation/crypto/crypto.h"

std::span<const Field> SFTPConfigFile::fields()
{
    static constexpr Field table[] = {
        field<&SFTPConfigFile::SFTP_SERVER>("SFTP_SERVER"),
        field<&SFTPConfigFile::SFTP_PORT>("SFTP_PORT"),
        field<&SFTPConfigFile::SFTP_FINGERPRINT>("SFTP_FINGERPRINT"),
        field<&SFTPConfigFile::SFTP_LOGIN>("SFTP_LOGIN"),
        inMemory<&SFTPConfigFile::SFTP_PASSW>(),
        inMemory<&SFTPConfigFile::passwordKey>(),
        inMemory<&SFTPConfigFile::passwordVector>(),
    };
    return table;
}

QString SFTPConfigFile::DecryptPassword() const
{
    return decipherPassword(SFTP_PASSW, passwordKey, passwordVector);
}

QString decipherPassword(const QString &password, const QString &key, const QString &vector)
{
    const auto fromDigits = [](const QString &digits) { return QByteArray::fromHex(digits.toLatin1()); };
    const auto plain = crypto::decipherCbc(fromDigits(key), fromDigits(vector), fromDigits(password));
    return QString::fromUtf8(plain.value_or(QByteArray()));
}
