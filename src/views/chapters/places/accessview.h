// One access route: over which parcels and what kind of road it leads, whether it is secured, and its maps.
#pragma once

#include "toolkit/forms/formview.h"
#include "toolkit/frame/documentview.h"

class PristupNem_GridCtrl;
struct Pristup;

class Pristup_View : public MyFormView, public DocumentView {
    Q_OBJECT

public:
    static constexpr const char *kind = "Pristup"; // its key is the route's id

    explicit Pristup_View(quint64 routeId, QWidget *parent = nullptr);

    // Null once it was deleted; whoever keeps the windows closes this one then.
    Pristup *route() const;

    void OnActivateView(bool active) override;
    void refresh() override;

protected:
    void OnDataChanged(int id) override;

private:
    struct MapPreview;

    void addTitle();
    void addParcels();
    void addRoad();
    void addRisk();
    void addMaps();

    void showSections(const Pristup &shown);
    void OnParcelsChanged();
    void ChooseTerritory();
    void offerAutoFill();
    void OnAutoFill();
    void OnLoadOwners();
    void OnMapPreview(MapPreview &preview);
    void OnCheckPrintMenu();
    void OnDeleteAccess();

    const quint64 routeId;
    PristupNem_GridCtrl *grid;
    FormRange defects, risk;
};
