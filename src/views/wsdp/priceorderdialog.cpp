#include "views/wsdp/priceorderdialog.h"

#include "cadastre/registers/places.h"
#include "cadastre/territory/ruianmanager.h"

using Item = WSDP_CENY_LIST_Item;

static std::vector<GridColumn<Item>> columns()
{
    using Column = GridColumn<Item>;
    const auto territory = [](const Item &item) { return nameWithCode(KU_Table.name(item.KU_Kod), item.KU_Kod); };
    const auto municipality = [](const Item &item) { return OBEC_Table.name(item.obec); };
    const auto months = [](const Item &item) { return QString("%1 - %2").arg(item.mesicOd).arg(item.mesicDo); };
    return {Column("Katastrální území", 210, territory).stretch(), Column("Obec", 130, municipality).stretch(),
            Column("Rok", 50, &Item::rok).ungrouped(), Column("Měsíce", 70, months).centred()};
}

WSDP_CenyDlg::WSDP_CenyDlg(QWidget *parent)
    : WsdpOrderDialog("Objednávka cenových údajů", parent)
    , from{lastFinished.year(), 1}
    , to{lastFinished.year(), lastFinished.month()}
{
    const bool hasSome = takePreparedPrices();
    const ComboItems months = ComboItems::numbers(1, 12), years = ComboItems::numbers(Item::firstYear, to.year);
    addPicker(WSDP_ObecKU_Dlg_Part::Territories);
    form.combo(FromMonth, "Od měsíce", &from.month, months);
    form.combo(FromYear, "/", &from.year, years).named("Od roku").beside();
    form.combo(ToMonth, "do", &to.month, months).named("Do měsíce").beside();
    form.combo(ToYear, "/", &to.year, years).named("Do roku").beside();
    addEnterButton(Add, "Zařadit do seznamu", "list-add", [this] { addPeriod(); }).beside();
    addList(wsdpOrderLists().prices, columns());
    if (const QString missing = g_RuianManager.missingServer(); !missing.isEmpty())
        form.warning(missing, "Koupené cenové údaje program bez dat RUIAN nepřečte");
    addSending([this] { return orderPrices(terms); });
    if (hasSome)
        note("Měsíce, které už jsou stažené nebo objednané, zde nejsou. Stažené zpracujte (Zpracovat stažené CÚ).");
}

void WSDP_CenyDlg::addPeriod()
{
    if (hasPlace() && has(from.firstDay() <= to.firstDay(), FromMonth, "Začátek je až po konci.")
        && has(to.firstDay() <= lastFinished, ToMonth, "Měsíc ještě neskončil."))
        showAdded(addPricePeriod(picker->municipality(), picker->place(), from.firstDay(), to.firstDay()));
}
