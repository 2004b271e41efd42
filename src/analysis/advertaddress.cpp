#include "analysis/advertaddress.h"

#include "foundation/net/services.h"
#include "foundation/number.h"

#include <QUrl>

Portal portalOfAdvert(const QString &address)
{
    const auto isBelow = [&address](const QString &site, const QString &path) {
        const QString beginning = sitePage(site, path);
        return !beginning.isEmpty() && address.startsWith(beginning);
    };
    if (isBelow(services().sreality, "/detail/"))
        return Portal::Sreality;
    return isBelow(services().secondPortal, "/detail") ? Portal::Second : Portal::None;
}

quint64 srealityNumber(const QString &address)
{
    return uint64FromXml(qUtf8Printable(QUrl(address).fileName()));
}

QString advertKey(const QString &address)
{
    // The rest of its path tells the kind and the place, which the portal rewords.
    if (const quint64 number = portalOfAdvert(address) == Portal::Sreality ? srealityNumber(address) : 0)
        return QString::number(number);
    return address.section('?', 0, 0).section('#', 0, 0);
}
