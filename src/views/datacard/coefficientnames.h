// The dialog in which a card's coefficients K1 to K3 are named. The names change while they are typed.
#pragma once

#include "toolkit/forms/dialog.h"

struct DKarta_Ceny;

class KXNamesDlg : public MyDialog {
public:
    KXNamesDlg(const std::function<DKarta_Ceny *()> &recapitulation, QWidget *parent);

    bool hasChanged() const { return isChanged; }

private:
    void OnDataChanged(int id) override { isChanged |= id != 0; }

    bool isChanged = false;
};
