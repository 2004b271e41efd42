#include "views/chapters/methodologyview.h"

#include "datacard/card.h"
#include "datacard/store/allcards.h"
#include "datacard/store/cardstore.h"
#include "foundation/files.h"
#include "foundation/net/services.h"
#include "foundation/notices.h"
#include "foundation/user.h"
#include "platform/webpage.h"
#include "portfolio/solar/current.h"
#include "portfolio/solar/flags.h"
#include "valuation/open/openvaluation.h"
#include "views/valuation/coefficientname.h"

#include <QLabel>

namespace {

enum Control {
    FutureState = 1204,
    Farmland = 1215,
    Rounding = 1053,
    ExchangeRate = 1007,
    Solar = 1002,
    Monitoring = 1140,
    // The choices of methods have these ids, and that of their row on top.
    PresentChoices = 5000,
    FutureChoices = 5100,
};

// One choice of MetodikaCena.
struct Choice {
    int row;
    const char *label;
    quint32 MetodikaCena::*field;
    const CodeTable &items;
};

constexpr IdText noOrYes[] = {{0, "NE"}, {1, "ANO"}};
constexpr CodeTable onOff = noOrYes;

// Each state has its own.
constexpr int kindOfPrice = 1, quantityOfCost = 11;
const Choice results[] = {
    {kindOfPrice, "Výsledek - závěr", &MetodikaCena::Cena_typ, MetodikaCena::Cena_typTable},
    {2, "Závěr: hodnota staveb", &MetodikaCena::Cena_trzni_stavby, MetodikaCena::Cena_trzniTable},
    {3, "Závěr: hodnota pozemků", &MetodikaCena::Cena_trzni_pozemky, MetodikaCena::Cena_trzniTable},
    {4, "Závěr: hodnota jednotek", &MetodikaCena::Cena_trzni_jednotky, MetodikaCena::Cena_trzniTable},
    {5, "Závěr: hodnota práv st.", &MetodikaCena::Cena_trzni_ps, MetodikaCena::Cena_trzniTable},
};

// The same in both states; two to a method.
const Choice switches[][2] = {
    {{10, "Nákladová metoda", &MetodikaCena::Nakladova, onOff},
     {quantityOfCost, "Nákladová staveb", &MetodikaCena::Nakladova_jednotka, MetodikaCena::Nakladova_jednotkaTable}},
    {{30, "Porovnávací stavby", &MetodikaCena::Porovnavaci, onOff},
     {31, "Porovnávací parcely", &MetodikaCena::Porovnavaci_poz, onOff}},
    {{20, "Výnosová stavby", &MetodikaCena::Vynosova, onOff},
     {21, "Výnosová parcely", &MetodikaCena::Vynosova_poz, MetodikaCena::Vynosova_pozTable}},
};

constexpr quint32 costValue = 2; // as the kind of price; no method is to be chosen then
constexpr int choiceWidth = 200;
constexpr int tableWidth = 640; // in less room the rows of choices would break

} // namespace

static PosudekMetodika &methodology()
{
    return *g_Posudek.metodika;
}

// ---- the form

View_Metodika::View_Metodika(QWidget *parent)
    : MyFormView(parent)
{
    form.record([] { return &methodology(); });
    methods = form.range([this] {
        addResults();
        addMethods();
    });
    addRounding();
    form.column();
    cardValues = form.range([this] {
        addCoefficients();
        addExchangeRate();
    });
    addSwitches();
    form.DataToControls();
}

static FormItem &addChoice(Form &form, int firstId, const QString &label, const Choice &choice, MetodikaCena &state)
{
    return form.combo(firstId + choice.row, label, &(state.*choice.field), choice.items).keepUnknown().decisive();
}

// A table with a column for each state.
void View_Metodika::addResults()
{
    form.needWidth(tableWidth);
    form.group("Stanovení výsledku");
    auto *present = new QLabel("Současný stav");
    present->setFixedWidth(choiceWidth);
    form.add(1079, " ", present).heading();
    form.check(FutureState, "Budoucí stav", &PosudekMetodika::CenaSB)
        .heading()
        .beside()
        .info("Budoucí stav\r\n\r\nMetody použité v současném i budoucím stavu jsou stejné.\r\nZpůsob stanovení "
              "výsledku se může lišit.\r\n(např. současná cena z porovnávací metody a budoucí z výnosové).\r\n\r\nU "
              "nemovitostí kde se nevytvoří datová karta pro budoucí stav bude pro něj použita cena ze současného "
              "stavu.\r\n(v budoucím stavu se tak může lišit jen část nemovitostí)");
    for (const Choice &choice : results) {
        FormItem &now = addChoice(form, PresentChoices, choice.label, choice, methodology().soucasna);
        FormItem &later = addChoice(form, FutureChoices, {}, choice, methodology().budouci).beside();
        later.widget()->setAccessibleName(QString("%1, budoucí stav").arg(choice.label));
        for (FormItem *item : {&now, &later}) {
            item->widget()->setFixedWidth(choiceWidth);
            if (choice.row == kindOfPrice)
                item->font(1.0, 600);
        }
    }
}

void View_Metodika::addMethods()
{
    form.group("Metody ocenění", 1304)
        .info("Metody ocenění\r\n\r\nNákladová metoda:      zapne/vypne nákladovou metodu pro všechny nemovitosti. U "
              "staveb lze zvolit výpočet přes m3 nebo m2 (jednotky vždy přes m2).\r\nPorovnávací metoda:   zapne/vypne "
              "porovnávací metodu zvlášť pro stavby a parcely.\r\n\r\nVýnosová metoda: zapne/vypne výnosovou metodu "
              "zvlášť pro stavby a parcely.\r\n Výnosová parcely: ANO - jen pro vybrané: Výnos se vyplňuje ručně jen u "
              "vybraných parcel (u ostatních zůstane prázdný).\r\n                              (např. areál kde výnos "
              "zadám jen u pozemku na venkovní skladování nebo placené parkování)\r\n\r\nNemovitost lze později "
              "označit jako necenotvornou - což vypne porovnávací a výnosovou metodu ale ponechá možnost určit "
              "nákladovou hodnotu.");
    for (const auto &[first, second] : switches) {
        addChoice(form, PresentChoices, first.label, first, methodology().soucasna);
        // Labels within a row have no common width of their own.
        auto *label = new QLabel(second.label);
        label->setProperty("look", "label");
        label->setIndent(look::wideSpacing);
        form.add({}, label).columns(20).beside();
        QWidget *box =
            addChoice(form, PresentChoices, {}, second, methodology().soucasna).columns(20).fill().beside().widget();
        box->setAccessibleName(second.label);
    }
}

void View_Metodika::addRounding()
{
    form.group("Zaokrouhlování")
        .info("Zaokrouhlování\r\n\r\nZaokrouhluje se výsledná cena nemovitosti a výsledky jednotlivých metod.\nOstatní "
              "hodnoty se většinou nezaokrouhlují (počítá se s plnou přesností) ale zobrazují se na celé hodnoty nebo "
              "2 desetinná místa.");
    form.combo(Rounding, "Zaokrouhlovat ceny", &PosudekMetodika::zaokrouhlovani, PosudekMetodika::zaokrouhlovaniTable)
        .keepUnknown()
        .decisive()
        .info("Doporučeno je ponechat automatické zaokrouhlování:\r\n\r\n0 - 2 000 na 1\r\n2 000 - 20 000 na 10\r\n20 "
              "000 - 200 000 na 100\r\n200 000 - 2 000 000 na 1 000\r\n2 000 000 + na 10 000\r\nmaximální chyba "
              "způsobená zaokrouhlením je 0,25%");
}

static void OnRewriteKNames()
{
    if (!user::confirm("Přepsat názvy koeficientů na všech datových kartách ?\r\n\r\nNa nové datové karty nebo karty, "
                       "kde nejsou názvy koeficientů zadané se názvy přenáší automaticky.\r\n\r\nTato funkce je "
                       "potřebná jen pokud chcete přepsat existující názvy na jiné.",
                       "Koeficienty"))
        return;
    notices::post(Notice::CardCoefficientsChanged);
    notices::post(Notice::CardsChanged);
}

void View_Metodika::addCoefficients()
{
    form.group("Koeficienty pro porovnávací a výnosovou metodu - názvy", 1391)
        .info("Koeficienty\r\n\r\nKoeficienty slouží k rozlišení 'kvality' ploch v rámci jedné kategorie.\r\nVolitelně "
              "lze v ocenění použít žádný až 3 koeficienty.\r\nZde uvedené názvy koeficientů se použijí pro nové "
              "datové karty.\r\nZda se Kx použije u konkrétní nemovitosti se nastaví v její datové kartě.\r\n(různé "
              "datové karty mohou mít různě pojmenované koeficienty)\r\n\r\nNapř. v bytovém domě budou všechny plochy "
              "v kategorii 'bytové'\r\nPomocí koeficientů pak upravíme jednotkovou cenu pro byty v přízemí nebo patře, "
              "případně podle různé velikosti bytu.");
    addCoefficientName(form, 1202, "K1", &PosudekMetodika::K1, 4001).columns(14);
    addCoefficientName(form, 1203, "K2", &PosudekMetodika::K2, 4002).columns(14).beside();
    addCoefficientName(form, 1205, "K3", &PosudekMetodika::K3, 4003).columns(14).beside();
    form.button(1278, "Přepsat názvy K1-3 na všech datových kartách", "edit-rename", OnRewriteKNames);
}

void View_Metodika::addExchangeRate()
{
    form.group("Přepočet EUR");
    form.edit(ExchangeRate, "Kurs Kč/EUR", &PosudekMetodika::KursEUR).blankZero().columns(8).alignRight();
    form.button(1336, "Kurzy ČNB", "globe", [] { platform::openWebPage(services().exchangeRates); })
        .beside()
        .tip(services().exchangeRates);
    form.label("Pokud se v ocenění pracuje s EUR, tak je nutné zadat kurs pro přepočet na Kč.");
}

void View_Metodika::addSwitches()
{
    form.group("Další nastavení");
    form.check(Farmland, "Zemědělské pozemky", &PosudekMetodika::ZemedelskePozemky)
        .info("Zemědělské pozemky\r\n\r\nZapne podporu pro zemědělské pozemky v ocenění (Přehled "
              "pozemků).\r\n\r\nFunkce umožňuje zadat hromadně cenu za m2 pro pozemky podle druhu a BPEJ (stupně "
              "ochrany ZPF)\r\nVhodné hlavně pro velké soubory zemědělských pozemků.");
    form.check(1162, "Nenačítat povodňová rizika", &PosudekMetodika::Dibavod_disable)
        .info("Nenačítat povodňová rizika\r\n\r\n(vhodné pro velmi rozsáhlé sestavy, kde to není potřeba a načtení by "
              "trvalo zbytečně velmi dlouho)");
    form.check(Solar, "Povolit v ocenění FVE (solární panely)", &methodology().Solar.ENABLE);
    form.group("Speciální režimy ocenění");
    form.check(Monitoring, "Povolit monitoring KLVB", &PosudekMetodika::Monitoring_ENABLE);
}

void View_Metodika::showSections()
{
    const PosudekMetodika &chosen = methodology();
    const bool hasCards = !chosen.DeveloperskyProjekt;
    methods.setVisible(hasCards);
    cardValues.setVisible(hasCards);
    for (const Choice &choice : results) {
        const auto enable = [&](int choices, const MetodikaCena &price) {
            form[choices + choice.row].setEnabled(choice.row == kindOfPrice || price.Cena_typ != costValue,
                                                  "Výsledkem je věcná hodnota, ta se určuje vždy nákladovou metodou.");
        };
        enable(PresentChoices, chosen.soucasna);
        enable(FutureChoices, chosen.budouci);
        form[FutureChoices + choice.row].setVisible(hasCards && chosen.CenaSB);
    }
}

// ---- changes

// The cards' unit prices are those of the former quantity, which the future state still has.
static void changeQuantityOfCost()
{
    quint32 &chosen = methodology().soucasna.Nakladova_jednotka;
    const quint32 former = methodology().budouci.Nakladova_jednotka;
    const std::vector<DKartaStavba *> priced = pricedBuildings(g_DKarty);
    if (priced.empty() || chosen == former)
        return;
    const char *const units[] = {"m3", "m2"};
    const QString question = QString("Ceny staveb jsou v datových kartách zadané za %1 (počet karet: %2). Za %3 by "
                                     "neplatily.\r\n\r\nVymazat je ?\r\n\r\nAno: jednotkové ceny se vymažou a "
                                     "zadáte je znovu.\r\nNe: zůstane výpočet přes %1.")
                                 .arg(units[former == 1])
                                 .arg(priced.size())
                                 .arg(units[chosen == 1]);
    if (!user::confirmCautiously(question, "Nákladová metoda staveb", user::Icon::Warning)) {
        chosen = former;
        return;
    }
    for (DKartaStavba *building : pricedBuildings(g_DKarty)) {
        building->Nakladova.clearPrices();
        building->changed = true;
    }
}

static void passOnMethods()
{
    for (const auto &method : switches)
        for (const Choice &choice : method)
            methodology().budouci.*choice.field = methodology().soucasna.*choice.field;
    notices::post(Notice::CardMethodsChanged, Notice::CardsChanged, Notice::ValuesChanged);
    notices::send(Notice::MethodsChanged);
}

static void passOnSwitch(int id)
{
    switch (id) {
    case FutureState:
        notices::send(Notice::SolarSwitchChanged); // the list of properties has a column for either
        notices::post(Notice::CardsChanged);
        notices::post(Notice::ValuesChanged);
        break;
    case Farmland:
        notices::post(Notice::CardsChanged);
        notices::send(Notice::MethodsChanged);
        break;
    case ExchangeRate:
    case Rounding: notices::send(Notice::CardDateChanged, Notice::CardsChanged, Notice::ValuesChanged); break;
    case Solar:
        if (methodology().Solar.ENABLE) {
            CreateFolderChecked(g_Posudek.folders.solar);
            SaveCurrentSolarNem();
            LoadSolarFlags(*g_Posudek.sheets, g_Posudek.folders.solar);
        }
        notices::send(Notice::SolarSwitchChanged);
        break;
    case Monitoring: notices::send(Notice::MonitoringSwitchChanged); break;
    }
}

void View_Metodika::OnDataChanged(int id)
{
    const bool isMethod = id > PresentChoices;
    methodology().changed |= id != 0;
    if (id == PresentChoices + quantityOfCost) {
        changeQuantityOfCost();
        form.DataToControls(id);
    }
    if (id == 0 || id == FutureState || isMethod)
        showSections();
    if (isMethod)
        passOnMethods();
    else
        passOnSwitch(id);
}

void View_Metodika::OnActivateView(bool active)
{
    if (!active)
        g_Posudek.Save(methodology());
}
