#include "toolkit/browser/browserdialog.h"

#include "foundation/user.h"

#include <QLineEdit>
#include <QScreen>

namespace {

enum Control { Address = 1031, ClearData = 1063, Page = 1290 };

constexpr struct {
    int id;
    WebView::Action action;
    const char *icon, *tip;
} actionButtons[] = {
    {1291, WebView::Back, "go-previous", "Zpět"},
    {1292, WebView::Forward, "go-next", "Vpřed"},
    {1293, WebView::Stop, "process-stop", "Zastavit načítání"},
    {1294, WebView::Reload, "view-refresh", "Načíst stránku znovu"},
};

} // namespace

static constexpr char clearCaption[] = "Vymazat cache prohlížeče";

BrowserDialog::BrowserDialog(QWidget *parent)
    : MyDialog(parent)
    , browser(new CWebBrowser)
{
    setWindowTitle("Internetový prohlížeč");
    setWindowFlag(Qt::WindowMaximizeButtonHint);
    resize(screen()->availableSize()); // some desktops maximise no dialog
    setWindowState(Qt::WindowMaximized);
}

void BrowserDialog::addBrowser(const QString &firstPage)
{
    for (const auto &button : actionButtons) {
        FormItem &item = form.button(button.id, {}, button.icon, [this, &button] { browser->trigger(button.action); });
        item.tip(button.tip).setEnabled(false);
        if (&button != actionButtons)
            item.beside();
        connect(browser, &CWebBrowser::actionsChanged, this,
                [this, &item, &button] { item.setEnabled(browser->isPossible(button.action)); });
    }
    form.edit(Address, {}).named("Adresa stránky").readOnly().beside().fill();
    form.button(ClearData, {}, "edit-clear-history", [this] { OnClearBrowserData(); }).beside().tip(clearCaption);
    form.add(Page, {}, browser).named("Webová stránka").fill();

    connect(browser, &CWebBrowser::navigated, this, [this] {
        form[Address].setText(browser->GetSource());
        form[Address].widget<QLineEdit>()->home(false); // the site is what must be seen
    });
    browser->Navigate(firstPage);
    browser->setFocus();
}

void BrowserDialog::OnClearBrowserData()
{
    if (user::confirm("Vymazat cookies a cache prohlížeče ?\r\n\r\nZruší všechna uložená přihlášení a další "
                      "údaje.\r\n\r\nMůže pomoci při problémech s načítáním stránek.",
                      clearCaption, user::Icon::Warning))
        browser->clearData();
}
