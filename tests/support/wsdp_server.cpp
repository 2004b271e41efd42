#include "support/wsdp_server.h"

#include "foundation/net/http.h"
#include "foundation/number.h"
#include "support/wsdp_world.h"

using Reply = HttpServer::Reply;

static constexpr int done = 0, caseMissing = 118, notAllowed = 207, unknownId = 304, nothingFound = 392;

static const std::map<QString, QString> serviceOfOperation = {
    {"stavWS", "ucet"},
    {"seznamUcelu", "ciselnik"},
    {"dejNahledLV", "informace"},
    {"najdiParcelu", "vyhledat"},
    {"najdiStavbu", "vyhledat"},
    {"najdiJednotku", "vyhledat"},
    {"najdiOS", "vyhledat"},
    {"najdiListinuVeSbirceListin", "vyhledat"},
    {"generujLV", "sestavy"},
    {"generujLVZjednodusene", "sestavy"},
    {"generujPrehledVlastnictviSNemovitostmi", "sestavy"},
    {"generujCenoveUdajeDleKu", "sestavy"},
    {"generujVystupZeSbirkyListin", "sestavy"},
    {"seznamSestav", "sestavy"},
    {"vratSestavu", "sestavy"},
    {"smazSestavu", "sestavy"},
};

// ---- replies

static Reply envelope(int status, const QString &content)
{
    const QString text = "<?xml version='1.0' encoding='UTF-8'?><S:Envelope "
                         "xmlns:S=\"http://schemas.xmlsoap.org/soap/envelope/\"><S:Header/><S:Body>"
                         + content + "</S:Body></S:Envelope>";
    return {status, text.toUtf8(), "Content-Type: text/xml; charset=utf-8\r\n"};
}

Reply WsdpServer::message(int kod, const char *uroven, const QString &more)
{
    return envelope(200, QString("<r:Response xmlns:r=\"urn:r\" xmlns:c=\"urn:c\"><r:vysledek><c:zprava kod=\"%1\" "
                                 "uroven=\"%2\">Zpráva číslo %1</c:zprava></r:vysledek>")
                                 .arg(kod)
                                 .arg(uroven)
                             + more + "</r:Response>");
}

Reply WsdpServer::fault(const QString &code)
{
    return envelope(500, "<S:Fault><faultcode>" + code + "</faultcode><faultstring>Nejde to.</faultstring></S:Fault>");
}

static Reply success(const QString &more = {})
{
    return WsdpServer::message(done, "INFORMACE", more);
}

static QString described(const WsdpServer::Report &report, const QString &file = {})
{
    return wsdpElement("report", wsdpElement("id", report.id) + wsdpElement("nazev", report.nazev)
                                     + wsdpElement("cena", report.stav == "čeká" ? "0" : report.cena)
                                     + wsdpElement("datumPozadavku", "2026-03-02T10:20:30")
                                     + wsdpElement("idNadrizeneSestavy", report.parent)
                                     + wsdpElement("stav", report.stav) + wsdpElement("format", report.format)
                                     + wsdpElement("souborSestavy", file));
}

static Reply listOf(const QString &reports)
{
    return success(wsdpElement("reportList", reports));
}

static Reply withAttachment(const WsdpServer::Report &report)
{
    const QByteArray delimiter = "--uuid:7c1e";
    const Reply root = listOf(described(
        report, "<xop:Include xmlns:xop=\"http://www.w3.org/2004/08/xop/include\" href=\"cid:file%40example.cz\"/>"));
    return {200,
            delimiter + "\r\nContent-Id: <root>\r\nContent-Type: application/xop+xml\r\n\r\n" + root.body + "\r\n"
                + delimiter + "\r\nContent-ID: <file@example.cz>\r\nContent-Transfer-Encoding: binary\r\n\r\n"
                + report.content + "\r\n" + delimiter + "--",
            "Content-Type: multipart/related; type=\"application/xop+xml\"; boundary=\"uuid:7c1e\"\r\n"};
}

// ---- serving

WsdpServer::WsdpServer()
    : server([this](const HttpServer::Request &request) { return serve(request); }, &certificate,
             HttpServer::SideBySide)
{
    httpTrustAuthority(certificate.pem());
    services().wsdp = server.url("/ws");
    services().wsdpTrial = server.url("/trial/ws/");
}

WsdpServer::~WsdpServer()
{
    services() = before;
}

static bool isAddressedRightly(const WsdpServer::Call &call, XmlNode asked)
{
    const auto known = serviceOfOperation.find(call.operation);
    if (known == serviceOfOperation.end())
        return false;
    const QString &service = known->second;
    const QString action = call.operation.startsWith("najdiListinu") ? "najdiListinu" : call.operation;
    return call.request.method == "POST" && call.request.path == (call.trial ? "/trial/ws/" : "/ws/") + service.toUtf8()
           && call.request.header("Content-Type") == "text/xml; charset=utf-8"
           && call.request.header("SOAPAction")
                  == QString("\"urn:cz:gov:cuzk:iskn:services:wsdp:%1:%2\"").arg(service, action).toUtf8()
           && asked.attribute("xmlns") == "urn:cz:gov:cuzk:iskn:types:wsdp:" + service + ":3.1";
}

Reply WsdpServer::serve(const HttpServer::Request &request)
{
    XmlDocument document;
    document.parse(request.body);
    const XmlNode token = document.root().at("soap:Header|wsse:Security|wsse:UsernameToken");
    const XmlNode asked = *document.root().child("soap:Body").children().begin();
    const QString element = QString(asked.tag()).remove("Request");
    QStringList fields;
    for (XmlNode field : asked.children())
        fields += field.tag() + ('=' + field.text());
    const Call call{element.left(1).toLower() + element.mid(1), fields.join(' '), token.text("wsse:Username"),
                    request.path.startsWith("/trial"),          request,          std::chrono::steady_clock::now()};

    const std::scoped_lock lock(mutex);
    seen.push_back(call);
    if (!isAddressedRightly(call, asked))
        return fault("S:Client");
    if (token.text("wsse:Password") != password)
        return fault("wsse:FailedAuthentication");
    const auto trouble = takeTrouble(call.operation);
    Reply reply = !trouble || trouble->carriedOut ? carryOut(call, asked) : Reply();
    if (trouble)
        trouble->how(reply);
    return reply;
}

std::optional<WsdpServer::Trouble> WsdpServer::takeTrouble(const QString &operation)
{
    const auto next = std::ranges::find(troubles, operation, &Trouble::operation);
    if (next == troubles.end() || next->passing-- > 0)
        return {};
    const Trouble trouble = *next;
    troubles.erase(next);
    return trouble;
}

Reply WsdpServer::carryOut(const Call &call, XmlNode asked)
{
    if (call.operation.startsWith("generuj"))
        return generate(call, asked);
    if (call.operation == "dejNahledLV" && !call.user.startsWith("urad"))
        return message(notAllowed);
    if (serviceOfOperation.at(call.operation) != "sestavy") {
        const QString found = wsdpLookUp(call.operation, asked);
        return found.isEmpty() ? message(nothingFound) : success(found);
    }
    if (!asked.child("idSestavy")) {
        QString all;
        for (const auto &[id, report] : reports)
            all += described(report);
        return listOf(all);
    }
    const auto one = reports.find(uint64FromXml(asked.raw("idSestavy")));
    if (one == reports.end())
        return message(unknownId);
    if (call.operation == "smazSestavu") {
        reports.erase(one);
        return success();
    }
    return call.operation == "vratSestavu" ? fetch(one->second) : listOf(described(one->second));
}

Reply WsdpServer::generate(const Call &call, XmlNode asked)
{
    const bool isFree = call.user.startsWith("urad");
    if (isFree != bool(asked.child("cisloJednaci")) || isFree != bool(asked.child("ucelKod")))
        return message(caseMissing);
    Report report = wsdpMakeReport(call.operation, asked);
    if (report.content.isEmpty())
        return message(unknownId);
    report.stav = "čeká";
    report.id = add(report);
    if (!makesSlowly)
        finishAll();
    return listOf(described(report));
}

Reply WsdpServer::fetch(Report &report)
{
    if (report.stav == "zpracován") {
        charged.push_back(report.id);
        report.stav = "zaúčtován";
    }
    if (report.stav != "zaúčtován")
        return listOf(described(report));
    return multipart ? withAttachment(report)
                     : listOf(described(report, QString::fromLatin1(report.content.toBase64())));
}

// ---- for the test's thread

void WsdpServer::finishAll()
{
    const std::scoped_lock lock(mutex);
    for (auto &[id, report] : reports)
        if (report.stav == "čeká")
            report.stav = "zpracován";
}

quint64 WsdpServer::add(Report report)
{
    const std::scoped_lock lock(mutex);
    report.id = nextId++;
    reports[report.id] = report;
    return report.id;
}

void WsdpServer::change(quint64 id, const std::function<void(Report &)> &how)
{
    const std::scoped_lock lock(mutex);
    how(reports.at(id));
}

void WsdpServer::refuse(const QString &operation, const Reply &reply, int passing)
{
    const std::scoped_lock lock(mutex);
    troubles.push_back({operation, passing, false, [reply](Reply &sent) { sent = reply; }});
}

void WsdpServer::meddle(const QString &operation, const Meddling &how, int passing)
{
    const std::scoped_lock lock(mutex);
    troubles.push_back({operation, passing, true, how});
}

std::vector<WsdpServer::Call> WsdpServer::calls() const
{
    const std::scoped_lock lock(mutex);
    return seen;
}

QStringList WsdpServer::fieldsOf(const QString &operation) const
{
    QStringList fields;
    for (const Call &call : calls())
        if (call.operation == operation)
            fields += call.fields;
    return fields;
}

std::vector<quint64> WsdpServer::bill() const
{
    const std::scoped_lock lock(mutex);
    return charged;
}
