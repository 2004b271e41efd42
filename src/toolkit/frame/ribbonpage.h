// The panels of one ribbon category, fitted into the width that there is.
#pragma once

#include "toolkit/frame/commands.h"

#include <QWidget>

class RibbonPanel;

class RibbonPage : public QWidget {
    Q_OBJECT

public:
    RibbonPage(const RibbonCategory &category, WindowCommands &commands, QWidget *parent);

    // What can be reached by keyboard, in reading order.
    QList<QWidget *> stops() const;
    const std::vector<RibbonPanel *> &allPanels() const { return panels; }

signals:
    // A button was pressed; what was opened to reach it can close.
    void commandChosen();

protected:
    bool event(QEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    void arrange();

    std::vector<RibbonPanel *> panels;
};
