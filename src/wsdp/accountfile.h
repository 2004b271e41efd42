// One of the files WSDP_1.xml to WSDP_4.xml in the user's own folder: an account with its enciphered password.
//
// The random key in WSDP.key beside them signs each file, so that a changed one is noticed without the PIN. That key
// and the PIN together encipher the password. The PIN is stored nowhere.
#pragma once

#include "wsdp/account.h"

#include <optional>

class WsdpAccountFile {
public:
    static constexpr const char *element = "WSDP";
    static std::span<const Field> fields();

    enum State { Empty, Valid, Damaged };
    State state = Empty;
    QString path;
    WsdpAccount account;
    bool hasPin = false;

    // Reads and verifies the file of a slot, counted from 0.
    static WsdpAccountFile load(int slot);
    // Replaces the file of a slot, or tells the user why it can't. The PIN may be empty.
    static bool store(int slot, const WsdpAccount &account, const QString &password, const QString &pin);

    // Nothing with a wrong PIN.
    std::optional<QString> password(const QString &pin) const;

private:
    QByteArray signatureBy(const QByteArray &key) const;
    QByteArray cipherKey(const QByteArray &key, const QString &pin) const;

    quint32 version = 0;
    QString salt, nonce, sealedPassword, signature; // in hexadecimal digits
};
