#include "views/chapters/conclusionview.h"

#include "datacard/cardstore.h"
#include "datacard/subjectsums.h"
#include "valuation/open/openvaluation.h"

static constexpr std::pair<const char *, double ConclusionValues::*> methodRows[] = {
    {"Věcná hodnota staveb", &ConclusionValues::buildingsCost},
    {"Reprodukční hodnota staveb", &ConclusionValues::buildingsReproduction},
    {"Věcná hodnota pozemků", &ConclusionValues::landCost},
    {"Porovnávací hodnota", &ConclusionValues::comparative},
    {"Výnosová hodnota", &ConclusionValues::income},
};

View_Zaver::View_Zaver(QWidget *parent)
    : MyFormView(parent)
{
    form.record([] { return &g_Posudek.zaver; });
    addValues(current);
    form.column();
    addValues(future);
    form.wide();
    addPurchase();
    addVerdict();
    refresh();
}

void View_Zaver::addValues(State &state)
{
    int id = state.firstId;
    form.group(state.heading);
    form.computed(id, "Výsledek", &state.values.price).unit("Kč").result();
    for (const auto &[label, value] : methodRows)
        form.computed(++id, label, &(state.values.*value)).unit("Kč");
}

void View_Zaver::addPurchase()
{
    form.group("Vyhodnocení nabývacího titulu a kupní ceny");
    form.groupCheck(1002, "Vyhodnotit (je známa kupní cena)", &Zaver::kupni_enable)
        .info("Vyhodnocení nabývacího titulu a kupní ceny\r\n\r\nVolitelná položka.\r\n\r\nBankami je obvykle "
              "vyžadována (pokud jsou informace k dispozici).");
    purchase = form.range([this] {
        form.edit(1370, "Kupní cena", &Zaver::kupni_cena).grouped(2).blankZero().unit("Kč").columns(18);
        form.edit(1371, "Ze dne", &Zaver::kupni_ze_dne).columns(12).beside();
        form.combo(1053, "Druh dokladu", &Zaver::kupni_doklad_kod, &Zaver::kupni_doklad_txt, Zaver::kupni_dokladTable)
            .beside();
        form.longText(1372, "Vyhodnocení", &Zaver::kupni_vyhodnoceni)
            .lines(2)
            .userTexts(4001, "zaver_kupni_vyhodnoceni", UserTextPlace::AppendLine);
    });
}

void View_Zaver::addVerdict()
{
    const auto addText = [this](int id, const QString &label, const FieldRef &field, int button, const QString &key) {
        form.longText(id, label, field).lines(3).userTexts(button, key, UserTextPlace::AppendLine);
    };
    form.group("Hodnocení nemovitosti");
    form.combo(1054, "Prodejnost nemovitosti", &Zaver::prodejnost_kod, &Zaver::prodejnost_txt, Zaver::prodejnostTable);
    addText(1297, "Komentář ke stanovení ceny", &Zaver::komentar, 4002, "zaver_komentar");
    addText(1298, "Silné stránky nemovitosti", &Zaver::silne_stranky, 4003, "zaver_silne_stranky");
    addText(1299, "Slabé stránky nemovitosti", &Zaver::slabe_stranky, 4004, "zaver_slabe_stranky");
}

void View_Zaver::showValues(State &state)
{
    const PosudekMetodika &methodology = g_Posudek.metodika;
    const bool isValued = !state.isFuture || methodology.CenaSB;
    state.values = isValued ? conclusionValues(SumSubjectCardValues(g_DKarty, *g_Posudek.sheets, state.isFuture).prices,
                                               methodology, state.isFuture)
                            : ConclusionValues();
    int id = state.firstId;
    form[id].setLabel(state.values.priceName);
    form[id].setVisible(isValued);
    for (const auto &[label, value] : methodRows)
        form[++id].setVisible(state.values.*value != 0);
}

void View_Zaver::refresh()
{
    showValues(current);
    showValues(future);
    form.DataToControls();
}

void View_Zaver::OnDataChanged(int id)
{
    g_Posudek.zaver.changed |= id != 0;
    purchase.setVisible(g_Posudek.zaver.kupni_enable);
}

void View_Zaver::OnActivateView(bool active)
{
    if (!active)
        g_Posudek.Save(g_Posudek.zaver);
}
