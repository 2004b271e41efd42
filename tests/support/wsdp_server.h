// The cadastre's web services on this computer, behind TLS; the program's settings lead to it for as long as it lives.
//
// It knows the sheets and the overview of tests/samples, makes reports of them, and bills each at its first fetch. Any
// user may log in with WsdpServer::password; one whose name begins with "urad" has a free account. Other programs reach
// it at services().wsdp once they trust its certificate.
#pragma once

#include "foundation/net/services.h"
#include "support/http_server.h"
#include "support/server_certificate.h"

#include <chrono>
#include <map>
#include <mutex>

class WsdpServer {
public:
    static constexpr const char *password = "Tajné <heslo> 1";
    static constexpr quint64 firstReport = 5'000'000'001; // the others count on from it

    struct Report {
        quint64 id = 0;
        QString nazev = "Výpis z katastru";
        QString stav = "zpracován";
        QString cena = "100"; // left out when empty
        QString format = "xml";
        QByteArray content;
        quint64 parent = 0;
    };
    struct Call {
        QString operation; // "najdiParcelu"
        QString fields;    // "katastrUzemiKod=781118 kmenoveCislo=77"
        QString user;
        bool trial = false;
        HttpServer::Request request;
        std::chrono::steady_clock::time_point time;
    };
    using Meddling = std::function<void(HttpServer::Reply &)>;

    WsdpServer();
    ~WsdpServer();
    const QByteArray &pem() const { return certificate.pem(); }

    // ---- what it does; set these between calls
    std::atomic<bool> multipart = false;   // files travel as attachments
    std::atomic<bool> makesSlowly = false; // new reports wait until finishAll
    void finishAll();
    // One that was ordered by other means; returns its id.
    quint64 add(Report report);
    void change(quint64 id, const std::function<void(Report &)> &how);

    // The next call of an operation, after so many that pass, is not carried out and gets this reply ...
    void refuse(const QString &operation, const HttpServer::Reply &reply, int passing = 0);
    // ... or is carried out, and then its reply is meddled with, on the server's thread.
    void meddle(const QString &operation, const Meddling &how, int passing = 0);
    static void lose(HttpServer::Reply &reply) { reply.lost = true; }
    // A reply with this message and whatever follows the messages.
    static HttpServer::Reply message(int kod, const char *uroven = "CHYBA", const QString &more = {});
    static HttpServer::Reply fault(const QString &code);

    // ---- what it has seen
    std::vector<Call> calls() const;
    // The fields of each call of an operation.
    QStringList fieldsOf(const QString &operation) const;
    // The reports that were charged, in their order.
    std::vector<quint64> bill() const;

private:
    struct Trouble {
        QString operation;
        int passing;
        bool carriedOut;
        Meddling how;
    };
    HttpServer::Reply serve(const HttpServer::Request &request);
    std::optional<Trouble> takeTrouble(const QString &operation);
    HttpServer::Reply carryOut(const Call &call, XmlNode asked);
    HttpServer::Reply generate(const Call &call, XmlNode asked);
    HttpServer::Reply fetch(Report &report);

    mutable std::recursive_mutex mutex;
    std::map<quint64, Report> reports;
    quint64 nextId = firstReport;
    std::vector<Call> seen;
    std::vector<quint64> charged;
    std::vector<Trouble> troubles;
    const Services before = services();
    const ServerCertificate certificate;
    const HttpServer server;
};
