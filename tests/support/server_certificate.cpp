#include "support/server_certificate.h"

#include <QUuid>

#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <memory>

template <class T, auto release> using Owned = std::unique_ptr<T, std::integral_constant<decltype(release), release>>;

template <class Write> static QByteArray written(Write write)
{
    const Owned<BIO, BIO_free> memory(BIO_new(BIO_s_mem()));
    write(memory.get());
    char *data = nullptr;
    const long size = BIO_get_mem_data(memory.get(), &data);
    return QByteArray(data, size);
}

ServerCertificate::ServerCertificate(const char *name)
{
    constexpr long day = 24 * 60 * 60;
    const Owned<EVP_PKEY, EVP_PKEY_free> pair(EVP_PKEY_Q_keygen(nullptr, nullptr, "EC", "P-256"));
    const Owned<X509, X509_free> made(X509_new());
    X509_set_version(made.get(), X509_VERSION_3);
    ASN1_INTEGER_set(X509_get_serialNumber(made.get()), 1);
    X509_gmtime_adj(X509_getm_notBefore(made.get()), -day);
    X509_gmtime_adj(X509_getm_notAfter(made.get()), day);
    X509_set_pubkey(made.get(), pair.get());

    // A client that trusts several looks them up by this name.
    const QByteArray owner = QUuid::createUuid().toByteArray();
    X509_NAME *subject = X509_get_subject_name(made.get());
    X509_NAME_add_entry_by_txt(subject, "O", MBSTRING_ASC, reinterpret_cast<const uchar *>(owner.data()), -1, -1, 0);
    X509_set_issuer_name(made.get(), subject);
    const Owned<X509_EXTENSION, X509_EXTENSION_free> names(
        X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, name));
    X509_add_ext(made.get(), names.get(), -1);
    X509_sign(made.get(), pair.get(), EVP_sha256());

    certificate = written([&](BIO *out) { PEM_write_bio_X509(out, made.get()); });
    key = written([&](BIO *out) { PEM_write_bio_PrivateKey(out, pair.get(), nullptr, nullptr, 0, nullptr, nullptr); });
}
