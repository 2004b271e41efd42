// The head of the open valuation: purpose, dates, client, and what an expert's opinion or a bank needs besides.
#pragma once

#include "toolkit/forms/formview.h"
#include "toolkit/frame/documentview.h"

class FactList;
class PictureBox;

class View_PosudekHead : public MyFormView, public DocumentView {
    Q_OBJECT

public:
    static constexpr const char *kind = "PosudekHead";

    explicit View_PosudekHead(QWidget *parent = nullptr);

    // Saves the head when the user goes on to another view or closes this one.
    void OnActivateView(bool active) override;
    // Shows the head anew, with the address of the main property.
    void refresh() override;

protected:
    void OnDataChanged(int id) override;

private:
    void addTitle();
    void addBasics();
    void addAddress();
    void addExpertOpinion();
    void addBank();
    void addBankOrder();
    void addPayer();

    void refuseExpertOpinion();
    void showSections();
    void passOnValuationDate();
    void prepareInsolvency();
    void showBank();

    void chooseSubject();
    void chooseBank();

    FormRange expertOpinion, bank, payer;
    FormRange bankDetails, payerDetails; // what is left out of those when their check box says so
    FactList *addressDetails = nullptr;
    PictureBox *bankLogo = nullptr;
    QString bankInformation; // a file that exists, or nothing
};
