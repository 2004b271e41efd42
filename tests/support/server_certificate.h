// A certificate for a test's own server. It is made anew each time and is its own authority, so no key is kept anywhere.
#pragma once

#include <QByteArray>

class ServerCertificate {
public:
    // The name that it is good for, such as "DNS:example.cz".
    explicit ServerCertificate(const char *name = "IP:127.0.0.1");

    // What a client has to trust.
    const QByteArray &pem() const { return certificate; }
    const QByteArray &keyPem() const { return key; }

private:
    QByteArray certificate, key;
};
