// The window "Cenové údaje": one tab chooses and loads recorded sales, the other browses them.
#pragma once

#include "toolkit/forms/tabview.h"
#include "toolkit/frame/documentview.h"

class View_CU_Tabs : public TabView, public DocumentView {
    Q_OBJECT

public:
    static constexpr const char *kind = "CenoveUdaje";
    enum Page { Selection = 1, Browsing };

    // The program's commands lead to the order of missing months.
    explicit View_CU_Tabs(const CommandHandlers &program, QWidget *parent = nullptr);

    // The cache or the valuation may have changed. Loaded records stay as they are filtered.
    void refresh() override;
};
