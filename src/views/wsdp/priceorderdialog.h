// The order of price data, which takes over the months that the price window has found missing.
#pragma once

#include "views/wsdp/orderdialog.h"

class WSDP_CenyDlg : public WsdpOrderDialog {
    Q_OBJECT
public:
    enum { FromMonth = FirstOwn, FromYear, ToMonth, ToYear };
    explicit WSDP_CenyDlg(QWidget *parent = nullptr);

private:
    struct Month {
        int year, month;
        QDate firstDay() const { return {year, month, 1}; }
    };

    void addPeriod();

    const QDate lastFinished = QDate::currentDate().addMonths(-1);
    Month from, to;
};
