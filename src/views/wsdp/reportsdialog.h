// The account's reports at the office: those that are ticked can be bought or deleted, each after a question.
#pragma once

#include "views/wsdp/wsdpdialog.h"
#include "wsdp/reportlist.h"

class WSDP_SestavyDlg : public WsdpDialog {
    Q_OBJECT
public:
    enum { Refresh = FirstOwn, Download };
    using Receiver = std::function<void(const WsdpPurchased &)>;

    // The receiver gets the files of each purchase, however that has ended, and later those that couldn't be sorted then.
    explicit WSDP_SestavyDlg(Receiver receiver, QWidget *parent = nullptr);

    // Lists the reports first.
    int exec() override;

private:
    struct Row : WsdpReportRow {
        bool ticked = false;
    };

    void addReports();
    void showReports();
    void showTotal();
    std::vector<quint64> tickedIds() const;
    void refresh();
    void download();

    const Receiver receiver;
    CUZK_WSDP_Sestavy reports;
    std::vector<Row> rows;
    QSet<quint64> preselected; // once: what the user unticks stays so
    Grid *grid = nullptr;
};
