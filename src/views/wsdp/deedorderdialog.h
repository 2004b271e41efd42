// The order of deeds: those that the legal relations have put on the list, and those found by their proceeding.
#pragma once

#include "views/wsdp/orderdialog.h"

class WSDP_ListinyDlg : public WsdpOrderDialog {
    Q_OBJECT
public:
    enum { Proceeding = FirstOwn };
    explicit WSDP_ListinyDlg(QWidget *parent = nullptr);

private:
    void find();

    Text<40> proceeding;
    std::vector<WSDP_LIST_Item> deeds;
    std::function<void()> showDeeds;
};
