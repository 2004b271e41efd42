// The pane "Nemovitost": what is known about the thing that the user picked last, with links to public maps of its
// place. pages.h lists what it can show.
#pragma once

#include "inspector/links.h"
#include "inspector/selection.h"

#include <QWidget>

class PropertyList;
class QToolBar;

class CPropertiesWnd : public QWidget {
    Q_OBJECT

public:
    explicit CPropertiesWnd(QWidget *parent = nullptr);

    // Builds all rows anew from the selection. While that stays the same, the user keeps his place among them.
    void ShowSelection();

private:
    void addLink(MapPortal portal, const QString &icon, const QString &text, const QString &tip);
    void showLinks();

    QToolBar *toolBar;
    PropertyList *list;
    struct Link {
        QAction *action;
        MapPortal portal;
        QString tip;
    };
    std::vector<Link> links;
    SelectedObject shown;
};
