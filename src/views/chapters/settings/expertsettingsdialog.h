// The program's settings for experts' opinions: who the expert is, who works with him, and his own texts.
#pragma once

#include "chapters/expertsettings.h"
#include "views/chapters/settings/settingsdialog.h"

class Grid;

class SetupZPDlg : public SettingsDialog {
    Q_OBJECT

public:
    explicit SetupZPDlg(QWidget *parent = nullptr);

private:
    void OnDataChanged(int id) override;
    bool isChanged() const override { return draft.settings.changed; }
    bool save() override { return draft.save(); }

    void addSwitches();
    void addPersons();
    void addTextButtons();
    void ChooseSignature(ZP_Osoby &person);

    ExpertSettingsDraft draft;
    FormRange expert, whileEnabled;
    Grid *grid = nullptr;
};
