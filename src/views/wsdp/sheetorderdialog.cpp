#include "views/wsdp/sheetorderdialog.h"

#include <QLineEdit>

WSDP_LVDlg::WSDP_LVDlg(QWidget *parent)
    : WsdpOrderDialog("Objednávka listů vlastnictví", parent)
{
    using Item = WSDP_LV_Item;
    addPicker(WSDP_ObecKU_Dlg_Part::Territories);
    form.edit(Number, "Číslo LV", &number).max(999'999).blankZero().columns(7);
    addEnterButton(Add, "Zařadit do seznamu", "list-add", [this] { addSheet(); }).beside();
    const auto sheet = [](const Item &item) { return item.subject().FormatText(); };
    addList(wsdpOrderLists().sheets, {GridColumn<Item>("List vlastnictví", 300, sheet).stretch()});
    form.check(WithPdf, "PDF (ke každému listu druhá, zvlášť placená sestava)", &withPdf);
    addUnsealedValidity();
    addSending([this] { return orderSheets(terms, withPdf); });
}

void WSDP_LVDlg::OnDataChanged(int id)
{
    WsdpOrderDialog::OnDataChanged(id);
    if (id == Number)
        placeOfNumber = 0;
}

void WSDP_LVDlg::addSheet()
{
    if (!hasPlace() || !has(number != 0, Number, "Zadejte číslo LV."))
        return;
    // What was typed for another territory costs money here only if it is meant.
    const bool isMeant = placeOfNumber == 0 || placeOfNumber == picker->place();
    placeOfNumber = picker->place();
    if (isMeant)
        showAdded(wsdpOrderLists().sheets.add({.KU_Kod = picker->place(), .LV_Cislo = number}));
    goToNumber();
}

// The next one is mostly of the same territory.
void WSDP_LVDlg::goToNumber()
{
    form[Number].setFocus();
    form[Number].widget<QLineEdit>()->selectAll();
}
