// The searches for a parcel, a building and a unit.
#pragma once

#include "views/wsdp/searchdialog.h"
#include "wsdp/search.h"

class WSDP_ParcelyDlg : public WsdpSearchDialog {
    Q_OBJECT
public:
    enum { Number = FirstOwn };
    explicit WSDP_ParcelyDlg(QWidget *parent = nullptr);

private:
    std::vector<Hit> search() override;

    Text<20> number;
};

// Buildings and their units are found by the house number.
class WsdpHouseSearchDialog : public WsdpSearchDialog {
    Q_OBJECT
public:
    enum { NumberKind = FirstOwn, HouseNumber, UnitNumber };

protected:
    WsdpHouseSearchDialog(const QString &title, QWidget *parent);
    // Nothing while something is missing.
    std::optional<WsdpBuildingQuery> house();

private:
    WsdpBuildingQuery query;
};

class WSDP_StavbyDlg : public WsdpHouseSearchDialog {
    Q_OBJECT
public:
    explicit WSDP_StavbyDlg(QWidget *parent = nullptr);

private:
    std::vector<Hit> search() override;
};

class WSDP_JednotkyDlg : public WsdpHouseSearchDialog {
    Q_OBJECT
public:
    explicit WSDP_JednotkyDlg(QWidget *parent = nullptr);

private:
    std::vector<Hit> search() override;

    Text<16> unit;
};
