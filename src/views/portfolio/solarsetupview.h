// The settings of the open valuation's solar assessment: the panel, the price of an installation, and how its reports are
// named and written.
#pragma once

#include "toolkit/forms/formview.h"
#include "toolkit/frame/documentview.h"

class SolarSetupView : public MyFormView, public DocumentView {
    Q_OBJECT

public:
    static constexpr const char *kind = "SolarSetup";

    explicit SolarSetupView(QWidget *parent = nullptr);

    void OnActivateView(bool active) override;
    void refresh() override { form.DataToControls(); }

private:
    void OnDataChanged(int id) override;

    void addPrices();
    void addOutput();
};
