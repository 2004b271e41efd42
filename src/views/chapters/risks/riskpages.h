// The four pages of the chapter on risks, each with one or two of its lists.
#pragma once

#include "toolkit/forms/formview.h"

class RiskGrid;

// What the ownership sheets of the valuation can't tell of rights and restrictions, as its report says it.
QStringList unknownRelations();

class RiskPage : public MyFormView {
    Q_OBJECT
public:
    // Shows the lists as they are now.
    virtual void refresh();

protected:
    RiskPage();
    void OnDataChanged(int id) override;

    FormItem &addHeading(int id, const QString &text);
    // What stands only on extracts isn't known from an ownership overview.
    void addGrid(int id, RiskGrid *grid, bool isOnExtracts = false);

private:
    std::vector<std::pair<RiskGrid *, bool>> grids;
};

// Restrictions of ownership and protections, with the rating of all risks.
class View_Rizika_LV : public RiskPage {
public:
    View_Rizika_LV();

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    void addLegend();

    FormRange legend;
};

// Buildings on the land of others, and floods.
class View_Rizika_KN : public RiskPage {
public:
    View_Rizika_KN();
    void refresh() override;

private:
    RiskGrid *floodsGrid;
};

// What no sheet tells.
class View_Rizika_Ost : public RiskPage {
public:
    View_Rizika_Ost();
};

// Rights in favour of the valued properties.
class View_Rizika_LV_B1 : public RiskPage {
public:
    View_Rizika_LV_B1();
};
