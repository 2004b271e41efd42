#include "wsdp/answer.h"

#include "foundation/net/http.h"
#include "foundation/number.h"

#include <algorithm>

WsdpAnswer::WsdpAnswer(WsdpVerdict verdict)
    : verdict(std::move(verdict))
{
}

WsdpAnswer::WsdpAnswer(const HttpReply &reply)
{
    if (reply.outcome == HttpReply::NotSent) {
        verdict = {WsdpVerdict::NotSent, "Se službou se nepodařilo spojit.\r\n" + reply.error};
        return;
    }
    if (reply.outcome == HttpReply::AnswerLost) {
        verdict = {WsdpVerdict::Unknown, "Odpověď služby nedorazila.\r\n" + reply.error};
        return;
    }
    received = reply.body;
    if (reply.contentType.startsWith("multipart/"))
        parts = splitMultipart(reply.body);
    const auto holdsEnvelope = [this](const MimePart &part) { return readEnvelope(part.content); };
    if (parts.empty() ? readEnvelope(reply.body) : std::ranges::any_of(parts, holdsEnvelope))
        verdict = judge();
    else
        verdict = {WsdpVerdict::Unknown, QString("Odpovědi služby nelze porozumět (stav HTTP %1).").arg(reply.status)};
}

bool WsdpAnswer::readEnvelope(const QByteArray &bytes)
{
    struct PrefixRemover : pugi::xml_tree_walker {
        bool for_each(pugi::xml_node &node) override
        {
            if (const char *colon = std::strchr(node.name(), ':'))
                node.set_name(std::string(colon + 1).c_str());
            return true;
        }
    } remover;
    return document->parse(bytes) && document->root().handle().root().traverse(remover) && response();
}

XmlNode WsdpAnswer::response() const
{
    const XmlNode envelope = document->root();
    return envelope.is("Envelope") ? *envelope.child("Body").children().begin() : XmlNode();
}

WsdpVerdict WsdpAnswer::judge() const
{
    const XmlNode element = response();
    if (element.is("Fault"))
        return WsdpVerdict::ofFault(element.text("faultcode").trimmed(), element.text("faultstring").trimmed());
    return WsdpVerdict::ofMessages(wsdpEach(element.child("vysledek"), "zprava", [](XmlNode zprava) {
        return WsdpMessage{uintFromXml(zprava.attribute("kod")), qstrcmp(zprava.attribute("uroven"), "CHYBA") == 0,
                           zprava.text().trimmed()};
    }));
}

QByteArray WsdpAnswer::file(XmlNode element) const
{
    if (const XmlNode include = element.child("Include")) {
        const QByteArray address = QByteArray::fromPercentEncoding(include.attribute("href"));
        const auto part = std::ranges::find(parts, address, [](const MimePart &each) { return "cid:" + each.id; });
        return part == parts.end() ? QByteArray() : part->content;
    }
    const QByteArray digits = QByteArray(element.raw()).simplified().replace(' ', "");
    const auto decoded = QByteArray::fromBase64Encoding(digits, QByteArray::AbortOnBase64DecodingErrors);
    return decoded ? *decoded : QByteArray();
}

quint64 wsdpId(XmlNode parent, const char *child)
{
    return QByteArray(parent.raw(child)).trimmed().toULongLong();
}

quint32 wsdpNumber(XmlNode parent, const char *child)
{
    return QByteArray(parent.raw(child)).trimmed().toUInt();
}
