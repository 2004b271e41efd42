// The pane "Nemovitost": what is known about the property that the user picked last.
#pragma once

#include <QWidget>

class PropertyList;

class CPropertiesWnd : public QWidget {
    Q_OBJECT

public:
    explicit CPropertiesWnd(QWidget *parent = nullptr);

    void ShowSelection();

private:
    PropertyList *list;
};
