// A window with a ribbon of its own and an area for documents. The program's main window is one, and so is each
// that was torn off from it.
#pragma once

#include "toolkit/frame/commands.h"
#include "toolkit/frame/ribbon.h"

#include <QMainWindow>

class DocumentArea;
class Documents;
class QDockWidget;
class QSettings;
class SidePanes;

class FrameWindow : public QMainWindow {
    Q_OBJECT

public:
    FrameWindow(Documents &documents, Ribbon::Window kind, QWidget *parent = nullptr);
    ~FrameWindow() override;

    Ribbon &ribbon() const { return *ribbonWidget; }
    DocumentArea &area() const { return *documentArea; }
    // Commands as this window offers them: their state, and what it handles itself.
    WindowCommands &commands() const { return *windowCommands; }
    Documents &documents() const { return allDocuments; }

    // The title of the window, or with none the program's name and version. That of the active document follows it.
    void setTitle(const QString &title);
    // Size, place and panes of the window, and whether its ribbon is minimised. Restore them once the panes exist.
    void saveLayout(QSettings &settings) const;
    void restoreLayout(QSettings &settings);

    // Takes a pane at one of its sides, and offers it in the menu of windows, which brings it back when it was closed.
    // F6 goes round the documents and these panes.
    void offerPane(QDockWidget *pane);

    // Gives the view the commands and the ribbon category that belong to it.
    void setActiveView(QWidget *view);
    QWidget *activeView() const { return shownView; }

protected:
    void changeEvent(QEvent *event) override;

private:
    void addShortcuts();
    void enterNextPane();
    void openViewMenu(QWidget *view, const QPoint &where);
    void showTitle();
    QPoint placeForTornOff() const;

    Documents &allDocuments;
    WindowCommands *windowCommands;
    Ribbon *ribbonWidget;
    DocumentArea *documentArea;
    QPointer<QWidget> shownView;
    QList<QDockWidget *> offeredPanes;
    SidePanes *sidePanes;
    QString title;
};
