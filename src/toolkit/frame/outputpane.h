// The pane "Output": three lists under tabs.
#pragma once

#include <QDockWidget>

class QListWidget;

class OutputPane : public QDockWidget {
    Q_OBJECT

public:
    explicit OutputPane(QWidget *parent = nullptr);

private:
    void openMenu(QListWidget *list, const QPoint &place);
};
