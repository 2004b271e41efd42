#include "views/chapters/places/localityview.h"

#include "valuation/locality.h"
#include "valuation/open/openvaluation.h"
#include "views/chapters/places/mainpropertymap.h"

static Mistopis &locality()
{
    return *g_Posudek.mistopis;
}

// With a line before the centre, the wider centre and the outskirts, which the tens of the codes tell apart.
static ComboItems positionsInTown()
{
    ComboItems items;
    for (const IdText &position : Mistopis::PolohaVObciTable) {
        if (position.id % 10 == 1)
            items.append(ComboItem{separatorId, {}});
        items.append(ComboItem{position.id, position.text});
    }
    return items;
}

View_Mistopis::View_Mistopis(QWidget *parent)
    : MyFormView(parent)
{
    form.record([] { return &locality(); });
    addDescriptions();
    addPlace();
    addInspection();
    form.column();
    addMap();
    refresh();
}

void View_Mistopis::addDescriptions()
{
    form.group("Místopis: charakteristika obce, poloha nemovité věci v obci");
    form.longText(1249, {}, &Mistopis::char_obce)
        .lines(4)
        .userTexts(4001, "mistopis_char_obce", UserTextPlace::AppendLine);
    form.group("Celkový popis nemovitosti", 1358)
        .info("Celkový popis nemovitosti\r\n\r\nZde se uvede celkový popis nemovitosti.\r\n\r\nPro jednoduché "
              "nemovitosti tento popis postačí (u jednotlivých nemovitostí se pak už nemusí uvádět).\r\n\r\nPro "
              "složitější celky - např. areály se zde popíše celek a jednotlivé nemovitosti lze ještě volitelně popsat "
              "na jejich datových kartách.");
    form.longText(1082, {}, &Mistopis::popis).lines(4);
}

void View_Mistopis::addPlace()
{
    form.group("Využití, poloha a dostupnost", 8601)
        .info("Údaje povinné v ocenění pro banky\r\n\r\nV ostatních typech ocenění jde o volitelné údaje.");
    form.combo(1054, "Využití nemovitostí", &Mistopis::Vyuziti, &Mistopis::Vyuziti_txt, Mistopis::VyuzitiTable);
    form.combo(1053, "Poloha v obci", &Mistopis::PolohaVObci, &Mistopis::PolohaVObci_txt, positionsInTown());
    form.combo(1080, "Okolí nemovitosti", &Mistopis::OkoliNemovitosti, &Mistopis::OkoliNemovitosti_txt,
               Mistopis::OkoliNemovitostiTable);

    const auto addMeans = [this](const QString &heading, int firstBit, int lastBit) {
        form.label(heading);
        for (int bit = firstBit; bit <= lastBit; ++bit) {
            FormItem &means = form.checkBit(1001 + bit, codeText(Mistopis::DopravniDostupnostTable, bit),
                                            &Mistopis::DopravniDostupnost, bit);
            if (bit > firstBit)
                means.beside();
        }
    };
    addMeans("Dopravní dostupnost (do 10 minut pěšky)", 1, 3);
    addMeans("Dopravní dostupnost (do 10 minut autem)", 4, 5);
}

void View_Mistopis::addInspection()
{
    form.group("MÍSTNÍ ŠETŘENÍ A PROHLÍDKA", 1379)
        .info("Místní šetření a prohlídka\r\n\r\nZadané údaje se tisknou ve výpisu do kapitoly Podklady.");
    form.edit(1180, "Místní šetření proběhlo", &Mistopis::prohlidka_datum).needed("Datum");
    form.longText(1083, "za účasti", &Mistopis::prohlidka_ucast)
        .lines(2)
        .userTexts(4003, "prohlidka_osoby", UserTextPlace::AppendAfterComma);
}

void View_Mistopis::addMap()
{
    form.group("Přehledová mapa okolí", 1298)
        .info("Přehledová mapa okolí (10 až 30 km okolo hlavní nemovitosti)\r\n\r\nPro nemovitosti v menších sídlech "
              "může být vhodné k místopisu přidat přehledovou mapu širšího okolí.\r\n(můžou to požadovat "
              "banky)\r\n\r\nMapa používá podklad ČÚZK, protože jsou na něm lépe viditelné sídelní celky.\r\n\r\nMapu "
              "lze zapnout a nastavit rozsah tlačítkem 'Nastavit mapu'");
    const auto shown = [] { return surroundingsOfMainProperty("Mistopis.png", locality().Mapa_Okoli, localityMap); };
    const auto setDistance = [](quint32 kilometres) {
        locality().Mapa_Okoli = kilometres;
        locality().changed = true;
    };
    map = new FormMap(form, {.unit = "km", .distances = {10, 20, 30}, .shown = shown, .setDistance = setDistance});
}

void View_Mistopis::refresh()
{
    form.DataToControls();
    map->update();
}

void View_Mistopis::OnDataChanged(int id)
{
    locality().changed |= id != 0;
}

void View_Mistopis::OnActivateView(bool active)
{
    if (!active)
        g_Posudek.Save(locality());
}
