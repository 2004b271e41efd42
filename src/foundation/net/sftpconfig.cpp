#include "foundation/net/sftpconfig.h"

#include <openssl/evp.h>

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

static const uchar *bytes(const QByteArray &array)
{
    return reinterpret_cast<const uchar *>(array.constData());
}

QString SFTPConfigFile::DecryptPassword() const
{
    const auto fromDigits = [](const QString &digits) { return QByteArray::fromHex(digits.toLatin1()); };
    const QByteArray cipher = fromDigits(SFTP_PASSW), key = fromDigits(passwordKey),
                     vector = fromDigits(passwordVector);
    if (key.size() != 32 || vector.size() != 16)
        return {};
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  EVP_CIPHER_CTX_free);
    QByteArray plain(cipher.size() + 16, 0);
    auto *out = reinterpret_cast<uchar *>(plain.data());
    int size = 0, rest = 0;
    if (!EVP_DecryptInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, bytes(key), bytes(vector))
        || !EVP_DecryptUpdate(context.get(), out, &size, bytes(cipher), int(cipher.size()))
        || !EVP_DecryptFinal_ex(context.get(), out + size, &rest))
        return {};
    return QString::fromUtf8(plain.left(size + rest));
}
