#include "foundation/crypto/crypto.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/pem.h>
#include <openssl/rand.h>

#include <memory>
#include <stdexcept>

namespace crypto {

static constexpr int tagSize = 16;
static constexpr int blockSize = 16;

static const uchar *in(const QByteArray &bytes)
{
    return reinterpret_cast<const uchar *>(bytes.constData());
}

static uchar *out(QByteArray &bytes)
{
    return reinterpret_cast<uchar *>(bytes.data());
}

// To go on after such a failure would protect a secret with a key of zeros.
static void require(bool done)
{
    if (!done)
        throw std::runtime_error("Šifrování selhalo.");
}

QByteArray randomBytes(int size)
{
    QByteArray bytes(size, 0);
    require(RAND_bytes(out(bytes), size) == 1);
    return bytes;
}

QByteArray messageCode(const QByteArray &key, const QByteArray &message)
{
    QByteArray code(keySize, 0);
    require(HMAC(EVP_sha256(), in(key), int(key.size()), in(message), size_t(message.size()), out(code), nullptr));
    return code;
}

bool sameSecret(const QByteArray &a, const QByteArray &b)
{
    return a.size() == b.size() && CRYPTO_memcmp(in(a), in(b), size_t(a.size())) == 0;
}

QByteArray stretchedKey(const QByteArray &secret, const QByteArray &salt)
{
    // Stored secrets depend on the first three.
    constexpr quint64 cost = 1 << 15, block = 8, lanes = 1, memoryLimit = 64 << 20;
    QByteArray key(keySize, 0);
    require(EVP_PBE_scrypt(secret.constData(), size_t(secret.size()), in(salt), size_t(salt.size()), cost, block, lanes,
                           memoryLimit, out(key), keySize));
    return key;
}

namespace {
// One run of a cipher over one text.
class Cipher {
public:
    enum Way { Decipher, Encipher };

    Cipher(const EVP_CIPHER *kind, Way way, const QByteArray &key, const QByteArray &vector)
        : ready(context && key.size() == keySize && vector.size() == EVP_CIPHER_get_iv_length(kind)
                && EVP_CipherInit_ex(context.get(), kind, nullptr, in(key), in(vector), way))
    {
    }

    bool exchangeTag(int request, QByteArray &tag)
    {
        return ready && EVP_CIPHER_CTX_ctrl(context.get(), request, tagSize, tag.data()) > 0;
    }

    std::optional<QByteArray> run(const QByteArray &text)
    {
        QByteArray result(text.size() + blockSize, 0);
        int size = 0, rest = 0;
        if (!ready || !EVP_CipherUpdate(context.get(), out(result), &size, in(text), int(text.size()))
            || !EVP_CipherFinal_ex(context.get(), out(result) + size, &rest))
            return {};
        return result.left(size + rest);
    }

private:
    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context{EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free};
    bool ready;
};
} // namespace

QByteArray seal(const QByteArray &key, const QByteArray &nonce, const QByteArray &plain)
{
    Cipher cipher(EVP_aes_256_gcm(), Cipher::Encipher, key, nonce);
    const auto text = cipher.run(plain);
    QByteArray tag(tagSize, 0);
    require(text && cipher.exchangeTag(EVP_CTRL_GCM_GET_TAG, tag));
    return *text + tag;
}

std::optional<QByteArray> unseal(const QByteArray &key, const QByteArray &nonce, const QByteArray &sealed)
{
    Cipher cipher(EVP_aes_256_gcm(), Cipher::Decipher, key, nonce);
    QByteArray tag = sealed.right(tagSize);
    if (tag.size() != tagSize || !cipher.exchangeTag(EVP_CTRL_GCM_SET_TAG, tag))
        return {};
    return cipher.run(sealed.chopped(tagSize));
}

std::optional<QByteArray> decipherCbc(const QByteArray &key, const QByteArray &vector, const QByteArray &cipher)
{
    return Cipher(EVP_aes_256_cbc(), Cipher::Decipher, key, vector).run(cipher);
}

bool isSignedBy(const QByteArray &publicKey, const QByteArray &message, const QByteArray &signature)
{
    const std::unique_ptr<BIO, decltype(&BIO_free)> file(BIO_new_mem_buf(publicKey.constData(), int(publicKey.size())),
                                                         BIO_free);
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(
        PEM_read_bio_PUBKEY(file.get(), nullptr, nullptr, nullptr), EVP_PKEY_free);
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> check(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    return key && EVP_PKEY_get_id(key.get()) == EVP_PKEY_ED25519
           && EVP_DigestVerifyInit(check.get(), nullptr, nullptr, nullptr, key.get()) == 1
           && EVP_DigestVerify(check.get(), in(signature), size_t(signature.size()), in(message),
                               size_t(message.size()))
                  == 1;
}

} // namespace crypto
