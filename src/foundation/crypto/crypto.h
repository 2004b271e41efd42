// Ciphers and message codes for the secrets that the program keeps, and the proof who wrote something. Everything is
// bytes; a key has 32 of them.
#pragma once

#include <QByteArray>

#include <optional>

namespace crypto {

constexpr int keySize = 32;
constexpr int nonceSize = 12;

// Bytes that nobody can foresee. Throws when the system has none to give.
QByteArray randomBytes(int size);

// HMAC-SHA-256. With a purpose as its message it also derives one key from another.
QByteArray messageCode(const QByteArray &key, const QByteArray &message);
// Compares in a time that doesn't tell where the two differ.
bool sameSecret(const QByteArray &a, const QByteArray &b);
// A key from something as short as a PIN, by scrypt: each guess takes 32 MB and a tenth of a second.
QByteArray stretchedKey(const QByteArray &secret, const QByteArray &salt);

// AES-256-GCM, with the tag after the cipher text. A nonce must never be used twice with one key.
QByteArray seal(const QByteArray &key, const QByteArray &nonce, const QByteArray &plain);
// What was sealed; nothing when the key is another or a byte has changed.
std::optional<QByteArray> unseal(const QByteArray &key, const QByteArray &nonce, const QByteArray &sealed);

// Reads what "openssl enc -aes-256-cbc" writes; nothing when the key or the vector doesn't fit.
std::optional<QByteArray> decipherCbc(const QByteArray &key, const QByteArray &vector, const QByteArray &cipher);

// Whether the message was signed with the private half of that Ed25519 key, as "openssl pkeyutl -sign -rawin" does it. The
// public half is a PEM file's content.
bool isSignedBy(const QByteArray &publicKey, const QByteArray &message, const QByteArray &signature);

} // namespace crypto
