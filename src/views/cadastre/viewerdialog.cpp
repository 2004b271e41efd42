#include "views/cadastre/viewerdialog.h"

#include "cadastre/ownerspage.h"
#include "foundation/geo/projections.h"
#include "foundation/net/services.h"

QString viewerPageAt(const geo::Point &point)
{
    geo::Point krovak;
    geo::g_MercatorToKrovak.forward(point, krovak);
    return sitePage(services().cadastreViewer,
                    QString("/MapaIdentifikace.aspx?l=KN&x=%1&y=%2").arg(krovak.x, 0, 'f', 0).arg(krovak.y, 0, 'f', 0));
}

Web2Dlg::Web2Dlg(const QString &address, QWidget *parent)
    : BrowserDialog(parent)
{
    form.wide(QWIDGETSIZE_MAX);
    addBrowser(address);
    cancelButton(2, "Zavřít");
    connect(browser, &CWebBrowser::loaded, this, &Web2Dlg::OnNavigationCompleted);
}

// Half of a page would pass for a shorter list of owners, and the browser may have begun the next page by now.
void Web2Dlg::OnNavigationCompleted()
{
    browser->ExecuteScript("document.readyState == 'loading' ? '' : document.documentElement.innerHTML",
                           [this](const QString &page) { OnPageText(page); });
}

void Web2Dlg::OnPageText(const QString &page)
{
    if (const auto read = readOwnersPage(page)) {
        ownersText = *read;
        accept();
    }
}
