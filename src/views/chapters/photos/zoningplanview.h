// The chapter on what the zoning plan says of the valued land, with two cut-outs of its map.
#pragma once

#include "toolkit/forms/formview.h"

class PictureBox;

class View_UzemniPlan : public MyFormView {
    Q_OBJECT
public:
    explicit View_UzemniPlan(QWidget *parent = nullptr);

    void OnActivateView(bool active) override;

protected:
    void OnDataChanged(int id) override;
    void closeEvent(QCloseEvent *event) override;

private:
    void addTexts();
    void addMap(int index);
    void showWhetherDeletable(int index);

    FormRange texts, maps;
    std::vector<PictureBox *> pictures;
};
