#include "wsdp/accountfile.h"

#include "foundation/crypto/crypto.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/user.h"
#include "platform/platform.h"
#include "wsdp/verdict.h"

#include <QDir>
#include <QFile>

static constexpr quint32 presentVersion = 1;
static constexpr int saltSize = 16;

std::span<const Field> WsdpAccountFile::fields()
{
    static constexpr Field table[] = {
        field<&WsdpAccountFile::version>("Version"),     field<&WsdpAccountFile::account>("Account"),
        field<&WsdpAccountFile::hasPin>("PIN"),          field<&WsdpAccountFile::salt>("Salt"),
        field<&WsdpAccountFile::nonce>("Nonce"),         field<&WsdpAccountFile::sealedPassword>("Password"),
        field<&WsdpAccountFile::signature>("Signature"),
    };
    return table;
}

static QString digitsOf(const QByteArray &bytes)
{
    return QString::fromLatin1(bytes.toHex());
}

static QByteArray bytesOf(const QString &digits)
{
    return QByteArray::fromHex(digits.toLatin1());
}

static QString slotPath(int slot)
{
    return ownFile(QString("WSDP_%1.xml").arg(slot + 1));
}

static QString keyPath()
{
    return ownFile("WSDP.key");
}

// Empty when there is no usable one.
static QByteArray readKey()
{
    QByteArray key;
    return ReadFileBytes(keyPath(), key) == 0 && key.size() == crypto::keySize ? key : QByteArray();
}

// A file that is replaced keeps its permissions, so a new one begins empty with the right ones.
static bool writeForOwnerOnly(const QString &path, const QByteArray &bytes)
{
    constexpr auto ownerOnly = QFile::ReadOwner | QFile::WriteOwner;
    const bool isNew = QFile(path).open(QIODevice::WriteOnly | QIODevice::NewOnly, ownerOnly);
    QFile::setPermissions(path, ownerOnly);
    QString error;
    if (writeFileSafely(path, bytes, &error))
        return true;
    if (isNew)
        QFile::remove(path);
    reportUnwritten(path, error);
    return false;
}

static QByteArray readOrMakeKey()
{
    QByteArray key;
    if (QFile::exists(keyPath())) {
        // A new key would spoil the other slots, and this one may be readable again in a moment.
        if (const int code = ReadFileBytes(keyPath(), key); code != 0) {
            user::error("Přihlášení nelze uložit, protože nelze přečíst jeho klíč.\r\n\r\n"
                            + QDir::toNativeSeparators(keyPath()) + "\r\n\r\n" + platform::errorText(code),
                        wsdpCaption);
            return {};
        }
        if (key.size() == crypto::keySize)
            return key;
        keepAsideBeforeWriting(keyPath());
    }
    key = crypto::randomBytes(crypto::keySize);
    return writeForOwnerOnly(keyPath(), key) ? key : QByteArray();
}

QByteArray WsdpAccountFile::signatureBy(const QByteArray &key) const
{
    // Each value has its length before it, so that no letter can move on to its neighbour.
    QByteArray message;
    for (const QString &value : {QString::number(version), *account.description, *account.user,
                                 QString::number(account.kind), QString::number(hasPin), salt, nonce, sealedPassword})
        message += QByteArray::number(value.size()) + ':' + value.toUtf8();
    return crypto::messageCode(crypto::messageCode(key, "signature"), message);
}

QByteArray WsdpAccountFile::cipherKey(const QByteArray &key, const QString &pin) const
{
    return crypto::messageCode(key, "password" + crypto::stretchedKey(pin.toUtf8(), bytesOf(salt)));
}

WsdpAccountFile WsdpAccountFile::load(int slot)
{
    WsdpAccountFile file;
    const int result = loadOwnFile(file, slotPath(slot));
    const QByteArray key = readKey();
    if (result == FileOk && file.version == presentVersion && !key.isEmpty()
        && crypto::sameSecret(bytesOf(file.signature), file.signatureBy(key))) {
        file.state = Valid;
    } else if (result != FileMissing) {
        file = {};
        file.state = Damaged;
    }
    file.path = slotPath(slot);
    return file;
}

bool WsdpAccountFile::store(int slot, const WsdpAccount &account, const QString &password, const QString &pin)
{
    if (load(slot).state == Damaged)
        keepAsideBeforeWriting(slotPath(slot));
    CreateFolderPath(folders().own);
    const QByteArray key = readOrMakeKey();
    if (key.isEmpty())
        return false;

    WsdpAccountFile file;
    file.version = presentVersion;
    file.account = {account.description->simplified(), account.user, account.kind};
    file.hasPin = !pin.isEmpty();
    file.salt = digitsOf(crypto::randomBytes(saltSize));
    file.nonce = digitsOf(crypto::randomBytes(crypto::nonceSize));
    file.sealedPassword = digitsOf(crypto::seal(file.cipherKey(key, pin), bytesOf(file.nonce), password.toUtf8()));
    file.signature = digitsOf(file.signatureBy(key));
    return writeForOwnerOnly(slotPath(slot), ownFileBytes(recordType<WsdpAccountFile>(), &file, nullptr));
}

std::optional<QString> WsdpAccountFile::password(const QString &pin) const
{
    const QByteArray key = cipherKey(readKey(), hasPin ? pin : QString());
    if (const auto plain = crypto::unseal(key, bytesOf(nonce), bytesOf(sealedPassword)))
        return QString::fromUtf8(*plain);
    return {};
}
