#include "wsdp/links.h"

#include "foundation/net/services.h"

QString wsdpLink(WsdpLink link)
{
    const Services &sites = services();
    switch (link) {
    case WsdpLink::Viewer: return sitePage(sites.cadastreViewer, "/");
    case WsdpLink::Accounts: return sites.wsdpAccounts->trimmed();
    case WsdpLink::Outages:
        return sitePage(sites.cadastralOffice, "/Aplikace-DP-do-KN/Aplikace-DP-do-KN/Archiv-DP.aspx");
    case WsdpLink::Guide: return sitePage(sites.makerSite, "/oceneni/prihlaseni-wsdp/");
    }
    return {};
}
