#include "views/chapters/places/installplaces.h"

#include "chapters/access.h"
#include "foundation/user.h"
#include "toolkit/frame/commandids.h"
#include "valuation/open/openvaluation.h"
#include "views/chapters/places/accessview.h"
#include "views/chapters/places/localityview.h"
#include "views/chapters/places/noiseview.h"
#include "views/shell/shell.h"

#include <QMenu>

static Pristupy &routes()
{
    return *g_Posudek.pristupy;
}

static void OpenPristupView(Documents &documents, quint64 routeId)
{
    documents.open(Pristup_View::kind, QString::number(routeId));
}

static bool wantsAnotherRoute()
{
    return user::show({.text = "Založit další přístup k nemovitostem ?\r\n\r\n  ANO - založí další nový přístup\r\n  "
                               "NE     - otevře existující přístup č. 1\r\n\r\nExistující přístupy najdete pod Údaje - "
                               "Upravit přístupy.",
                       .caption = "Nový přístup",
                       .heading = QString("Existující přístupy: %1").arg(routes().list.size()),
                       .icon = user::Icon::Question,
                       .buttons = user::Buttons::YesNo,
                       .proposesNo = true})
           == user::Answer::Yes;
}

// The one that is to be shown.
static const Pristup &provideRoute()
{
    const LoadedSheets &sheets = *g_Posudek.sheets;
    if (routes().list.empty())
        return addRoute(routes(), sheets, sheets.items.empty() ? 0 : sheets.items.front()->KU_Kod, {});
    return wantsAnotherRoute() ? addRoute(routes(), sheets, 0) : routes().list.front();
}

static void FillAccessRouteMenu(QMenu &menu, Documents &documents)
{
    for (const Pristup &route : routes().list)
        menu.addAction(look::icon("access"), route.FormatCaption(routes().numberOf(route.id)).replace('&', "&&"),
                       &documents, [&documents, id = route.id] { OpenPristupView(documents, id); });
}

static void addAccessRoutes(Shell &shell)
{
    Documents &documents = shell.documents();
    documents.add({.name = Pristup_View::kind,
                   .icon = "access",
                   .create = [](const QString &key) -> QWidget * {
                       return routes().find(key.toULongLong()) ? new Pristup_View(key.toULongLong()) : nullptr;
                   },
                   .refreshOn = {Notice::SubjectChanged}});
    shell.commands().on(
        ID_NEM_PR_ADD, [&documents] { OpenPristupView(documents, provideRoute().id); }, shell.withValuation());
    shell.commands().onMenu(
        ID_NEM_PR_EDIT, [&documents](QMenu &menu) { FillAccessRouteMenu(menu, documents); },
        shell.withValuation([] { return !routes().list.empty(); }, "Ocenění zatím nemá žádný přístup."));

    notices::receive(Notice::OpenAccessRoute, &shell, [&documents](const RouteNotice &data) {
        QWidget *before = documents.active();
        OpenPristupView(documents, data.id);
        if (before && !data.comesToFront)
            documents.activate(before);
    });
    // Hidden ones too, since their tabs carry the routes' numbers.
    notices::receive(Notice::AccessRoutesChanged, &shell, [&documents] {
        for (QWidget *view : documents.views(Pristup_View::kind)) {
            if (auto *access = static_cast<Pristup_View *>(view); access->route())
                access->refresh();
            else
                documents.close(view);
        }
    });
}

void installPlaces(Shell &shell)
{
    shell.addValuationView<View_Mistopis>(ID_NEM_MISTOPIS, "Místopis", "find-location", {Notice::SubjectChanged});
    shell.addValuationView<View_Hluk>(ID_NEM_HLUK, "Hluková zátěž", "audio-volume-high", {Notice::SubjectChanged});
    addAccessRoutes(shell);
}
