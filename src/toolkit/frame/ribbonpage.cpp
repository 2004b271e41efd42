#include "toolkit/frame/ribbonpage.h"

#include "toolkit/frame/ribbonmeasures.h"
#include "toolkit/frame/ribbonpanel.h"

#include <QEvent>

RibbonPage::RibbonPage(const RibbonCategory &category, WindowCommands &commands, QWidget *parent)
    : QWidget(parent)
{
    setFixedHeight(ribbon::panelHeight);
    for (const RibbonPanelText &description : category.panels) {
        auto *panel = new RibbonPanel(description, commands, this);
        connect(panel, &RibbonPanel::commandChosen, this, &RibbonPage::commandChosen);
        panels.push_back(panel);
    }
}

QList<QWidget *> RibbonPage::stops() const
{
    QList<QWidget *> stops;
    for (const RibbonPanel *panel : panels)
        stops += panel->stops();
    return stops;
}

bool RibbonPage::event(QEvent *event)
{
    // While it is hidden, nobody tells it of longer texts.
    if (event->type() == QEvent::LayoutRequest || event->type() == QEvent::Show)
        arrange();
    return QWidget::event(event);
}

void RibbonPage::resizeEvent(QResizeEvent *)
{
    arrange();
}

// Where the width doesn't suffice, the panels on the right become compact first, then one button each.
void RibbonPage::arrange()
{
    std::vector<RibbonPanel::Form> forms(panels.size(), RibbonPanel::Full);
    int needed = 0;
    for (const RibbonPanel *panel : panels)
        needed += panel->widthIn(RibbonPanel::Full);
    for (const auto form : {RibbonPanel::Compact, RibbonPanel::Collapsed}) {
        for (std::size_t i = panels.size(); i-- > 0 && needed > width();) {
            const int saved = panels[i]->widthIn(forms[i]) - panels[i]->widthIn(form);
            if (saved <= 0)
                continue;
            needed -= saved;
            forms[i] = form;
        }
    }
    int left = 0;
    for (std::size_t i = 0; i < panels.size(); ++i) {
        panels[i]->setForm(forms[i]);
        panels[i]->setGeometry(left, 0, panels[i]->widthIn(forms[i]), height());
        left += panels[i]->width();
    }
}
