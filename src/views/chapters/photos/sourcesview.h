// The chapter "Podklady a přílohy": the documents that the valuation rests on, and which of them are appended to it.
#pragma once

#include "toolkit/forms/formview.h"
#include "toolkit/frame/documentview.h"

class Grid;
struct PodkladyDalsi1;

class Podklady_View : public MyFormView, public DocumentView {
    Q_OBJECT
public:
    explicit Podklady_View(QWidget *parent = nullptr);

    void refresh() override;
    void OnActivateView(bool active) override;

protected:
    void OnDataChanged(int id) override;
    void resizeEvent(QResizeEvent *event) override;
    void closeEvent(QCloseEvent *event) override;

private:
    Grid *addGrid(int id, int summaryId, const QString &heading, const QString &help, const QString &emptyText = {});
    void addExtracts();
    void addDeeds();
    void addOthers();
    void openOrAttach(PodkladyDalsi1 &document);
    void showSummaries();

    std::vector<Grid *> lists;
};
