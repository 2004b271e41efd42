#include "wsdp/links.h"

#include "foundation/net/services.h"

static QString page(const QString &site, const char *path)
{
    const QString root = site.trimmed();
    return root.isEmpty() ? root : root.chopped(root.endsWith('/') ? 1 : 0) + path;
}

QString wsdpLink(WsdpLink link)
{
    const Services &sites = services();
    switch (link) {
    case WsdpLink::Viewer: return page(sites.cadastreViewer, "/");
    case WsdpLink::Accounts: return sites.wsdpAccounts->trimmed();
    case WsdpLink::Outages: return page(sites.cadastralOffice, "/Aplikace-DP-do-KN/Aplikace-DP-do-KN/Archiv-DP.aspx");
    case WsdpLink::Guide: return page(sites.makerSite, "/oceneni/prihlaseni-wsdp/");
    }
    return {};
}
