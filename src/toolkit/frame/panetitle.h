// The title bar of a docking pane, with buttons that are large enough to be hit.
#pragma once

#include <QWidget>

#include <functional>

class QDockWidget;

class PaneTitle : public QWidget {
    Q_OBJECT

public:
    // Becomes the pane's title bar.
    explicit PaneTitle(QDockWidget *pane);

private:
    void addButton(const QString &icon, const QString &tip, std::function<void()> action);
};
