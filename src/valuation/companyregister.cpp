#include "valuation/companyregister.h"

#include "foundation/net/http.h"
#include "foundation/net/services.h"
#include "foundation/number.h"
#include "foundation/user.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

static constexpr int mostHits = 20;
enum { NoAnswer = -1, Unreadable = -2, NotFound = 404 };

static HttpRequest requestFor(const QString &path, const std::atomic<int> *stop)
{
    return {.url = services().companyRegister + "/ekonomicke-subjekty-v-be/rest/" + path, .watch = {stop}};
}

// The register writes some numbers as texts.
static quint64 number(const QJsonValue &value)
{
    return value.toVariant().toULongLong();
}

// The answer's content, or the reason why there is none.
static QJsonObject contentOf(const HttpReply &reply, int &error, QString &errorText)
{
    const QJsonDocument document = QJsonDocument::fromJson(reply.body);
    if (reply.status == 0) {
        error = NoAnswer;
        errorText = reply.error;
    } else if (!reply.ok()) {
        error = reply.status;
        errorText = document["popis"].toString();
    } else if (!document.isObject())
        error = Unreadable;
    else
        return document.object();
    return {};
}

// ---- one company

// Natural persons who do business.
static bool isPerson(quint32 pravniForma)
{
    return pravniForma >= 101 && pravniForma <= 108 && pravniForma != 103;
}

static AresSubjekt readSubject(const QJsonObject &json)
{
    AresSubjekt subject;
    const QJsonObject seat = json["sidlo"].toObject();
    const auto text = [&](const char *key) { return seat[QLatin1String(key)].toString(); };
    const auto code = [&](const char *key) { return quint32(number(seat[QLatin1String(key)])); };
    subject.ICO = number(json["ico"]);
    subject.spolecnost = json["obchodniJmeno"].toString();
    subject.DIC = json["dic"].toString();
    subject.pravniForma = quint32(number(json["pravniForma"]));
    subject.primarniZdroj = json["primarniZdroj"].toString();
    subject.pravni_osoba = isPerson(subject.pravniForma);
    subject.kodStatu = text("kodStatu");
    subject.nazevStatu = text("nazevStatu");
    subject.kodKraje = code("kodKraje");
    subject.nazevKraje = text("nazevKraje");
    subject.kodObce = code("kodObce");
    subject.nazevObce = text("nazevObce");
    subject.kodMestskehoObvodu = code("kodMestskehoObvodu");
    subject.nazevMestskehoObvodu = text("nazevMestskehoObvodu");
    subject.kodCastiObce = code("kodCastiObce");
    subject.nazevCastiObce = text("nazevCastiObce");
    subject.kodUlice = code("kodUlice");
    subject.nazevUlice = text("nazevUlice");
    subject.cisloDomovni = code("cisloDomovni");
    subject.cisloOrientacni = code("cisloOrientacni");
    subject.cisloOrientacniPismeno = text("cisloOrientacniPismeno");
    if (seat.contains("typCisloDomovni"))
        subject.typCisloDomovni = code("typCisloDomovni");
    subject.kodAdresnihoMista = code("kodAdresnihoMista");
    subject.psc = code("psc");
    return subject;
}

void AresQuery::begin(quint64 ICO, const QString &name)
{
    *this = AresQuery(stop);
    searchedIco = ICO;
    searchedName = name;
}

bool AresQuery::LookupIco(quint64 ICO)
{
    begin(ICO, {});
    const QJsonObject json =
        contentOf(httpFetch(requestFor("ekonomicke-subjekty/" + FormatICO(ICO), stop)), error, errorText);
    if (error == NotFound) {
        error = 0;
        errorText.clear();
    }
    found = !json.isEmpty() && number(json["ico"]) == ICO;
    if (found)
        result = readSubject(json);
    return found;
}

bool AresQuery::LookupRzp(quint64 ICO)
{
    int ignored = 0;
    QString unused;
    const QJsonObject json =
        contentOf(httpFetch(requestFor("ekonomicke-subjekty-rzp/" + FormatICO(ICO), stop)), ignored, unused);
    if (json.isEmpty() || number(json["icoId"]) != ICO)
        return false;
    const QJsonObject person = json["zaznamy"][0]["osobaPodnikatel"].toObject();
    const auto read = [&](const char *key, auto &field) {
        if (const QJsonValue value = person[QLatin1String(key)]; value.isString())
            field = value.toString();
    };
    read("jmeno", result.jmeno);
    read("prijmeni", result.prijmeni);
    read("titulPredJmenem", result.titulPredJmenem);
    read("titulZaJmenem", result.titulZaJmenem);
    return true;
}

// ---- search

bool AresQuery::SearchByName(const QString &name)
{
    begin(0, name);
    const QJsonObject question{{"pocet", mostHits}, {"obchodniJmeno", name}};
    HttpRequest request = requestFor("ekonomicke-subjekty/vyhledat", stop);
    request.body = QJsonDocument(question).toJson(QJsonDocument::Compact);
    request.contentType = "application/json";
    const QJsonObject json = contentOf(httpFetch(request), error, errorText);
    total = quint32(number(json["pocetCelkem"]));
    for (const QJsonValue &company : json["ekonomickeSubjekty"].toArray())
        if (const quint64 ICO = number(company["ico"]); ICO && hits.size() < mostHits)
            hits.push_back({ICO, QString("%1  %2  %3")
                                     .arg(FormatICO(ICO), company["obchodniJmeno"].toString(),
                                          company["sidlo"]["textovaAdresa"].toString())});
    found = !hits.empty();
    return found;
}

bool AresQuery::ShowResultMessage() const
{
    if (found)
        return false;
    QString text;
    if (!searchedName.isEmpty())
        text = QString("Vyhledávání obchodního jména: \"%1\"\r\n\r\n").arg(searchedName);
    else if (searchedIco)
        text = QString("Vyhledávání IČO: %1\r\n\r\n").arg(FormatICO(searchedIco));
    text += error ? QString("Vyhledávání selhalo - chyba %1.").arg(error) : "Nenalezen žádný výsledek.";
    if (!errorText.isEmpty())
        text += "\r\n\r\n" + errorText;
    user::tell(text, "ARES");
    return true;
}
