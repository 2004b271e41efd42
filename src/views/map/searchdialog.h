// The dialog that finds a parcel or a building by its number in one of the loaded cadastral areas.
#pragma once

#include "cadastre/territory/ruianmanager.h"
#include "toolkit/forms/dialog.h"

class Grid;

class MapSearchDlg : public MyDialog {
    Q_OBJECT
public:
    enum Mode { Parcel, Building };
    explicit MapSearchDlg(Mode mode, QWidget *parent = nullptr);

    // Once it is accepted: the parcel, or that of the building, which may be unknown. Good while the dialog lives.
    const CUZK_RUIAN_Parcela *parcel() const { return chosen; }
    quint32 areaCode() const { return KU; }

protected:
    void OnDataChanged(int id) override;
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    void FillParcels(const ParcelNumber &number);
    void FillBuildings(quint32 number);
    void OnOK();

    const Mode mode;
    quint32 KU = 0;
    Text<200> typed; // also what was copied from a table
    CUZK_RUIAN_Manager::Area area;
    std::vector<const CUZK_RUIAN_Parcela *> parcelOfRow;
    const CUZK_RUIAN_Parcela *chosen = nullptr;
    Grid *grid;
};
