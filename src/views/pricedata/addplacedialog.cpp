#include "views/pricedata/addplacedialog.h"

#include "pricedata/selectioncommands.h"
#include "views/cadastre/placepicker.h"

namespace {

enum Control { AddMunicipality = 1106, AddTerritory = 1107, AddWithNeighbours = 1108 };

} // namespace

AddPlaceDialog::AddPlaceDialog(TerritoryTree &tree, QWidget *parent)
    : MyDialog(parent)
    , picker(new WSDP_ObecKU_Dlg_Part(WSDP_ObecKU_Dlg_Part::Territories))
{
    const auto closingAfter = [this](std::function<bool()> add) {
        return [this, add = std::move(add)] {
            if (add())
                accept();
        };
    };
    setWindowTitle("Najít Obec / Katastrální území podle názvu nebo kódu");
    form.add({}, picker).fill();
    lowerButton(AddMunicipality, "  Zařadit všechna KÚ v obci", "list-add",
                closingAfter([this, &tree] { return OnAddMunicipality(tree, picker->municipality()); }));
    okButton(AddTerritory, "  Zařadit vybrané KÚ", "list-add",
             closingAfter([this, &tree] { return OnAddTerritory(tree, picker->place()); }));
    lowerButton(AddWithNeighbours, "  Zařadit vybrané KÚ\n  + sousední KÚ", "list-add",
                closingAfter([this, &tree] { return OnAddTerritoryAndNeighbours(tree, picker->place()); }));
    cancelButton(2, "Zavřít");
    connect(picker, &WSDP_ObecKU_Dlg_Part::chosen, this, &AddPlaceDialog::enableButtons);
    enableButtons();
}

quint32 AddPlaceDialog::municipality() const
{
    return picker->municipality();
}

void AddPlaceDialog::enableButtons()
{
    form[AddMunicipality].setEnabled(picker->municipality() != 0, "Nejdříve vyberte obec.");
    form.between(AddTerritory, AddWithNeighbours)
        .setEnabled(picker->place() != 0, "Nejdříve vyberte katastrální území.");
}
