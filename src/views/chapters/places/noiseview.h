// The chapter "Hluková zátěž": what the noise map and the inspection tell of the noise at the main property.
#pragma once

#include "toolkit/forms/formview.h"
#include "toolkit/frame/documentview.h"

class FormMap;

class View_Hluk : public MyFormView, public DocumentView {
    Q_OBJECT

public:
    static constexpr const char *kind = "Hluk";

    explicit View_Hluk(QWidget *parent = nullptr);

    void OnActivateView(bool active) override;
    void refresh() override { form.DataToControls(); }

protected:
    void OnDataChanged(int id) override;

private:
    void addFindings();
    void addMap();
    void addExplanation();

    FormRange findings;
    FormMap *map = nullptr;
};
