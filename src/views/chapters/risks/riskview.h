// The chapter "Rizika a podmínky platnosti ceny": all lists of risks behind four tabs.
#pragma once

#include "toolkit/forms/tabview.h"
#include "toolkit/frame/documentview.h"

class Shell;

class View_Rizika_Tabs : public TabView, public DocumentView {
    Q_OBJECT
public:
    static constexpr char kind[] = "Rizika";
    enum Page { Restrictions = 1, CadastreAndFloods, OtherRisks, RightsInFavour };

    View_Rizika_Tabs();

    // Rebuilds the lists from the sheets, without dropping what no longer applies.
    void refresh() override;
    void OnActivateView(bool active) override;

private:
    void showTabIcons();
};

// The view with its command, and the steps that find floods and risks while the sheets are loaded.
void installRisks(Shell &shell);
