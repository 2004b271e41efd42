#include "views/datacard/coefficientnames.h"

#include "datacard/methods/recapitulation.h"
#include "views/valuation/coefficientname.h"

KXNamesDlg::KXNamesDlg(const std::function<DKarta_Ceny *()> &recapitulation, QWidget *parent)
    : MyDialog(parent)
{
    setWindowTitle("Názvy koeficientů metody");
    form.record(recapitulation);
    form.group("Koeficienty pro porovnávací a výnosovou metodu - názvy");
    addCoefficientName(form, 1202, "K1", &DKarta_Ceny::K1, 4001);
    addCoefficientName(form, 1203, "K2", &DKarta_Ceny::K2, 4002);
    addCoefficientName(form, 1205, "K3", &DKarta_Ceny::K3, 4003);
    okButton(2, "Zpět", {});
    form.DataToControls();
}
