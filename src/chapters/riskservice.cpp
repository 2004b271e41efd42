#include "chapters/riskservice.h"

#include "foundation/net/http.h"
#include "foundation/net/services.h"
#include "foundation/number.h"

// ---- answers

static qint32 zoneOf(XmlNode parent, const char *tag)
{
    const char *text = parent.raw(tag);
    return *text ? intFromXml(text) : -1;
}

void Dibavod_Parcely::ParseResponse(const XmlDocument &answer)
{
    parcels.clear();
    for (const XmlNode parcel : answer.root().at("s:Body|GetRisksResponse|GetRisksResult|parcelRisks").children()) {
        if (!parcel.is("parcelRisk"))
            continue;
        const XmlNode building = parcel.at("buildings|buildingRisk");
        parcels.push_back({uint64FromXml(parcel.raw("parcelId")), zoneOf(parcel, "parcelRiskFlood"),
                           uint64FromXml(building.raw("buildingId")), zoneOf(building, "buildingRiskFlood")});
    }
}

bool Dibavod_Parcely::LoadResponseFile(const QString &path)
{
    XmlDocument answer;
    const bool isReadable = answer.load(path) == XmlDocument::Loaded;
    ParseResponse(answer);
    return isReadable;
}

// ---- requests

static QString addressOn(QString site, const char *path)
{
    site = site.trimmed();
    if (site.endsWith('/'))
        site.chop(1);
    return (site.contains("://") ? site : "https://" + site) + path;
}

static QByteArray requestFor(std::span<const quint64> parcelIds, const QString &endpoint)
{
    const Services &all = services();
    const QString space =
        addressOn(all.riskServicePartner.isEmpty() ? all.riskService : all.riskServicePartner, "/MerixMAX");

    XmlDocument request;
    XmlNode envelope = request.createRoot("soap:Envelope");
    envelope.setAttribute("xmlns:soap", "http://www.w3.org/2003/05/soap-envelope");
    envelope.setAttribute("xmlns:merx", space);

    XmlNode header = envelope.add("soap:Header");
    header.setAttribute("xmlns:wsa", "http://www.w3.org/2005/08/addressing");
    header.add("wsa:To", endpoint);
    // "Rist" is how the service spells it.
    header.add("wsa:Action", space + "/MerixGeo.MerixMAX.PropertyRist.Services.PropertyRiskService/GetRisks");

    XmlNode list = envelope.add("soap:Body").add("merx:GetRisks").add("merx:req").add("merx:parcelIds");
    for (const quint64 id : parcelIds)
        list.add("merx:parcelId", QString::number(id));
    return request.toBytes();
}

bool RiskServiceClient::isConfigured()
{
    return !services().riskService->trimmed().isEmpty();
}

int RiskServiceClient::GetRisks(std::span<const quint64> parcelIds, const std::atomic<int> *stop)
{
    const QString endpoint = addressOn(services().riskService, "/MerixMAX/PropertyRiskService.svc");
    if (!endpoint.startsWith("https://", Qt::CaseInsensitive)) {
        error = "Adresa služby musí začínat https://.";
        return NoAnswer;
    }
    const HttpReply reply = httpFetch({.url = endpoint,
                                       .body = requestFor(parcelIds, endpoint),
                                       .contentType = "application/soap+xml; charset=utf-8",
                                       .userAgent = "MerixCORE MAP",
                                       .connectSeconds = 30,
                                       .idleSeconds = 240,
                                       .watch = {stop}});
    error = reply.error;
    if (reply.outcome != HttpReply::Answered)
        return NoAnswer;
    response.parse(reply.body);
    return reply.ok() ? 0 : reply.status;
}
