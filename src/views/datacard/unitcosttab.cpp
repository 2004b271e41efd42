#include "views/datacard/unitcosttab.h"

namespace {

using Cost = DKarta_Jedn_Nakladova;

enum Control { TooLarge = 1301, MainRooms = 1019 };
constexpr int areaBox = 1243, figureWidth = 12;

// The sums of the table of areas that a unit may be priced by.
constexpr struct {
    int id;
    Cost::AreaSource source;
    double DKarta_Vymery::*area;
    const char *text;
} sums[] = {
    {1018, Cost::FloorArea, &DKarta_Vymery::PodlahovaPlocha, "Podlahová plocha celkem  %1 m2"},
    {MainRooms, Cost::MainRooms, &DKarta_Vymery::PPHlavnichMistnosti,
     "Podlahová plocha jednotky  %1 m2 (bez sklepů, zázemí a balkónů)"},
    {6103, Cost::CountableArea, &DKarta_Vymery::ZapocitatelnaPlocha, "Započitatelná plocha  %1 m2"},
};

} // namespace

View_DKarta_Jedn_Nakladova::View_DKarta_Jedn_Nakladova(const CardKey &key, QWidget *parent)
    : CardTab(key, parent)
{
    const QString heading = "Nákladová hodnota jednotky";
    bindPart<Cost>();
    form.wide(900);
    form.group(heading, 1211);
    for (const auto &sum : sums)
        form.radio(sum.id, sum.text, &Cost::vymera_zdroj, sum.source);
    form.radio(6104, "jiná výměra", &Cost::vymera_zdroj, Cost::EnteredArea);
    form.warning(TooLarge, "Zapněte je na záložce Výměry, nebo zvolte jinou výměru.",
                 "Výměra obsahuje i sklepy, zázemí a balkóny: započitatelné plochy jsou vypnuté !");
    form.edit(areaBox, "Výměra [m2]", &Cost::vymera).blankZero().alignRight().columns(figureWidth);
    form.edit(1248, "Cena /m2", &Cost::cena_m2).blankZero().unit("Kč").columns(figureWidth).beside();
    form.group("Nákladová metoda (jednotka po opotřebení)");
    form.computed(2225, "Opotřebení [%]", [this] { return part<DKarta_TechStav>().opotrebeni; }).blankZero().columns(6);

    addResult(1837, 1836, "Reprodukční hodnota jednotky", [this] { return cost().reprodukcni_hodnota; });
    addResult(1014, 1013, "Věcná hodnota jednotky", [this] { return cost().vecna_hodnota; });
    addHelp(1300, heading,
            "Vyplňte nejdříve výčet místností v porovnávací metodě.\r\nNákladová pak výměry může převzít.\r\n\r\n"
            "Opotřebení se vyplňuje v technickém stavu.");
}

void View_DKarta_Jedn_Nakladova::showCard()
{
    const DKarta_Vymery &areas = part<DKarta_Vymery>();
    for (const auto &sum : sums)
        form[sum.id].setText(QString(sum.text).arg(areas.*sum.area, 0, 'f', 2));
    const bool knowsMainRooms = Cost::knowsMainRooms(areas);
    form[MainRooms].setEnabled(knowsMainRooms);
    form[MainRooms].info(knowsMainRooms ? ""
                                        : "Sklepy, zázemí a balkóny rozliší jen započitatelné plochy, které jsou "
                                          "na záložce Výměry vypnuté.");
    form[TooLarge].setVisible(!knowsMainRooms && cost().vymera_zdroj == Cost::MainRooms);
    form[areaBox].setReadOnly(cost().vymera_zdroj != Cost::EnteredArea);
}
