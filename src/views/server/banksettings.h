// The dialogs in which the user allows valuations for a bank, and tells how that bank knows him.
#pragma once

#include "valuation/banks.h"
#include "views/chapters/settings/settingsdialog.h"

class BankSettingsDialog : public SettingsDialog {
    Q_OBJECT

protected:
    BankSettingsDialog(const QString &title, QWidget *parent);

    // The bank's picture at the right, and what valuers have to know.
    void addExplanation(quint64 ICO, const QString &heading, const QString &text);

    void OnDataChanged(int id) override { draft.changed |= id != 0; }
    bool isChanged() const override { return draft.changed; }
    bool save() override;

    Banky_Cfg draft = g_BankyCfg;
};

class SetupBankCSDlg : public BankSettingsDialog {
    Q_OBJECT

public:
    explicit SetupBankCSDlg(QWidget *parent = nullptr);

private:
    void OnDataChanged(int id) override;
    bool save() override;
    void proposeValuer();

    FormRange whileEnabled, valuer;
};

class SetupBankFIODlg : public BankSettingsDialog {
    Q_OBJECT

public:
    explicit SetupBankFIODlg(QWidget *parent = nullptr);
};
