#include "views/datacard/landcosttab.h"

#include "foundation/number.h"
#include "toolkit/forms/infobox.h"

static constexpr int UnitPrice = 1008, PartArea = 1010, CutArea = 1015;

View_DKarta_Poz_Nakladova::View_DKarta_Poz_Nakladova(const CardKey &key, QWidget *parent)
    : CardTab(key, parent)
{
    using Land = DKarta_NakladovaP;
    constexpr int width = 14;
    const QString heading = "Věcná hodnota pozemku";
    bindPart<Land>();
    form.wide(900);
    method = form.range([&] {
        form.group(heading, 1211);
        form.computed(1007, "Výměra", &Land::zbyla_vymera).unit("m2");
        form.edit(UnitPrice, "Směrná cena /m2", &Land::cena_m2).blankZero().unit("Kč").columns(width);
        form.computed(1009, heading, &Land::zbyla_hodnota).blankZero().unit("Kč");
        form.check(1002, "ohodnotit část pozemku jinou směrnou cenou", &Land::rozdelit);
        ownPart = form.range([&] {
            form.edit(PartArea, "Výměra části", &Land::cast_vymera).blankZero().unit("m2").columns(width);
            form.add(CutArea, {}, new InfoBox({}, {}, InfoBox::Danger)).named("Výměra se nevejde").fill();
            form.edit(1011, "Směrná cena části /m2", &Land::cast_cena_m2).blankZero().unit("Kč").columns(width);
            form.computed(1012, "Věcná hodnota části pozemku", &Land::cast_hodnota).blankZero().unit("Kč");
        });
    });
    result = addResult(1014, 1013, "Věcná hodnota celkem", [this] { return land().vecna_hodnota_parcela; });
    addHelp(
        1300, heading,
        "Směrná cena pozemku se automaticky uplatní na celou výměru (podle LV).\r\n\r\nČást pozemku lze volitelně "
        "ohodnotit jinou směrnou cenou.\r\nVýměra základní části se pak automaticky sníží (až na nulu).\r\nV tabulce "
        "Cenové údaje a v Přehledu nemovitostí je pak (průměrná) jednotková cena označena znakem suma.\r\n\r\n");
}

// Runs before the calculation, which cuts what doesn't fit.
void View_DKarta_Poz_Nakladova::OnDataChanged(int id)
{
    if (id == PartArea)
        land().cast_vymera_zadana = 0;
}

void View_DKarta_Poz_Nakladova::showCard()
{
    ownPart.setVisible(land().rozdelit);
    form[CutArea].setVisible(land().rozdelit && land().cast_vymera_zadana != 0);
    form[CutArea].setText(QString("Zadáno %1 m2, do pozemku se vejde jen %2 m2.")
                              .arg(FormatGrouped0(land().cast_vymera_zadana), FormatGrouped0(land().cast_vymera)));
    form[UnitPrice].needed(card().CenyRekap.needsGuidePrice(card().DK_Typ) ? "Vyplňte" : "");
    method.setEnabled(card().UsesNakladovaPozemek());
    result.setEnabled(card().UsesNakladovaPozemek());
}
