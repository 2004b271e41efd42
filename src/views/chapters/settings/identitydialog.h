// The dialog "Zpracovatel", in which the user tells who he is.
#pragma once

#include "valuation/useridentity.h"
#include "views/chapters/settings/settingsdialog.h"

class IdentityDialog : public SettingsDialog {
    Q_OBJECT

public:
    explicit IdentityDialog(QWidget *parent = nullptr);

private:
    void OnDataChanged(int id) override { identity.changed |= id != 0; }
    bool isChanged() const override { return identity.changed; }
    bool save() override;

    UserIdentity identity = g_UserIdentity;
};
