#include "views/wsdp/deedorderdialog.h"

#include "wsdp/search.h"

using Item = WSDP_LIST_Item;

static std::vector<GridColumn<Item>> columns(const QString &title)
{
    return {GridColumn<Item>("Řízení", 140, [](const Item &deed) { return deed.rizeni.label(); }),
            GridColumn<Item>(title, 400, &Item::popis).stretch()};
}

WSDP_ListinyDlg::WSDP_ListinyDlg(QWidget *parent)
    : WsdpOrderDialog("Objednávka listin", parent)
{
    addQuery();
    showDeeds = addHits(
        [this](Grid &hits) {
            hits.setRecords(
                [this]() -> auto & { return deeds; }, columns("Nalezená listina"));
        },
        [this](int row) { return wsdpOrderLists().deeds.add(deeds[std::size_t(row)]); });
    addList(wsdpOrderLists().deeds, columns("Listina"));
    addSending([this] { return orderDeeds(terms); });
}

// In the order in which a proceeding is written: V-1234/2020-101.
void WSDP_ListinyDlg::addQuery()
{
    form.edit(Type, "Řízení", &rizeni.typriz_kod).columns(4).prompt("typ");
    form.edit(Number, "-", &rizeni.poradove_cislo).max(99'999'999).blankZero().columns(8).beside().prompt("číslo");
    form.edit(Year, "/", &rizeni.rok).max(9'999).blankZero().columns(5).beside().prompt("rok");
    form.edit(Workplace, "-", &rizeni.prares_kod).max(999).blankZero().columns(9).beside().prompt("pracoviště");
    addEnterButton(Find, "Vyhledat", "edit-find", [this] {
        deeds = hasProceeding() ? findDeeds(rizeni) : std::vector<Item>();
        showDeeds();
    }).beside();
}

bool WSDP_ListinyDlg::hasProceeding()
{
    return has(!rizeni.typriz_kod.isEmpty(), Type, "Zadejte typ řízení.")
           && has(rizeni.poradove_cislo != 0, Number, "Zadejte číslo řízení.")
           && has(rizeni.rok != 0, Year, "Zadejte rok.")
           && has(rizeni.prares_kod != 0, Workplace, "Zadejte kód pracoviště.");
}
