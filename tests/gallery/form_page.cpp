#include "gallery.h"

#include "toolkit/forms/formview.h"
#include "toolkit/look/look.h"

namespace {

struct Route {
    Text<80> nazev = "Příjezd z ulice Dlouhá";
    quint8 zpevnena = 1;
    Text<40> povrch = "asfaltový";
    quint32 zavady_kod = 2;
    Text<40> zavady_txt = "vykazuje";
    Text<80> zavada = "ztížené podmínky v zimním období";
    Text<800> komentar = "Komunikace není v zimním období udržována.";
    Text<4000> r_text = "Přístup vede přes parcelu 1558/9 ve vlastnictví Obecních lesů s.r.o.\r\nRiziko lze odstranit "
                        "zřízením služebnosti cesty.";
    bool is_podminka = true;
    Text<4000> p_text = "Cena platí za podmínky zřízení služebnosti.";
    double sirka = 3.5, cena = 1234567.4;
    quint32 pocet = 0;
    quint64 ico = 12345678;
    DateDMY ke_dni = {31, 1, 2026}, zpracovano;
    quint32 map1 = 1;
};

constexpr IdText defectStates[] = {{0, ""}, {1, "nevykazuje"}, {2, "vykazuje"}};
constexpr IdText maps[] = {{99, "-- bez mapy--"}, {0, "bez podkladu (jen hranice a popis parcel)"}, {1, "OSM mapa"}};
const QStringList Povrchy = {"", "štěrkový", "betonové silniční panely", "asfaltový", "zámková dlažba"};
const QStringList obstacles = {"", "omezený příjezd", "omezený průjezd", "ztížené podmínky v zimním období"};

enum Control { Unpaved = 1295, Paved = 1293, Surface = 1296, HasDefects = 1189, HasCondition = 1002, Condition = 1299 };

class RouteView : public MyFormView {
public:
    RouteView()
    {
        form.record([this] { return &route; });
        form.edit(1058, "Název přístupu (vhodné vyplnit pro odlišení pokud je více než jeden přístup)", &Route::nazev)
            .heading();
        form.edit(1007, "Kat. území").columns(24).readOnly().setText("665061  Kladno");
        form.button(1167, "Vyplnit\n automaticky", "tools-wizard", [] {}).beside().primary();
        form.button(1172, "  Načíst vlastníky\nz nahlížení KN", "view-refresh", [] {}).beside();

        form.group("Komunikace a její technický stav");
        form.label(1290, "Přístup a příjezd k nemovitostem je po:");
        form.radio(Unpaved, "nezpevněné komunikaci", &Route::zpevnena, 0).beside();
        form.radio(Paved, "zpevněné komunikaci", &Route::zpevnena, 1).beside();
        form.combo(Surface, "povrch:", &Route::povrch, Povrchy).editable().beside();
        form.combo(HasDefects, "Příjezdová komunikace", &Route::zavady_kod, &Route::zavady_txt, defectStates)
            .tip("Závady komunikace technického charakteru\n\nZávady z právního stavu se vyhodnocují jako riziko.");
        defects = form.range([this] {
            form.combo(1190, "technické\nzávady:", &Route::zavada, obstacles).editable().beside();
            form.longText(1297, "Komentář k závadám", &Route::komentar)
                .userTexts(1351, "pristup_tech_komentar", UserTextPlace::AppendLine);
        });

        form.group("Rizika a právní řešení přístupu");
        form.warning(1347, "Přístup vede přes parcelu 1558/9, která nemá zajištěný přístup.");
        form.longText(1298, "Vyhodnocení rizika", &Route::r_text)
            .userTexts(1352, "pristup_riziko", UserTextPlace::AppendLine);

        form.group("Podmínka");
        form.groupCheck(HasCondition, " Podmínka platnosti ceny", &Route::is_podminka);
        form.longText(Condition, {}, &Route::p_text).userTexts(1353, "pristup_podminka", UserTextPlace::AppendLine);

        form.group("Čísla a data");
        form.edit(1011, "IČO", &Route::ico).blankZero();
        form.edit(1012, "Počet", &Route::pocet).max(150).blankZero().needed().beside();
        form.edit(1013, "Šířka [m]", &Route::sirka).info("Šířka zpevněné části.\n\nMěří se v nejužším místě.").beside();
        form.edit(1179, "Zpracováno", &Route::zpracovano).needed("Datum");
        form.edit(1195, "Ke dni", &Route::ke_dni).beside();
        form.computed(1224, "Porovnávací hodnota\n(zaokrouhleno)   ", &Route::cena).unit("Kč").result();

        form.group("Mapy přístupu");
        form.combo(1053, "Mapa 1", &Route::map1, maps);
        form.button(1170, " Náhled\nmapy", "document-open", [] {}).beside();

        form.column();
        form.info(1302, "Načíst vlastníky z nahlížení KN",
                  "Postupně otevře webovou stránku nahlížení KN pro všechny přístupové parcely bez zadaného "
                  "vlastníka.\r\n\r\nUživatel musí nejdříve zadat captchu.\r\n\r\n")
            .link("Návod k nastavení přístupu na webu", [] {});
        form.info(1304, "Přístupové parcely",
                  "Riziko:\r\n  (vyhodnotí se automaticky podle vlastníka a věcných břemen)\r\n\r\n  ? (šedá) - nelze "
                  "určit (není zadaný vlastník)\r\n  v (zelená) - není riziko\r\n  ! (oranžová) - JE RIZIKO");
        form.DataToControls();
    }

protected:
    void OnDataChanged(int id) override
    {
        if (id == 0 || id == Paved || id == Unpaved)
            form[Surface].setVisible(route.zpevnena == 1);
        if (id == 0 || id == HasDefects)
            defects.setVisible(route.zavady_kod == 2);
        if (id == 0 || id == HasCondition)
            form[Condition].setVisible(route.is_podminka);
    }

private:
    Route route;
    FormRange defects;
};

const GalleryPage page("Formulář", [] { return new RouteView; });

} // namespace
