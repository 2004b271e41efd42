#include "views/datacard/coefficientnames.h"

#include "datacard/recapitulation.h"

KXNamesDlg::KXNamesDlg(const std::function<DKarta_Ceny *()> &recapitulation, QWidget *parent)
    : MyDialog(parent)
{
    static constexpr IdText usualNames[] = {
        {1, "umístění"}, {2, "velikost"}, {3, "technický stav"}, {4, "kvalita ploch"}};
    const auto addName = [this](int id, const char *label, const FieldRef &name, int buttonId) {
        form.edit(id, label, name).fill().userTexts(buttonId, "metody_koeficienty", UserTextPlace::Replace, usualNames);
    };
    setWindowTitle("Názvy koeficientů metody");
    form.record(recapitulation);
    form.group("Koeficienty pro porovnávací a výnosovou metodu - názvy");
    addName(1202, "K1", &DKarta_Ceny::K1, 4001);
    addName(1203, "K2", &DKarta_Ceny::K2, 4002);
    addName(1205, "K3", &DKarta_Ceny::K3, 4003);
    okButton(2, "Zpět", {});
    form.DataToControls();
}
