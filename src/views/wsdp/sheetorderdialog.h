// The order of ownership sheets: those that are entered by their numbers, and those of a search's hits.
#pragma once

#include "views/wsdp/orderdialog.h"

class WSDP_LVDlg : public WsdpOrderDialog {
    Q_OBJECT
public:
    enum { Number = FirstOwn, WithPdf };
    explicit WSDP_LVDlg(QWidget *parent = nullptr);

private:
    void addSheet();

    quint32 number = 0;
    bool withPdf = false;
};
