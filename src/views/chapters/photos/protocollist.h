// The list of the open valuation's protocols, where they are created, opened and deleted.
#pragma once

#include "toolkit/forms/formview.h"

class Documents;
class Grid;

class View_ProtokolList : public MyFormView {
    Q_OBJECT

public:
    static constexpr const char *kind = "ProtokolList";

    // The documents hold the windows of protocols, which close with their protocol.
    explicit View_ProtokolList(Documents &documents, QWidget *parent = nullptr);

private:
    void showEvent(QShowEvent *event) override;
    void Fill(quint32 selected);
    void enableButtons();
    void OnOpen();
    void OnNew();
    void OnDelete();

    Documents &documents;
    Grid *grid;
};
