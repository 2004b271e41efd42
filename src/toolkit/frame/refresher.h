// Renews what a widget shows only while somebody can see it: one that lies behind another tab, or in a closed pane,
// catches up when it is shown.
#pragma once

#include <QObject>

#include <functional>

class QWidget;

class Refresher : public QObject {
public:
    // Lives as long as the widget.
    Refresher(QWidget &widget, std::function<void()> refresh);

    // Refreshes now if the widget is visible, otherwise before it is next painted.
    void request();
    void refreshNow();

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    QWidget &widget;
    const std::function<void()> refresh;
    bool stale = false;
};
