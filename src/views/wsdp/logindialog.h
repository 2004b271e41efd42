// Logs in with one of the stored accounts, or with a new one, which is then stored. It is accepted once the office has.
#pragma once

#include "toolkit/forms/dialog.h"
#include "wsdp/account.h"

class WSDP_LoginDlg : public MyDialog {
    Q_OBJECT
public:
    enum Control { FirstSlot = 100, Description = 110, User, Password, Pin, Trial, Free, LogIn };

    explicit WSDP_LoginDlg(QWidget *parent = nullptr);

protected:
    void OnDataChanged(int id) override;

private:
    void showSlot();
    WsdpAccount typedAccount() const;
    bool usesStored() const;
    bool mayReplaceStored() const;
    void logIn();

    int slot;
    int outdated = -1; // the slot whose stored password the office has refused
    WsdpAccount account;
    bool trial = false, free = false;
    QString password, pin;
};
