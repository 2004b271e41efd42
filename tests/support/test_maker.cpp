#include "support/test_maker.h"

#include "server/update/releasekey.h"
#include "support/test_files.h"

#include <QCryptographicHash>
#include <QSysInfo>

#include <openssl/evp.h>
#include <openssl/pem.h>

TestMaker::TestMaker()
    : key(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"), EVP_PKEY_free)
    , before(releaseKey())
{
    const std::unique_ptr<BIO, decltype(&BIO_free)> memory(BIO_new(BIO_s_mem()), BIO_free);
    PEM_write_bio_PUBKEY(memory.get(), key.get());
    char *pem = nullptr;
    const long size = BIO_get_mem_data(memory.get(), &pem);
    releaseKey() = QByteArray(pem, size);
}

TestMaker::~TestMaker()
{
    releaseKey() = before;
}

QByteArray TestMaker::sign(const QByteArray &message) const
{
    QByteArray signature(64, 0);
    size_t size = 64;
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> signing(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    EVP_DigestSignInit(signing.get(), nullptr, nullptr, nullptr, key.get());
    EVP_DigestSign(signing.get(), reinterpret_cast<uchar *>(signature.data()), &size,
                   reinterpret_cast<const uchar *>(message.data()), size_t(message.size()));
    return signature;
}

QByteArray TestMaker::promise(int channel, const QByteArray &version, const QByteArray &setup)
{
    return "channel=" + QByteArray::number(channel) + "\nversion=" + version
           + "\narchitecture=" + QSysInfo::buildCpuArchitecture().toLatin1()
           + "\nsha256=" + QCryptographicHash::hash(setup, QCryptographicHash::Sha256).toHex() + '\n';
}

void TestMaker::release(const QString &folder, const QByteArray &version, const QByteArray &setup) const
{
    const QByteArray promised = promise(QFileInfo(folder).fileName().toInt(), version, setup);
    fileWith(folder + "/ver.txt", version);
    fileWith(folder + "/MerixCORE_setup.deb", setup);
    fileWith(folder + "/MerixCORE_setup.release", promised);
    fileWith(folder + "/MerixCORE_setup.release.sig", sign(promised));
}
