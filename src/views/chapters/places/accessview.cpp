#include "views/chapters/places/accessview.h"

#include "cadastre/registers/territorytables.h"
#include "cadastre/territory/ruianmanager.h"
#include "chapters/access.h"
#include "foundation/joined.h"
#include "foundation/net/services.h"
#include "foundation/notices.h"
#include "foundation/user.h"
#include "map/pictures/backgroundmap.h"
#include "map/pictures/chaptermaps.h"
#include "platform/platform.h"
#include "platform/webpage.h"
#include "reports/sections/sections.h"
#include "toolkit/forms/menu.h"
#include "valuation/access.h"
#include "valuation/open/openvaluation.h"
#include "valuation/open/registermatch.h"
#include "views/cadastre/viewerdialog.h"
#include "views/chapters/places/accessgrid.h"
#include "views/reports/writeandopen.h"

#include <QLabel>

namespace {

enum Control {
    TerritoryButton = 1060,
    SecondTerritory = 1008,
    CheckPrint = 1116,
    Delete = 1063,
    AutoFill = 1167,
    AutoFillGuide = 1300,
    LoadOwners = 1172,
    Surface = 1296,
    Verdict = 1347,
    ConditionText = 1299,
    Easements = 2309,
    FirstPreview = 1170,
    SecondPreview = 1171,
};

} // namespace

// One of the route's two maps, with a line that tells how far it is.
struct Pristup_View::MapPreview : BackgroundMap {
    MapPreview(const QString &name, quint32 Pristup::*base, const char *fileName, QObject *parent)
        : BackgroundMap(parent)
        , name(name)
        , base(base)
        , fileName(fileName)
    {
    }
    void tell(const QString &text) const
    {
        state->setText(name + ": " + text);
        state->setVisible(!text.isEmpty());
    }

    const QString name;
    quint32 Pristup::*const base;
    const QString fileName;
    FormItem *state = nullptr;
};

static constexpr char autoFillCaption[] = "Vyplnit automaticky";
static constexpr char findsRoads[] =
    "Z nastaveného KÚ vybere silnice a ostatní komunikace sousedící s předmětem ocenění v uvedeném KÚ.\r\n";
static constexpr char findsEasements[] =
    "Přidá povinné parcely na kterých je v LV věcné břemeno cesty, chůze, jízdy vzhledem k předmětu ocenění.\r\n";

static QString territoryText(quint32 KU)
{
    return KU ? QString("%1  %2").arg(KU).arg(KU_Table.name(KU)) : QString();
}

static bool isOwnerToBeLoaded(const PristupParcela &parcel)
{
    return parcel.vlastnik.isEmpty() && !parcel.valued && parcel.Pos != geo::Point();
}

// While no owner can be loaded.
static QString whyNoOwnerIsLoaded(const std::vector<PristupParcela> &parcels)
{
    const auto lacksOwner = [](bool valued) {
        return [valued](const PristupParcela &parcel) { return parcel.vlastnik.isEmpty() && parcel.valued == valued; };
    };
    if (parcels.empty())
        return "Nejdříve přidejte přístupové parcely.";
    if (std::ranges::any_of(parcels, lacksOwner(false)))
        return "U parcel bez vlastníka není známá poloha. Jejich vlastníka zapište do tabulky.";
    if (std::ranges::any_of(parcels, lacksOwner(true)))
        return "Vlastník chybí jen u oceňovaných parcel, kde není potřeba.";
    return "U všech parcel už je vlastník zadaný.";
}

// ---- the form

Pristup_View::Pristup_View(quint64 routeId, QWidget *parent)
    : MyFormView(parent)
    , routeId(routeId)
    , grid(new PristupNem_GridCtrl(routeId))
{
    form.record([this] { return route(); });
    form.alignEnds();
    addTitle();
    addParcels();
    form.wide();
    addRisk();
    form.column();
    addRoad();
    addMaps();
    // Tab goes on from the name to what else is needed.
    setTabOrder(form[SecondPreview].widget(), form[CheckPrint].widget());
    setTabOrder(form[CheckPrint].widget(), form[Delete].widget());
    connect(grid, &PristupNem_GridCtrl::parcelsChanged, this, &Pristup_View::OnParcelsChanged);
    refresh();
    QMetaObject::invokeMethod(this, &Pristup_View::offerAutoFill, Qt::QueuedConnection);
}

Pristup *Pristup_View::route() const
{
    return g_Posudek.pristupy->find(routeId);
}

void Pristup_View::addTitle()
{
    const QString purpose = "Název přístupu (vhodné vyplnit pro odlišení pokud je více než jeden přístup)";
    form.edit(1058, {}, &Pristup::nazev).heading().prompt(purpose).tip(purpose);
    form.button(CheckPrint, "Kontrolní tisk", "application-msword", [this] { OnCheckPrintMenu(); }).beside();
    form.button(Delete, "Vymazat přístup", "edit-delete", [this] { OnDeleteAccess(); }).beside();
}

void Pristup_View::addParcels()
{
    form.group("Přístupové parcely", 1304)
        .info("Přístupové parcely\r\n\r\nRiziko:\r\n  (vyhodnotí se automaticky podle vlastníka a věcných "
              "břemen)\r\n\r\n  ? (šedá) - nelze určit (není zadaný vlastník)\r\n  v (zelená) - není riziko\r\n      "
              "(komunikace státu, kraje, obce nebo zajištěné VB)\r\n  ! (oranžová) - JE RIZIKO (jiný vlastník)\r\n     "
              "S ikonou zámku nelze vyhodnocení změnit.\r\n     S ikonou tužky lze kliknutím na ikonu změnit je/není "
              "riziko.\r\n\r\nVlastník:\r\n  Doporučená metoda vyplňování je načtení vlastníků z nahlížení.\r\n  "
              "Případně lze vybrat z rozbalovacího seznamu nebo zapsat.\r\n\r\nVěcné břemeno z LV:\r\n  Doplňuje se "
              "pouze při automatickém vyplnění přístupů\r\n  (nelze zadat ručně)\r\n\r\nX (vymazat parcelu):\r\n  "
              "Parcelu lze (po potvrzovacím dotazu) vymazat z tabulky.");
    const auto territory = [this](quint32 Pristup::*KU) {
        return [this, KU] { return territoryText(route() ? route()->*KU : 0); };
    };
    const QString guide = QString(findsRoads) + findsEasements
                          + "Pokud pro přístup slouží parcela jiného využití, tak je nutné jí vybrat ručně z mapy (viz "
                            "návod na webu).";
    form.button(TerritoryButton, "Kat. území", {}, [this] { ChooseTerritory(); });
    form.computed(1007, {}, territory(&Pristup::KU1)).columns(30).beside();
    form.computed(SecondTerritory, "Kat. území 2", territory(&Pristup::KU2)).columns(30).beside();
    form.button(AutoFill, autoFillCaption, "tools-wizard", [this] { OnAutoFill(); }).beside().tip(guide);
    form.button(LoadOwners, "Načíst vlastníky z nahlížení KN", "globe", [this] { OnLoadOwners(); })
        .beside()
        .info("Načíst vlastníky z nahlížení KN\r\n\r\nPostupně otevře webovou stránku nahlížení KN pro všechny "
              "přístupové parcely bez zadaného vlastníka.\r\n\r\nNahlížení se otevře v integrovaném prohlížeči co umí "
              "analyzovat informace na stránce.\r\n\r\nUživatel musí nejdříve zadat captchu. \r\n\r\nProgram pak načte "
              "vlastníka a zavře okno prohlížeče.");
    grid->fitRows(2);
    form.add(1166, {}, grid).fill();
    form.info(AutoFillGuide, {}, guide);
    if (const QString page = services().accessGuide; !page.isEmpty())
        form[AutoFillGuide].link("Návod k nastavení přístupu na webu: " + page,
                                 [page] { platform::openWebPage(page); });
}

void Pristup_View::addRoad()
{
    form.group("Komunikace a její technický stav");
    form.label("Přístup a příjezd k nemovitostem je po:");
    form.radio(1295, "nezpevněné komunikaci", &Pristup::zpevnena, 0);
    form.radio(1293, "zpevněné komunikaci", &Pristup::zpevnena, 1).beside();
    form.combo(Surface, "povrch:", &Pristup::povrch, Pristup::povrchTable).editable();
    form.combo(1189, "Příjezdová komunikace", &Pristup::zavady_kod, &Pristup::zavady_txt, Pristup::zavadyTable)
        .tip("Závady komunikace technického charakteru\n\nZávady z právního stavu se vyhodnocují v následující sekci "
             "jako riziko.");
    defects = form.range([this] {
        form.combo(1190, "technické závady:", &Pristup::zavada, Pristup::zavadaTable).editable().fill();
        form.longText(1297, "Komentář k závadám", &Pristup::komentar)
            .lines(2)
            .userTexts(1351, "pristup_tech_komentar", UserTextPlace::AppendLine);
    });
}

void Pristup_View::addRisk()
{
    form.group("Rizika a právní řešení přístupu");
    form.add(Verdict, {}, new QLabel);
    form.label(1349, "Vyhodnocení rizika")
        .beside()
        .tip("Vyhodnocení rizika\n\nAktivuje se automaticky pokud je u některé z přístupových parcel označeno "
             "riziko.\n\nVyhodnocení se vypíše i do bloku Rizika.");
    risk = form.range([this] {
        form.longText(1298, {}, &Pristup::r_text).lines(3).userTexts(1352, "pristup_riziko", UserTextPlace::AppendLine);
        form.check(1002, " Podmínka platnosti ceny", &Pristup::is_podminka);
    });
    form.longText(ConditionText, {}, &Pristup::p_text)
        .named("Text podmínky")
        .lines(3)
        .userTexts(1353, "pristup_podminka", UserTextPlace::AppendLine);
    form.label(1348, "Seznam věcných břemen ve prospěch nemovitosti z LV")
        .tip("Seznam věcných břemen ve prospěch nemovitosti z LV\n\nVyplní se automaticky pokud jsou nějaká věcná "
             "břemena přístupu.\nNelze upravovat.\n\nVypíše se i do tisku přístupu.");
    form.longText(Easements, {}).lines(2).readOnly();
}

void Pristup_View::addMaps()
{
    form.group("Mapy přístupu", 1301)
        .info("Oblast mapy přístupu lze nastavit z hlavní mapy - tlačítko Přístup výřez (v ribbonu)");
    const auto addMap = [this](int number, int choice, int button, quint32 Pristup::*base, const auto &table,
                               const char *fileName) {
        const QString name = QString("Mapa %1").arg(number);
        auto *preview = new MapPreview(name, base, fileName, this);
        form.combo(choice, name, base, table).fill();
        form.button(button, "Náhled mapy", "map", [this, preview] { OnMapPreview(*preview); })
            .named(QString("Náhled mapy %1").arg(number))
            .beside();
        return preview;
    };
    MapPreview *const first = addMap(1, 1053, FirstPreview, &Pristup::map1, Pristup::map1Table, "Pristup1.png");
    MapPreview *const second = addMap(2, 1054, SecondPreview, &Pristup::map2, Pristup::map2Table, "Pristup2.jpg");
    for (MapPreview *preview : {first, second}) { // below both, so that neither button moves when a line comes or goes
        preview->state = &form.label({});
        preview->tell({});
    }
}

// ---- showing

void Pristup_View::refresh()
{
    Pristup *shown = route();
    if (!shown)
        return;
    setWindowTitle(QString("Přístup %1").arg(g_Posudek.pristupy->numberOf(routeId)));
    g_Posudek.pristupy->changed |= rateRoute(*shown);
    grid->refresh();
    form[Easements].setText(FormatAccessEasements(*g_Posudek.sheets, shown->KU1));
    form.DataToControls();
}

void Pristup_View::showSections(const Pristup &shown)
{
    const QString noMapChosen = "Nejdříve vyberte podklad mapy.";
    form[SecondTerritory].setVisible(shown.KU2);
    form[AutoFill].setEnabled(shown.KU1, "Nejdříve vyberte katastrální území.");
    form[AutoFillGuide].setVisible(shown.Parcely.empty());
    form[LoadOwners].setEnabled(std::ranges::any_of(shown.Parcely, isOwnerToBeLoaded),
                                whyNoOwnerIsLoaded(shown.Parcely));
    form[Surface].setVisible(shown.zpevnena == 1);
    defects.setVisible(shown.zavady_kod == Pristup::hasDefects);
    form[Verdict].icon(riskIcon(riskOf(shown)), 22);
    risk.setVisible(shown.is_riziko);
    form[ConditionText].setVisible(shown.is_riziko && shown.is_podminka);
    form[FirstPreview].setEnabled(shown.map1 != Pristup::noMap, noMapChosen);
    form[SecondPreview].setEnabled(shown.map2 != Pristup::noMap, noMapChosen);
}

void Pristup_View::OnDataChanged(int id)
{
    g_Posudek.pristupy->changed |= id != 0;
    if (const Pristup *shown = route())
        showSections(*shown);
}

void Pristup_View::OnActivateView(bool active)
{
    if (!active)
        g_Posudek.Save(*g_Posudek.pristupy);
}

// ---- commands

void Pristup_View::OnParcelsChanged()
{
    g_Posudek.pristupy->changed = true;
    refresh();
}

void Pristup_View::ChooseTerritory()
{
    ChoiceMenu menu;
    for (const quint32 KU : g_Posudek.sheets->territories())
        menu.add(KU, territoryText(KU));
    if (menu.isEmpty())
        return;
    const auto chosen = menu.choose(form[TerritoryButton].widget());
    Pristup *edited = route();
    if (!edited)
        return;
    edited->KU1 = quint32(chosen.value_or(edited->KU1));
    ComputeMapBox(*edited, *g_Posudek.sheets);
    OnParcelsChanged();
    notices::post(Notice::MapChanged);
}

static bool isTerritoryLoaded(quint32 KU)
{
    const auto area = g_RuianManager.FindKU(KU);
    return area && area->loaded;
}

void Pristup_View::offerAutoFill()
{
    if (!route() || !route()->Parcely.empty() || !isTerritoryLoaded(route()->KU1))
        return;
    const user::Answer answer = user::show({.text = QString(findsRoads) + "\r\n" + findsEasements + "\r\n",
                                            .caption = autoFillCaption,
                                            .heading = "Vyplnit přístupové parcely automaticky ?",
                                            .icon = user::Icon::Question,
                                            .buttons = user::Buttons::YesNo});
    if (answer == user::Answer::Yes)
        OnAutoFill();
}

void Pristup_View::OnAutoFill()
{
    if (!route())
        return;
    if (!isTerritoryLoaded(route()->KU1))
        return user::tell(joined({"RUIAN není načtený pro KÚ " + KU_Table.name(route()->KU1)
                                      + ".\r\n\r\nPřístupové parcely nelze vyhledat ani vybrat z mapy.",
                                  g_RuianManager.missingServer()},
                                 "\r\n\r\n"),
                          autoFillCaption);
    const FoundAccess found = findAccess(*g_Posudek.sheets, route()->KU1);
    if (found.isEmpty())
        return user::tell(
            "Nenalezeny žádné přístupové parcely.\r\n\r\nPřístupové parcely bude nutné vybrat ručně z mapy.",
            autoFillCaption);
    if (!user::confirm(found.text() + "\r\n\r\nPřidat ?", autoFillCaption, user::Icon::Information) || !route())
        return;
    found.addTo(*route());
    OnParcelsChanged();
    notices::post(Notice::MapChanged);
}

void Pristup_View::OnLoadOwners()
{
    for (std::size_t i = 0; route() && i < route()->Parcely.size(); ++i) {
        const PristupParcela asked = route()->Parcely[i];
        if (!isOwnerToBeLoaded(asked))
            continue;
        Web2Dlg viewer(viewerPageAt(asked.Pos), this);
        if (viewer.exec() != QDialog::Accepted || !route())
            return;
        for (PristupParcela &parcel : route()->Parcely)
            if (parcel.Id == asked.Id)
                parcel.vlastnik = viewer.owners();
        OnParcelsChanged();
    }
}

// Opens it once it is drawn, unless the window has been closed by then.
void Pristup_View::OnMapPreview(MapPreview &preview)
{
    const Pristup *shown = route();
    if (!shown)
        return;
    if (shown->mapBox().isEmpty())
        return user::tell("Oblast mapy přístupu není známa.\r\n\r\nVyberte katastrální území s předmětem ocenění, nebo "
                          "oblast nastavte v hlavní mapě tlačítkem Přístup výřez.",
                          "Náhled mapy");
    preview.tell("připravuje se ...");
    const QString path = g_Posudek.folders.work + '/' + preview.fileName;
    preview.draw(accessMap(g_Posudek, *shown, shown->*preview.base), path, [&preview, path](const MapPicture &picture) {
        preview.tell(picture.error);
        if (picture.isWritten())
            platform::openWithDesktop(path);
    });
}

void Pristup_View::OnCheckPrintMenu()
{
    enum Choice { ThisRoute = 1, AllRoutes };
    ChoiceMenu menu;
    menu.add(ThisRoute, "Vypsat do Wordu tento přístup");
    if (g_Posudek.pristupy->list.size() > 1)
        menu.line().add(AllRoutes, "Vypsat do Wordu všechny přístupy");
    const auto chosen = menu.choose(form[CheckPrint].widget(), ChoiceMenu::Below);
    const bool all = chosen == AllRoutes;
    if (!chosen
        || !confirmCheckPrint(all ? " - Všechny přístupy k nemovitosti" : " - Přístup k nemovitosti",
                              "Přístup k nemovitosti"))
        return;
    writeCheckPrint(all ? "Pristupy" : "Pristup", [&](Report &report) {
        for (const Pristup &listed : g_Posudek.pristupy->list)
            if (all || listed.id == routeId)
                WritePristup(report, g_Posudek, listed, 2);
    });
}

void Pristup_View::OnDeleteAccess()
{
    if (!user::confirm("Vymazat tento přístup ?\r\n\r\nVymazání je nevratné", "Vymazat přístup", user::Icon::Warning)
        || !route())
        return;
    std::ranges::for_each(route()->Parcely, forgetAccessParcel);
    Pristupy &routes = *g_Posudek.pristupy;
    std::erase_if(routes.list, [this](const Pristup &listed) { return listed.id == routeId; });
    routes.changed = true;
    grid->refresh();
    notices::post(Notice::AccessRoutesChanged);
    notices::post(Notice::MapChanged);
}
