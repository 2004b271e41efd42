#include "views/analysis/municipalitydialog.h"

#include "analysis/comparable.h"
#include "views/cadastre/placepicker.h"

namespace {

enum Control { Location = 1300, TakeMunicipality = 1090, TakePart = 1266 };

} // namespace

ObecVyberDlg::ObecVyberDlg(PorovnavaciDB &comparable, QWidget *parent)
    : MyDialog(parent)
{
    auto *picker = new WSDP_ObecKU_Dlg_Part(WSDP_ObecKU_Dlg_Part::Parts);
    // A part brings its municipality along, so both buttons take what the picker shows.
    const auto take = [this, picker, &comparable] {
        comparable.obec_kod = picker->municipality();
        comparable.CastObce = picker->place();
        accept();
    };
    const auto enableButtons = [this, picker] {
        form[TakeMunicipality].setEnabled(picker->municipality() != 0, "Nejdříve vyberte obec.");
        form[TakePart].setEnabled(picker->municipality() != 0 && picker->place() != 0, "Nejdříve vyberte část obce.");
    };

    setWindowTitle("Lokalita - Obec");
    const QString location = FormatLocation(comparable, false).replace("\r\n", ",  ");
    form.label(Location, location).heading().setVisible(!location.isEmpty());
    form.group("Obec / Část obce - VYHLEDAT");
    form.add({}, picker).fill();
    okButton(TakeMunicipality, "Vybrat obec", "dialog-ok", take);
    lowerButton(TakePart, "Vybrat část obce", "dialog-ok", take);
    cancelButton(2, "Zpět");
    connect(picker, &WSDP_ObecKU_Dlg_Part::chosen, this, enableButtons);
    enableButtons();
}
