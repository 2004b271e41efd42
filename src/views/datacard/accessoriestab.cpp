#include "views/datacard/accessoriestab.h"

#include "datacard/accessoryplaces.h"
#include "toolkit/forms/menu.h"
#include "valuation/open/openvaluation.h"

// The texts of one kind of accessory, and the ids of its controls in their order.
struct AccessorySection {
    const char *heading, *descriptionLabel;
    std::vector<AccessoryPlace> (*places)(const KN_Jednotka &unit);
    int used, amount, price, securing, property, propertyMenu, description, document;
};

namespace {

using Accessories = DKarta_Jedn_Prislusenstvi;

constexpr AccessorySection garages = {"Garáže a vnitřní stání náležející k jednotce (nezapsané v KN vlastnictvím)",
                                      "Popis garáže / stání",
                                      buildingPlaces,
                                      1002,
                                      1007,
                                      1216,
                                      1080,
                                      1217,
                                      1218,
                                      1202,
                                      1053};
constexpr AccessorySection outdoorPlaces = {
    "Venkovní parkovací stání náležející k jednotce  (nezapsané v KN vlastnictvím)",
    "Popis stání",
    parcelPlaces,
    1214,
    1008,
    1219,
    1081,
    1221,
    1220,
    1204,
    1054};
constexpr AccessorySection frontGarden = {"Předzahrádka  náležející k jednotce  (nezapsaná v KN vlastnictvím)",
                                          "Popis předzahrádky",
                                          parcelPlaces,
                                          1215,
                                          1009,
                                          1010,
                                          1082,
                                          1223,
                                          1222,
                                          1206,
                                          1055};

template <class Accessory> void addPrice(Form &form, const AccessorySection &section)
{
    const auto add = [&form](int id, const char *label, const FieldRef &field, int width) -> FormItem & {
        return form.edit(id, label, field).blankZero().alignRight().columns(width).needed();
    };
    if constexpr (std::same_as<Accessory, DKarta_Predzahradka>) {
        add(section.amount, "Výměra m2", &Accessory::vymera, 8);
        add(section.price, "Jednotková cena /m2", &Accessory::cena_m2, 10).unit("Kč").beside();
        form.computed(1011, "Cena", &Accessory::cena).blankZero().unit("Kč").columns(10).beside();
    } else {
        add(section.amount, "Počet stání", &Accessory::stani, 8);
        add(section.price, "Cena", &Accessory::cena, 12).unit("Kč").beside();
    }
}

} // namespace

View_DKarta_Jedn_Prislusenstvi::View_DKarta_Jedn_Prislusenstvi(const CardKey &key, QWidget *parent)
    : CardTab(key, parent)
{
    form.wide(900);
    addSection(&Accessories::Stani_vnitrni, garages);
    addSection(&Accessories::Stani_venkovni, outdoorPlaces);
    addSection(&Accessories::Predzahradka, frontGarden);
    addHelpTexts();
}

template <class Accessory>
void View_DKarta_Jedn_Prislusenstvi::addSection(Accessory Accessories::*member, const AccessorySection &section)
{
    form.record([this, member] { return &(accessories().*member); });
    form.group({});
    form.groupCheck(section.used, section.heading, &Accessory::used).heading();
    addPrice<Accessory>(form, section);
    form.combo(section.securing, "Zajištění", &Accessory::zajisteni, Accessories::zajisteniTable)
        .fill()
        .needed("Vyberte formu zajištění");
    form.edit(section.property, "Nemovitost", &Accessory::nemovitost)
        .fill()
        .needed("Vyberte nebo zapište nemovitost")
        .sideButton(section.propertyMenu, "go-next", "Vybrat nemovitost",
                    [=, this] { chooseProperty(member, section); });
    form.edit(section.description, section.descriptionLabel, &Accessory::popis).fill();
    form.edit(section.document, "Podle dokumentu", &Accessory::dokument).fill();
}

void View_DKarta_Jedn_Prislusenstvi::addHelpTexts()
{
    addHelp(1304, "Příslušenství jednotky nezapsané v KN",
            "Zde uvedené informace se vypíšou k jednotce.\r\nCeny zde uvedené se připočtou (pouze) k porovnávací "
            "hodnotě.\r\nPokud se provádí nákladová a výnosová metoda tak je potřebné v nich příslušenství patřičně "
            "zohlednit.");
    addHelp(1300, "Garáže, vnitřní parkovací stání nezapsané v KN",
            "Zde se uvedou pouze garáže / vnitřní parkovací stání nezapsané v KN\r\n\r\nZajištěná jako \r\n - výhradní "
            "právo užívání části společných prostor z prohlášení vlastníka.\r\n - nebo jiným smluvním "
            "způsobem\r\n\r\n\r\nGaráž zapsaná v KN jako\r\n - samostatná nebytová jednotka nebo\r\n - podíl na "
            "nebytové jednotce\r\n vyžaduje načíst LV této jednotky a popsat to tam.\r\n\r\nTlačítko Nemovitost "
            "nabídne všechny stavby ve kterých je jednotka vymezena.");
    addHelp(1301, "Venkovní parkovací stání nezapsané v KN",
            "Zde se uvedou pouze venkovní parkovací stání nezapsaná v KN\r\n\r\nZajištěná jako \r\n - výhradní právo "
            "užívání části společných prostor z prohlášení vlastníka.\r\n - nebo jiným smluvním "
            "způsobem\r\n\r\n\r\nVenkovní stání zapsané v KN jako\r\n - samostatný pozemek nebo\r\n - podíl na "
            "pozemku\r\n vyžaduje načíst LV tohoto pozemku a popsat to tam.\r\n\r\nTlačítko Nemovitost nabídne všechny "
            "parcely ve kterých je jednotka vymezena.");
    addHelp(
        1302, "Předzahrádka nezapsaná v KN",
        "Zde se uvedou pouze předzahrádky nezapsané v KN\r\n\r\nZajištěné jako \r\n - výhradní právo užívání části "
        "společných prostor z prohlášení vlastníka.\r\n - nebo jiným smluvním způsobem\r\n\r\n\r\nPředzahrádka zapsaná "
        "v KN jako\r\n - samostatný pozemek nebo\r\n - podíl na pozemku\r\n vyžaduje načíst LV tohoto pozemku a popsat "
        "to tam.\r\n\r\nTlačítko Nemovitost nabídne všechny parcely ve kterých je jednotka vymezena.");
}

const KN_Jednotka *View_DKarta_Jedn_Prislusenstvi::registeredUnit() const
{
    const auto found = g_Posudek.sheets->FindNemByIdKN(key.KU, key.IdKN);
    const auto *unit = found ? std::get_if<KN_Jednotka *>(&found->property) : nullptr;
    return unit ? *unit : nullptr;
}

template <class Accessory>
void View_DKarta_Jedn_Prislusenstvi::chooseProperty(Accessory Accessories::*member, const AccessorySection &section)
{
    const KN_Jednotka *unit = registeredUnit();
    if (!unit)
        return;
    const std::vector<AccessoryPlace> places = section.places(*unit);
    ChoiceMenu menu;
    qint64 id = 0;
    for (const AccessoryPlace &place : places)
        menu.add(id++, place.text);
    if (const auto chosen = menu.choose(form[section.propertyMenu].widget())) {
        Accessory &accessory = accessories().*member;
        accessory.nemovitost = places[std::size_t(*chosen)].text;
        accessory.nem_IdKN = places[std::size_t(*chosen)].IdKN;
        changed();
    }
}

// ---- following the card

void View_DKarta_Jedn_Prislusenstvi::calculate()
{
    accessories().Predzahradka.Calculate();
}

template <class Accessory>
void View_DKarta_Jedn_Prislusenstvi::showSection(const Accessory &accessory, const AccessorySection &section)
{
    const bool isSecuredApart = Accessories::isSecuredApart(accessory.zajisteni);
    form.between(section.amount, section.document).setVisible(accessory.used);
    form[section.property].setReadOnly(!isSecuredApart);
    form[section.propertyMenu].setEnabled(registeredUnit(), "Jednotka není v žádném načteném LV.");
    form[section.document].setEnabled(isSecuredApart);
}

void View_DKarta_Jedn_Prislusenstvi::showCard()
{
    showSection(accessories().Stani_vnitrni, garages);
    showSection(accessories().Stani_venkovni, outdoorPlaces);
    showSection(accessories().Predzahradka, frontGarden);
}
