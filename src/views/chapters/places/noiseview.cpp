#include "views/chapters/places/noiseview.h"

#include "foundation/net/services.h"
#include "map/tiles/captions.h"
#include "platform/webpage.h"
#include "valuation/noise.h"
#include "valuation/open/openvaluation.h"
#include "views/chapters/places/mainpropertymap.h"

#include <QLabel>

namespace {

enum Control { Evaluate = 2308, Legend = 1382 };

} // namespace

static Hluk &noise()
{
    return *g_Posudek.hluk;
}

View_Hluk::View_Hluk(QWidget *parent)
    : MyFormView(parent)
{
    form.record([] { return &noise(); });
    form.check(Evaluate, "Vyhodnotit hlukové zatížení", &Hluk::Enable).heading();
    form.wide();
    findings = form.range([this] { addFindings(); });
    addMap();
    form.column(560);
    addExplanation();
    refresh();
}

void View_Hluk::addFindings()
{
    form.group("Vyhodnocení");
    form.combo(1381, "Hluk  Ldvn [dB]", &Hluk::Ldvn, &Hluk::Ldvn_txt, Hluk::LdvnTable);
    form.label("Popis skutečností z prohlídky");
    form.longText(1180, {}, &Hluk::Prohlidka).lines(2).userTexts(4001, "hluk_prohlidka", UserTextPlace::AppendLine);
}

void View_Hluk::addMap()
{
    form.group("Hluková mapa", 1298);
    const auto shown = []() -> std::optional<ShownMap> {
        if (!noise().Enable)
            return {};
        return surroundingsOfMainProperty("Hluk2022.png", noise().Mapa_Okoli, noiseMap);
    };
    const auto setDistance = [](quint32 metres) {
        noise().Mapa_Okoli = metres;
        noise().changed = true;
    };
    map = new FormMap(
        form, {.unit = "m", .distances = {20, 50, 100, 200, 500, 1000}, .shown = shown, .setDistance = setDistance});
    auto *legend = new QLabel;
    legend->setPixmap(QPixmap::fromImage(noiseLegend({.pixelRatio = devicePixelRatioF()})));
    form.add(Legend, {}, legend).named("Legenda hlukové mapy").beside();
    connect(map, &FormMap::pictureShown, this, [this](bool shown) { form[Legend].setVisible(shown); });
}

void View_Hluk::addExplanation()
{
    form.plain();
    FormItem &box =
        form.info(1300, {},
                  "Jedná se o ekologickou zátěž, u které se posuzuje míra hluku v dané lokalitě.\r\n"
                  "Pro posouzení míry hluku rozeznáváme hluk z dopravy a hluk z výroby.\r\n"
                  "Míra znečištění se vyhodnotí z hlukové mapy (pokud je k dispozici) a při prohlídce.\r\n\r\n"
                  "Hluková mapa 2022 pokrývá plně 7 hlavních aglomerací :\r\n"
                  " Praha, Brno, Ostrava, Ústí nad Labem - Teplice, Liberec, Plzeň, Olomouc.\r\n"
                  "Mimo aglomerace pouze:\r\n"
                  " Hlavní silnice s > 3 000 000 vozidel za rok.\r\n"
                  " Hlavní železnice s > 30 000 vlaků za rok.\r\n"
                  " Hlavní letiště s > 50 000 lety za rok.\r\n"
                  "Vždy je třeba zohlednit zjištění z prohlídky.");
    if (const QString page = services().noiseMapPage; !page.isEmpty())
        box.link(page, [page] { platform::openWebPage(page); });
}

void View_Hluk::OnDataChanged(int id)
{
    noise().changed |= id != 0;
    if (id == 0 || id == Evaluate) {
        findings.setVisible(noise().Enable);
        map->update();
    }
}

void View_Hluk::OnActivateView(bool active)
{
    if (!active)
        g_Posudek.Save(noise());
}
