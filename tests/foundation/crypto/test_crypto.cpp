#include "foundation/crypto/crypto.h"

#include <gtest/gtest.h>

// Stored secrets must stay readable, so the results are compared with those of other implementations.
TEST(Crypto, GivesTheResultsOfTheStandards)
{
    EXPECT_EQ(crypto::messageCode("Jefe", "what do ya want for nothing?").toHex(), // RFC 4231
              "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
    EXPECT_EQ(crypto::stretchedKey("1234", "salt").toHex(), // Python's hashlib.scrypt
              "6d5ff8d29d2957193b5ad59e5e7d0a8dc653cc509b1872f2d51993d5e648d405");
    EXPECT_EQ(crypto::seal(QByteArray(32, 0), QByteArray(12, 0), QByteArray(16, 0)).toHex(), // GCM's test case 14
              "cea7403d4d606b6e074ec5d3baf39d18d0d1c8a799996bf0265b98b5d48ab919");

    const QByteArray key = QByteArray::fromHex("302a300506032b6570032100" // RFC 8032, after what names the kind of key
                                               "3d4017c3e843895a92b70aa74d1b7ebc9c982ccf2ec4968cc0cd55f12af4660c");
    const QByteArray signature =
        QByteArray::fromHex("92a009a9f0d4cab8720e820b5f642540a2b27b5416503f8fb3762223ebdb69da"
                            "085ac1e43e15996e458f3613d0f11d8c387b2eaeb4302aeeb00d291612bb0c00");
    const QByteArray pem = "-----BEGIN PUBLIC KEY-----\n" + key.toBase64() + "\n-----END PUBLIC KEY-----\n";
    EXPECT_TRUE(crypto::isSignedBy(pem, "\x72", signature));
    EXPECT_FALSE(crypto::isSignedBy(pem, "\x73", signature));
}

TEST(Crypto, UnsealsOnlyWhatIsUnchangedAndOnlyWithItsKey)
{
    const QByteArray key = crypto::randomBytes(crypto::keySize), nonce = crypto::randomBytes(crypto::nonceSize);
    const QByteArray sealed = crypto::seal(key, nonce, "heslo");
    EXPECT_EQ(crypto::unseal(key, nonce, sealed), "heslo");

    EXPECT_FALSE(crypto::unseal(crypto::randomBytes(crypto::keySize), nonce, sealed));
    EXPECT_FALSE(crypto::unseal(key.left(16), nonce, sealed));
    for (qsizetype place = 0; place < sealed.size(); ++place) {
        QByteArray changed = sealed;
        changed[place] = char(changed[place] ^ 1);
        EXPECT_FALSE(crypto::unseal(key, nonce, changed));
        EXPECT_FALSE(crypto::unseal(key, nonce, sealed.left(place)));
    }
}
