// The order of ownership overviews, with the search for their persons.
#pragma once

#include "views/wsdp/orderdialog.h"
#include "wsdp/search.h"

class WSDP_PrehledDlg : public WsdpOrderDialog {
    Q_OBJECT
public:
    enum { ByCompany = FirstOwn, ByBirthNumber, ByName, Ico, Company, BirthNumber, FirstName, Surname, Born };
    explicit WSDP_PrehledDlg(QWidget *parent = nullptr);

protected:
    void OnDataChanged(int id) override;

private:
    void addQuery();
    std::optional<WsdpPersonQuery> query();

    int way = ByCompany;
    WsdpPersonQuery typed;
    CUZK_WSDP_Osoby persons;
    std::function<void()> showPersons;
};
