// An answer of the cadastre's web services. Its elements are known by their local names, since the prefixes vary.
#pragma once

#include "foundation/xml.h"
#include "wsdp/multipart.h"
#include "wsdp/verdict.h"

struct HttpReply;

class WsdpAnswer {
public:
    WsdpVerdict verdict;
    QByteArray received; // whatever has come, also what can't be understood

    // Of a request that was never sent.
    explicit WsdpAnswer(WsdpVerdict verdict = {WsdpVerdict::NotSent});
    explicit WsdpAnswer(const HttpReply &reply);

    // The element within the SOAP body, such as <NajdiParceluResponse>; a missing one when there is none.
    XmlNode response() const;
    // The file that an element holds or refers to; empty when there is none or it is damaged.
    QByteArray file(XmlNode element) const;

private:
    bool readEnvelope(const QByteArray &bytes);
    WsdpVerdict judge() const;

    std::unique_ptr<XmlDocument> document = std::make_unique<XmlDocument>();
    std::vector<MimePart> parts;
};

// The number in a child element; 0 when it has none, or one too large to be held.
quint64 wsdpId(XmlNode parent, const char *child);
quint32 wsdpNumber(XmlNode parent, const char *child);

// Reads each child of that name.
template <class Read> auto wsdpEach(XmlNode parent, const char *name, Read read)
{
    std::vector<decltype(read(parent))> items;
    for (XmlNode child : parent.children())
        if (child.is(name))
            items.push_back(read(child));
    return items;
}
