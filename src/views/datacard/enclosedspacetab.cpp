#include "views/datacard/enclosedspacetab.h"

#include "foundation/notices.h"
#include "foundation/user.h"
#include "toolkit/forms/dialog.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "views/datacard/storeytable.h"
#include "views/datacard/tabcontrols.h"

namespace {

using Space = DKarta_Prostor;
using Cost = DKarta_Nakladova;

enum Control {
    PartPrices = 1026,
    ConnectionsShare = 1202,
    ConnectionsWear = 1203,
    Clear = 1225,
    SetCommonShare = 1259,
    CostHelp = 1301,
    Quantity = 2024,
    UnitPrice = 2026,
    AreaOfAllStoreys = 2226,
};

constexpr char caption[] = "Obestavěný prostor";
constexpr int figureWidth = 10, shareWidth = 6;

class PripojkySetDlg : public MyDialog {
public:
    PripojkySetDlg(double *share, QWidget *parent)
        : MyDialog(parent)
    {
        setWindowTitle("Přípojky a venkovní úpravy");
        form.edit(ConnectionsShare, "Odhadem procento z reprodukční hodnoty stavby [%]\n(Společné pro všechny stavby)",
                  share)
            .alignRight();
        okButton(1, "OK", "dialog-ok");
        cancelButton(2, "Zrušit");
        form.DataToControls();
    }
};

} // namespace

View_DKarta_Prostor::View_DKarta_Prostor(const CardKey &key, QWidget *parent)
    : CardTab(key, parent)
{
    bindPart<Space>();
    bindPart<Cost>();
    addStoreys();
    tabulated = form.range([this] { addTable(); });
    method = form.range([this] {
        form.wide();
        addBuildingCost();
        form.column();
        addConnections();
    });
    addResults();
    addHelpTexts();
}

void View_DKarta_Prostor::addStoreys()
{
    static constexpr IdText divisions[] = {{0, "- nerozdělovat -"}, {2, "2 části"}, {3, "3 části"}, {4, "4 části"}};
    const auto addCount = [this](int id, const char *label, quint32 Space::*count, int most) -> FormItem & {
        return form.edit(id, label, count).max(most).blankZero().alignRight().font(1, 600).columns(7);
    };
    const auto addEntered = [this](int id, const char *label, double Space::*quantity) -> FormItem & {
        return form.edit(id, label, quantity).blankZero().alignRight().font(1, 600).columns(figureWidth).needed();
    };
    form.group(caption);
    addCount(1802, "Počet NP", &Space::NP_pocet, 100).needed();
    addCount(1801, "Počet PP", &Space::PP_pocet, 20).beside();
    addCount(2217, "Počet podkroví", &Space::podkrovi_pocet, 10).beside();
    form.combo(1025, "Rozdělení podlaží na části", &Space::rozdeleni_podlazi, divisions)
        .decisive()
        .tip("Pro různé výšky podlaží v částech.")
        .beside();
    form.radio(1195, "Zadat ZP 1.NP a Ob. prostor přímo hodnotou (nepočítat v tabulce)", &Space::vypocet, false);
    form.radio(1196, "Spočítat ZP 1.NP a Ob. prostor v tabulce po podlažích", &Space::vypocet, true).beside();
    entered = form.range([&] {
        addEntered(2223, "Obestavěný prostor celkem [m3]", &Space::obestaveny_prostor_r);
        addEntered(2224, "Zastavěná plocha 1NP [m2]", &Space::zplocha_1NP_r).beside();
    });
    addEntered(AreaOfAllStoreys, "Zastavěná plocha všech podlaží celkem [m2]", &Space::zplocha_r);
}

void View_DKarta_Prostor::addTable()
{
    table = new Grid;
    const auto add = [this] {
        if (storeyOfNewRow(card(), caption))
            space().addRows();
    };
    const auto remove = [this](int row) { space().Podlazi.erase(space().Podlazi.begin() + row); };
    RowCommands *rows = addRowCommands(
        table, {.caption = caption,
                .add = add,
                .remove = remove,
                .emptyText = "Zatím žádná podlaží. Tlačítko Přidat řádek je poprvé vyplní podle zadaných počtů."});
    setStoreyColumns(*table, *this, *rows);

    form.plain(); // a box would take the room of a column on a small screen
    form.label(1197, "Podlaží - zastavěná plocha a obestavěný prostor - výpočet").heading();
    rows->addButton(form, 1213);
    form.button(Clear, "Vymazat celou tabulku", "edit-delete", [this] { clearTable(); }).beside();
    addGrid(1166, table)->fitRows(2);
}

void View_DKarta_Prostor::addBuildingCost()
{
    const auto quantity = [this] { return isPricedByArea() ? space().zplocha : space().obestaveny_prostor; };
    form.needWidth(640); // the connections go below before a part's row breaks
    form.group("Nákladová metoda (stavba bez opotřebení)", 1230);
    form.computed(Quantity, "Obestavěný prostor [m3]", quantity).grouped(2).blankZero().columns(figureWidth);
    form.edit(UnitPrice, "Cena [/m3]", &Cost::cena_m3).unit("Kč").columns(figureWidth).beside();
    form.check(PartPrices, "Různé ceny pro části stavby", &Cost::casti_cena);
    for (std::size_t index = 0; index < parts.size(); ++index)
        parts[index] = form.range([&] { addPart(index); });
    form.computed(1828, "Reprodukční hodnota\nstavby", &Cost::reprodukcni_hodnota_stavba).unit("Kč").result();

    form.group("Nákladová metoda (stavba po opotřebení)");
    form.computed(2225, "Opotřebení [%]", [this] { return part<DKarta_TechStav>().opotrebeni; }).columns(shareWidth);
    form.computed(1833, "Věcná hodnota\nstavby", &Cost::vecna_hodnota_stavba).unit("Kč").result().beside();
}

double View_DKarta_Prostor::quantityOfPart(std::size_t index) const
{
    return space().*(isPricedByArea() ? Space::partAreas : Space::partVolumes)[index];
}

void View_DKarta_Prostor::addPart(std::size_t index)
{
    static constexpr std::array quantityIds = {2025, 2027, 2028, 2029};
    const int place = int(index);
    const QString name = QString("Část %1").arg(place + 1);
    form.computed(quantityIds[index], name, [=, this] { return quantityOfPart(index); })
        .grouped(2)
        .blankZero()
        .columns(figureWidth);
    const auto ofPart = [&](FormItem &item, const char *what) {
        item.named(name + what).blankZero().unit("Kč").columns(figureWidth).beside();
    };
    ofPart(form.edit(2030 + place, "×", Cost::partPrices[index]), ": cena");
    ofPart(form.computed(1431 + place, "=", Cost::partValues[index]), ": hodnota");
}

void View_DKarta_Prostor::addConnections()
{
    form.group("Přípojky a venkovní úpravy");
    form.radio(1257, "společné % pro\nvšechny stavby", &Cost::pripojky_proc_set, false);
    form.radio(1258, "jiné % pro tuto stavbu", &Cost::pripojky_proc_set, true).beside();
    form.edit(ConnectionsShare, "Odhadem procento z reprodukční hodnoty stavby [%]", &Cost::pripojky_proc)
        .blankZero()
        .alignRight()
        .columns(shareWidth)
        .tip("Přípojky a venkovní úpravy\n\nPokud nechcete přípojky a úpravy připočítavat - nechte procento nevyplněné "
             "(nula).\nVýpočet přípojek se pak nevypíše do tisku.");
    form.button(SetCommonShare, "Nastavit %", {}, [this] { setCommonConnections(); }).beside();
    form.label("Opotřebení přípojek:");
    form.radio(1260, "stejné jako\nopotřebení stavby", &Cost::pripojky_opotrebeni_set, false).beside();
    form.radio(1261, "jiné %", &Cost::pripojky_opotrebeni_set, true).beside();
    form.edit(ConnectionsWear, {}, &Cost::pripojky_opotrebeni)
        .max(100)
        .blankZero()
        .unit("%")
        .columns(shareWidth)
        .beside();
    form.computed(1834, "Reprodukční\nhodnota", &Cost::pripojky_reprodukcni)
        .blankZero()
        .unit("Kč")
        .columns(figureWidth);
    form.computed(1835, "Věcná\nhodnota", &Cost::pripojky_vecna).blankZero().unit("Kč").columns(figureWidth).beside();
}

void View_DKarta_Prostor::addResults()
{
    const QString sum =
        "\n\nSoučet hodnoty stavby + přípojky a venkovní úpravy\nZaokrouhleno podle nastavení v metodice";
    reproduction = addResult(
        1837, 1836, "Reprodukční hodnota celkem", [this] { return cost().reprodukcni_hodnota; },
        "Reprodukční hodnota (bez opotřebení)" + sum);
    material = addResult(
        1014, 1013, "Věcná hodnota celkem", [this] { return cost().vecna_hodnota; },
        "Věcná hodnota (po opotřebení)" + sum);
}

void View_DKarta_Prostor::addHelpTexts()
{
    addHelp(1300, caption,
            "Počty podlaží:\r\n  Zadejte počet podzemních a nadzemních podlaží (případně podkroví).\r\n\r\nZP 1.NP a "
            "Ob. prostor:\r\n  Hodnoty lze přímo zadat nebo spočítat v tabulce po podlažích.\r\n  Pokud jsou údaje z "
            "RUIAN tak se sem přednastaví.\r\n\r\nRozdělení podlaží na části:\r\n  V případech, kdy je budova z "
            "různých stavebních částí s různou výškou podlaží v jednotlivých částech, lze zapnout výpočet v tabulce po "
            "částech.\r\n\r\nVýpočet v tabulce po podlažích:\r\n\r\n\r\n  Přidat řádek:\r\n    - poprvé předvyplní "
            "tabulku podle zadaných počtů podlaží.\r\n    - následně vloží jen volný prázdný řádek.\r\n\r\n  Pro NP a "
            "PP lze zadat rozpětí podlaží se stejnou plochou.\r\n  Např. 1.NP-3.NP, 2.PP-1.PP.\r\n  Pro základy, "
            "podkroví a zastřešení nelze rozpětí použít.\r\n\r\n  Koeficient lze nastavit pouze pro podkroví a "
            "zastřešení.\r\n  (vynásobí se s ním prostor pro zohlednění sklonu střechy)");
    addHelp(CostHelp, "Nákladová metoda stavby",
            "Pro části lze volitelně zadat odlišnou jednotkovou cenu.\r\n\r\nOpotřebení se nastavuje na záložce "
            "Technický stav.\r\n\r\nCena se standardně počítá z obestavěného prostoru\r\n (včetně základů a "
            "zastřešení).\r\n\r\nVolitelně lze počítat ze zastavěné plochy podlaží\r\n (základy a zastřešení se "
            "nepočítají).\r\n\r\nZpůsob výpočtu (z m3 nebo z m2) se nastavuje v Ocenění - Metodika.\r\n\r\n");
}

// ---- commands

void View_DKarta_Prostor::clearTable()
{
    if (space().Podlazi.empty() || !user::confirm("Vymazat všechny řádky v tabulce ?", caption, user::Icon::Warning))
        return;
    space().Podlazi.clear();
    changed();
}

void View_DKarta_Prostor::setCommonConnections()
{
    double share = g_Posudek.metodika->pripojky_proc;
    if (PripojkySetDlg(&share, this).exec() != QDialog::Accepted || share == g_Posudek.metodika->pripojky_proc)
        return;
    g_Posudek.metodika->pripojky_proc = share;
    g_Posudek.metodika->changed = true;
    notices::send(Notice::CardsRecalculate, {.upToDate = key.IdKN});
    changed();
}

// ---- following the card

void View_DKarta_Prostor::OnDataChanged(int id)
{
    if (id == PartPrices)
        cost().casti_cena ? beginPartPrices() : endPartPrices();
}

void View_DKarta_Prostor::beginPartPrices()
{
    typedPrice = {cost().cena_m3, isPricedByArea()};
    cost().beginPartPrices();
}

// What stands there meanwhile is the average of the parts.
void View_DKarta_Prostor::endPartPrices()
{
    if (typedPrice && typedPrice->second == isPricedByArea())
        cost().cena_m3 = typedPrice->first;
    typedPrice.reset();
}

void View_DKarta_Prostor::calculate()
{
    card().changed |= space().dropStrayEnds();
    if (!Cost::permitsPartPrices(space()) && std::exchange(cost().casti_cena, false)) {
        endPartPrices();
        card().changed = true;
    }
    space().Recalculate();
}

void View_DKarta_Prostor::showCard()
{
    entered.setVisible(!space().vypocet);
    form[AreaOfAllStoreys].setVisible(!space().vypocet && isPricedByArea());
    tabulated.setVisible(space().vypocet);
    form[Clear].setEnabled(!space().Podlazi.empty(), "Tabulka je prázdná.");
    showStoreyColumns(*table, space());
    showCost();
}

void View_DKarta_Prostor::showCost()
{
    const bool isUsed = card().CenyRekap.uses(Method::Cost, card().DK_Typ);
    if (isUsed != form[Quantity].isVisible()) // it would show the controls below for a moment
        method.setVisible(isUsed);
    reproduction.setVisible(isUsed);
    material.setVisible(isUsed);
    form[CostHelp].setVisible(isUsed);
    if (!isUsed)
        return;

    form[Quantity].setLabel(isPricedByArea() ? "Zastavěná plocha [m2]" : "Obestavěný prostor [m3]");
    form[UnitPrice].setLabel(isPricedByArea() ? "Cena [/m2]" : "Cena [/m3]");
    form[UnitPrice].setEnabled(!cost().casti_cena, "Každá část stavby má vlastní cenu.");
    form[PartPrices].setEnabled(Cost::permitsPartPrices(space()),
                                "Nejdříve rozdělte podlaží na části a zvolte výpočet v tabulce po podlažích.");
    for (std::size_t index = 0; index < parts.size(); ++index)
        parts[index].setVisible(cost().casti_cena && (index < space().partCount() || quantityOfPart(index) != 0));

    form[ConnectionsShare].setReadOnly(!cost().pripojky_proc_set);
    form[SetCommonShare].setVisible(!cost().pripojky_proc_set);
    form[ConnectionsWear].setVisible(cost().pripojky_opotrebeni_set);
}
