// What the market analysis or the rent analysis gives. The appraiser chooses each category's price here and says why,
// beside a map of the subject and the comparables.
#pragma once

#include "toolkit/forms/formview.h"
#include "toolkit/frame/documentview.h"

class FormMap;
class AnalyzaVyhodnoceni_GridCtrl;
class Shell;
struct AnalyzaVyhodnoceni;

class View_AnalyzaVyhodnoceni : public MyFormView, public DocumentView {
    Q_OBJECT

public:
    static constexpr const char *marketKind = "AnalyzaTrhuVyhodnoceni", *rentKind = "AnalyzaNajmuVyhodnoceni";

    explicit View_AnalyzaVyhodnoceni(bool rent, QWidget *parent = nullptr);

    // Evaluates anew when the user comes, and saves when he goes on.
    void OnActivateView(bool active) override;
    void refresh() override;

protected:
    void OnDataChanged(int id) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    void shareHeight();
    void addTitle();
    void addPanel();
    void addMap();
    void evaluate();
    void showChoices();
    void OnPrintMenu();
    void PrintCheck();

    const bool rent;
    AnalyzaVyhodnoceni &evaluation;
    AnalyzaVyhodnoceni_GridCtrl *grid;
    FormRange panel;
    FormMap *map = nullptr;
    std::optional<double> shownPrice; // that the cards have of the selected category
};

// Both views with their commands.
void addEvaluationViews(Shell &shell);
