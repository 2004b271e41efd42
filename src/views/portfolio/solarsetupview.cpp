#include "views/portfolio/solarsetupview.h"

#include "inspector/selection.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "views/portfolio/solarbuilding.h"

static PosudekMetodika &methodology()
{
    return *g_Posudek.metodika;
}

SolarSetupView::SolarSetupView(QWidget *parent)
    : MyFormView(parent)
{
    form.record([] { return &methodology().Solar; });
    form.group("Solární panely");
    form.edit(1007, "Panel Wp", &PM_Solar::nominal_Wp).alignRight();
    form.edit(1133, "Panel rozměr [mm]", &PM_Solar::rozmer_x).alignRight();
    form.edit(1134, "x", &PM_Solar::rozmer_y).alignRight().beside();
    addPrices();
    form.group("Výpočet dotace");
    form.label("Počítá se pouze pro rodinné domy");
    addOutput();
    form.DataToControls();
}

void SolarSetupView::addPrices()
{
    struct Band {
        const char *name;
        int fixId, perKwpId, textId;
        quint32 PM_Solar::*fix, PM_Solar::*perKwp;
        Text<200> PM_Solar::*text;
    };
    const auto add = [this](const Band &band) {
        const QString name = band.name;
        form.edit(band.fixId, "Pevná část ceny Kč", band.fix).named(name + ": pevná část ceny").grouped();
        form.edit(band.perKwpId, "+", band.perKwp).named(name + ": cena za kWp").grouped().unit("Kč / kWp").beside();
        form.longText(band.textId, "Popis", band.text).named(name + ": popis").lines(1, 4);
    };
    form.group("Výpočet ceny realizace");
    form.label("Cena realizace do 10 kWp :").heading();
    add({"Do 10 kWp", 1163, 1135, 1137, &PM_Solar::realizace_kc_fix, &PM_Solar::realizace_kc,
         &PM_Solar::realizace_txt});
    form.label("Cena realizace nad 10 kWp :").heading();
    add({"Nad 10 kWp", 1164, 1138, 1139, &PM_Solar::realizace10_kc_fix, &PM_Solar::realizace10_kc,
         &PM_Solar::realizace10_txt});
    form.label("Cena realizace nad kWp :").heading();
    form.edit(1155, {}, &PM_Solar::kWpX).named("Třetí pásmo: nad kWp").alignRight().beside();
    form.label("(hodnota větší než 10kWp - třetí volitelné pásmo pro výpočet)").beside();
    add({"Třetí pásmo", 1165, 1140, 1141, &PM_Solar::realizaceX_kc_fix, &PM_Solar::realizaceX_kc,
         &PM_Solar::realizaceX_txt});
}

void SolarSetupView::addOutput()
{
    form.group("Výstupní soubor - název");
    form.edit(1160, "Prefix", &PM_Solar::file_prefix);
    int number = 0;
    for (quint32 &piece : methodology().Solar.file_item) {
        FormItem &item = form.combo(1053 + number++, {}, &piece, PM_Solar::file_itemTable);
        item.named(QString("%1. část názvu").arg(number)).beside();
    }
    form.combo(1080, "Identifikátor v hlavičce výstupu", &PM_Solar::report_ident, PM_Solar::report_identTable);
    form.combo(1161, "Formát výstupního souboru", &PM_Solar::report_format, PM_Solar::report_formatTable);
    form.check(1002, "Vypisovat podrobnosti o trvání výpisu", &PM_Solar::report_timing);
}

void SolarSetupView::OnDataChanged(int id)
{
    methodology().changed |= id != 0;
    if (g_Selected.solar)
        g_SolarBuilding.UpdateSolarSummary();
}

void SolarSetupView::OnActivateView(bool active)
{
    if (!active)
        g_Posudek.Save(methodology());
}
