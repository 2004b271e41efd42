// The order of ownership sheets: those that are entered by their numbers, and those of a search's hits.
#pragma once

#include "views/wsdp/orderdialog.h"

class WSDP_LVDlg : public WsdpOrderDialog {
    Q_OBJECT
public:
    enum { Number = FirstOwn, WithPdf };
    explicit WSDP_LVDlg(QWidget *parent = nullptr);

protected:
    void OnDataChanged(int id) override;

private:
    void addSheet();
    void goToNumber();

    quint32 number = 0;
    // The territory in which the number was last added or shown again; none once another number is typed.
    quint32 placeOfNumber = 0;
    bool withPdf = false;
};
