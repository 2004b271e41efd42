#include "views/chapters/monitoringview.h"

#include "chapters/monitoring.h"
#include "toolkit/forms/factlist.h"
#include "valuation/open/openvaluation.h"
#include "valuation/prices.h"

static constexpr int kindOfProperty = 1078, widestColumn = 440, linesOfPlace = 4;

View_Monitor::View_Monitor(QWidget *parent)
    : MyFormView(parent)
{
    form.record([] { return &*g_Posudek.ceny; });
    addIdentification();
    addFigures();
    refresh();
}

void View_Monitor::addIdentification()
{
    form.wide(2 * widestColumn + look::wideSpacing);
    form.group("Typ ocenění");
    form.combo(kindOfProperty, "Typ nemovitosti", &PosudekCeny::PredmetText, MonitorPropertyTypes).columns(30).fill();
    form.edit("Ze dne", &PosudekCeny::DatumKeDni).beside();
    form.label("Zprávu o monitoringu vypisuje seznam ocenění (Otevřít ocenění), jen ve skupině nazvané KLVB.").fill();
    form.group("Adresa").info("Adresa\r\n\r\nDoplňuje se z RUIAN podle největší oceňované stavby.");
    place = new FactList;
    form.add({}, place).fill();
}

void View_Monitor::addFigures()
{
    const auto number = [&](const QString &label, const FieldRef &field, const QString &unit) -> FormItem & {
        FormItem &item = form.edit(label, field).blankZero().unit(unit).columns(16).fill();
        return field.kind().kind == FieldKind::Integer ? item.grouped() : item;
    };
    const auto value = [&](const QString &label, const FieldRef &field) { number(label, field, "Kč").font(1.0, 600); };

    form.wide(widestColumn);
    form.group("Cenové údaje");
    value("Obvyklá cena", &PosudekCeny::ObvyklaCena);
    value("Cena dle modelu", &PosudekCeny::CenaModel);
    form.group("Věcná hodnota");
    value("Věcná hodnota", &PosudekCeny::VecnaHodnota);
    number("Reprodukční hodnota", &PosudekCeny::ReprodukcniHodnota, "Kč");
    number("Zastavěná plocha", &PosudekCeny::ZastavenaPlocha, "m2");
    number("Obestavěný prostor", &PosudekCeny::ObestavenyProstor, "m3");
    number("Podlahová plocha", &PosudekCeny::PodlahovaPlocha, "m2");
    number("Opotřebení", &PosudekCeny::VecnaOpotrebeni, "%");
    form.group("Porovnávací hodnota");
    value("Porovnávací hodnota", &PosudekCeny::PorovnavaciHodnota);
    number("Plocha", &PosudekCeny::PorovnavaciPlocha, "m2");
    number("Jednotková cena", &PosudekCeny::PorovnavaciJCena, "Kč/m2");

    form.column(widestColumn);
    form.group("Výnosová hodnota");
    value("Výnosová hodnota", &PosudekCeny::VynosovaHodnota);
    number("Plocha", &PosudekCeny::VynosovaPlocha, "m2");
    number("Hrubý výnos", &PosudekCeny::VynosovaHrubyVynos, "Kč");
    number("Obsazenost", &PosudekCeny::VynosovaObsazenost, "%");
    number("Náklady", &PosudekCeny::VynosovaNaklady, "Kč");
    number("Kapitalizace", &PosudekCeny::VynosovaKapitalizace, "%");
    form.group("Hodnota pozemku");
    value("Hodnota pozemku", &PosudekCeny::PozemkyHodnota);
    number("Výměra pozemku", &PosudekCeny::PozemkyVymera, "m2");
    form.group("Kupní cena");
    value("Kupní cena", &PosudekCeny::KupniCena);
    form.edit("Ze dne", &PosudekCeny::KupniCenaDatum);
}

void View_Monitor::refresh()
{
    PosudekCeny &ceny = *g_Posudek.ceny;
    FillIdentification(ceny, *g_Posudek.sheets);
    const MonitorPlace texts = describePlace(ceny);
    const auto degrees = [](double value) { return value == 0 ? QString() : QString::number(value, 'f', 9); };
    QList<FactList::Fact> facts = {{"Kraj", texts.region},
                                   {"Okres", texts.district},
                                   {"Obec", texts.municipality},
                                   {"Katastrální území", texts.territory},
                                   {"Adresa (ulice č.p.)", texts.address},
                                   {"DEF X", degrees(ceny.def_x)},
                                   {"DEF Y", degrees(ceny.def_y)}};
    for (auto &[name, value] : facts)
        if (value.isEmpty())
            value = "–";
    place->setColumns(facts, linesOfPlace);

    // A kind that the list lacks is shown as it is stored.
    ComboItems kinds = MonitorPropertyTypes;
    if (codeOfText(MonitorPropertyTypes, ceny.PredmetText, -1) < 0)
        kinds.front().text = ceny.PredmetText;
    form[kindOfProperty].setItems(kinds);
    form.DataToControls();
}

void View_Monitor::OnDataChanged(int id)
{
    PosudekCeny &ceny = *g_Posudek.ceny;
    ceny.changed |= id != 0;
    if (id == kindOfProperty)
        ceny.PredmetKod = quint32(codeOfText(MonitorPropertyTypes, ceny.PredmetText));
}

void View_Monitor::OnActivateView(bool active)
{
    if (!active)
        g_Posudek.Save(*g_Posudek.ceny);
}
