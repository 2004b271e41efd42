#include "views/chapters/conclusionview.h"

#include "chapters/conclusionvalues.h"
#include "datacard/card.h"
#include "datacard/store/cardstore.h"
#include "datacard/store/subjectsums.h"
#include "toolkit/forms/menu.h"
#include "toolkit/grid/grid.h"
#include "valuation/conclusion.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "views/reports/exportjob.h"

static constexpr int currentGrid = 1368, futureGrid = 1369, checkPrint = 1116, widestGrid = 480;
static constexpr char currentName[] = "Současná cena", futureName[] = "Budoucí cena";

View_Zaver::View_Zaver(QWidget *parent)
    : MyFormView(parent)
{
    form.record([] { return &*g_Posudek.zaver; });
    current = addValueGrid(currentGrid, currentName);
    future = addValueGrid(futureGrid, futureName);
    form[futureGrid].beside();
    form.button(checkPrint, "Kontrolní tisk", "application-msword", [this] { OnCheckPrintMenu(); }).beside();
    addPurchase();
    addVerdict();
    refresh();
}

Grid *View_Zaver::addValueGrid(int id, const QString &name)
{
    auto *grid = new Grid;
    grid->setHeaderVisible(false);
    grid->fitRows();
    grid->setPassedByTab();
    grid->setMaximumWidth(widestGrid);
    grid->setColumns({GridColumn<>("", 200).stretch(), GridColumn<>("", 110).decimals(0).showZero().suffix(" Kč")});
    form.add(id, {}, grid).named(name).fill();
    return grid;
}

void View_Zaver::addPurchase()
{
    form.group("Vyhodnocení nabývacího titulu a kupní ceny");
    form.groupCheck(1002, "Vyhodnotit (je známa kupní cena)", &Zaver::kupni_enable)
        .info("Vyhodnocení nabývacího titulu a kupní ceny\r\n\r\nVolitelná položka.\r\n\r\nBankami je obvykle "
              "vyžadována (pokud jsou informace k dispozici).");
    purchase = form.range([this] {
        form.edit(1370, "Kupní cena", &Zaver::kupni_cena).money().blankZero().unit("Kč").columns(18);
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

static void FillValueGrid(Grid &grid, const QString &caption, bool isFuture)
{
    const SubjectSums sums = SumSubjectCardValues(g_DKarty, *g_Posudek.sheets, isFuture);
    const ConclusionValues values = conclusionValues(sums, *g_Posudek.metodika, isFuture);
    const auto addRow = [&grid](const QString &label, double value) -> GridRow & {
        GridRow &row = grid.addRow();
        row.lines = GridRow::allLines; // two states side by side leave little room
        row[0] = label;
        row[1] = value;
        return row;
    };
    const auto addSentence = [&addRow](const QString &text) -> Cell & {
        GridRow &row = addRow(text, 0);
        row[0].span = 2;
        row[1] = Cell();
        return row[0];
    };
    grid.refill([&] {
        grid.addCaption(caption);
        GridRow &price = addRow(values.priceName, values.price);
        price[0].bold = price[1].bold = true;
        price.setGround(look::Colour::GreenMark);
        if (!values.omission.isEmpty() && !g_DKarty.all().empty()) // without any card, the 0 tells enough
            addSentence(values.omission).colour = look::Colour::Danger;
        if (!values.advice.isEmpty())
            addSentence(values.advice);
        if (!values.remark.isEmpty())
            addSentence('(' + values.remark + ')');
        for (const auto &[label, value] : methodValues)
            if (values.*value != 0)
                addRow(label, values.*value);
    });
}

void View_Zaver::refresh()
{
    FillValueGrid(*current, currentName, false);
    if (g_Posudek.metodika->CenaSB)
        FillValueGrid(*future, futureName, true);
    form[futureGrid].setVisible(g_Posudek.metodika->CenaSB);
    form.DataToControls();
}

void View_Zaver::OnCheckPrintMenu()
{
    ChoiceMenu menu;
    menu.add(1, "Vypsat do Wordu závěr", "application-msword");
    if (menu.choose(form[checkPrint].widget()))
        printConclusionCheck();
}

void View_Zaver::OnDataChanged(int id)
{
    g_Posudek.zaver->changed |= id != 0;
    purchase.setVisible(g_Posudek.zaver->kupni_enable);
}

void View_Zaver::OnActivateView(bool active)
{
    if (!active)
        g_Posudek.Save(*g_Posudek.zaver);
}
