// The chapter "Místopis": the municipality, the property's place in it, the inspection, and a map of the surroundings.
#pragma once

#include "toolkit/forms/formview.h"
#include "toolkit/frame/documentview.h"

class FormMap;

class View_Mistopis : public MyFormView, public DocumentView {
    Q_OBJECT

public:
    static constexpr const char *kind = "Mistopis";

    explicit View_Mistopis(QWidget *parent = nullptr);

    void OnActivateView(bool active) override;
    void refresh() override;

protected:
    void OnDataChanged(int id) override;

private:
    void addDescriptions();
    void addPlace();
    void addInspection();
    void addMap();

    FormMap *map = nullptr;
};
