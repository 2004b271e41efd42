#include "wsdp/request.h"

#include "foundation/xml.h"

#include <algorithm>
#include <limits>

namespace {
// Of a number's value, or of a text's length.
struct Limit {
    std::string_view field;
    const char *label;
    quint64 least, most;
};
} // namespace

static constexpr quint64 anyId = std::numeric_limits<quint64>::max();

static constexpr Limit limits[] = {
    {"katastrUzemiKod", "Katastrální území", 1, 999'998},
    {"kmenoveCislo", "Kmenové číslo parcely", 0, 99'999},
    {"poddeleni", "Poddělení parcely", 1, 999},
    {"castObceKod", "Část obce", 1, 999'999},
    {"typStavbyKod", "Typ čísla domovního", 1, 2},
    {"cisloDomovni", "Číslo domovní", 1, 9'999},
    {"cisloJednotky", "Číslo jednotky", 0, 9'999'999'999},
    {"lvCislo", "Číslo LV", 1, 999'999},
    {"ico", "IČO", 1, 99'999'999},
    {"nazev", "Název", 2, 255},
    {"jmeno", "Jméno", 2, 100},
    {"prijmeni", "Příjmení", 2, 100},
    {"rc", "Rodné číslo", 9, 10},
    {"rizeniTyp", "Typ řízení", 1, 3},
    {"poradoveCislo", "Pořadové číslo řízení", 1, 99'999'999},
    {"rok", "Rok", 1, 9'999},
    {"praresKod", "Kód pracoviště", 1, 999},
    {"mesicOd", "Měsíc od", 1, 12},
    {"mesicDo", "Měsíc do", 1, 12},
    {"cisloJednaci", "Číslo jednací", 1, 50},
    {"ucelKod", "Účel", 1, 99},
    {"lvId", "List vlastnictví", 1, anyId},
    {"osId", "Osoba", 1, anyId},
    {"listinaId", "Listina", 1, anyId},
    {"idSestavy", "Sestava", 1, anyId},
};

// Empty for a measure within the field's limits; the rule has places for both of them.
static QString breach(const char *field, quint64 measure, const char *rule)
{
    const auto limit = std::ranges::find(limits, field, &Limit::field);
    if (limit == std::end(limits) || (measure >= limit->least && measure <= limit->most))
        return {};
    return QString(limit->label) + ": " + (measure ? QString(rule).arg(limit->least).arg(limit->most) : "údaj chybí.");
}

WsdpRequest::WsdpRequest(const char *service, const char *operation, const char *action)
    : serviceName(service)
    , operation(operation)
    , action(action ? action : operation)
{
}

WsdpRequest &WsdpRequest::number(const char *name, quint64 value)
{
    fields.emplace_back(name, QString::number(value));
    const QString problem = breach(name, value, "zadejte číslo od %1 do %2.");
    return require(problem.isEmpty(), problem);
}

WsdpRequest &WsdpRequest::text(const char *name, const QString &value)
{
    const QString &sent = fields.emplace_back(name, value.trimmed()).second;
    const QString problem = breach(name, quint64(sent.size()), "počet znaků musí být od %1 do %2.");
    return require(problem.isEmpty(), problem);
}

WsdpRequest &WsdpRequest::optionalNumber(const char *name, quint64 value)
{
    return value ? number(name, value) : *this;
}

WsdpRequest &WsdpRequest::optionalText(const char *name, const QString &value)
{
    return value.trimmed().isEmpty() ? *this : text(name, value);
}

WsdpRequest &WsdpRequest::datumK(const DateDMY &day)
{
    return isHistoricDay(day) ? text("datumK", day.toDate().toString(Qt::ISODate) + "T00:00:00") : *this;
}

WsdpRequest &WsdpRequest::require(bool holds, const QString &problem)
{
    if (!holds && firstProblem.isEmpty())
        firstProblem = problem;
    return *this;
}

QByteArray WsdpRequest::soapAction() const
{
    return "\"urn:cz:gov:cuzk:iskn:services:wsdp:" + serviceName + ':' + action + '"';
}

static void addLogin(XmlNode header, const QString &user, const QString &password)
{
    const QString standard = "http://docs.oasis-open.org/wss/2004/01/oasis-200401-wss-";
    XmlNode security = header.add("wsse:Security");
    security.setAttribute("xmlns:wsse", standard + "wssecurity-secext-1.0.xsd");
    security.setAttribute("soap:mustUnderstand", 1);
    XmlNode token = security.add("wsse:UsernameToken");
    token.add("wsse:Username", user);
    token.add("wsse:Password", password).setAttribute("Type", standard + "username-token-profile-1.0#PasswordText");
}

QByteArray WsdpRequest::envelope(const QString &user, const QString &password) const
{
    XmlDocument document;
    XmlNode root = document.createRoot("soap:Envelope");
    root.setAttribute("xmlns:soap", "http://schemas.xmlsoap.org/soap/envelope/");
    addLogin(root.add("soap:Header"), user, password);

    const QByteArray element = operation.left(1).toUpper() + operation.mid(1) + "Request";
    XmlNode request = root.add("soap:Body").add(element.constData());
    request.setAttribute("xmlns", "urn:cz:gov:cuzk:iskn:types:wsdp:" + QString::fromLatin1(serviceName) + ":3.1");
    for (const auto &[name, value] : fields)
        request.add(name, value);
    return document.toBytes();
}

bool isHistoricDay(const DateDMY &day)
{
    const QDate historyBegins(2001, 9, 5), date = day.toDate();
    return date.isValid() && date >= historyBegins && date < QDate::currentDate();
}
