// The program's main window: ribbon, three panes, and the documents between them. What is shown follows from whether a
// valuation is open.
#pragma once

#include "toolkit/frame/framemode.h"
#include "toolkit/frame/framewindow.h"

#include <QTimer>

class QDockWidget;

class CMainFrame : public FrameWindow {
    Q_OBJECT

public:
    explicit CMainFrame(Documents &documents);

    FrameMode mode() const { return current; }
    bool hasValuation() const { return current == FrameMode::Valuation; }
    // Shows the panes and ribbon categories that belong to the mode and to the open valuation's switches.
    void SetMode(FrameMode mode);
    // Only the ribbon categories of these, for when a switch of the valuation has changed.
    void updateCategories();
    // The program's name, or that of the open valuation.
    void UpdateTitle();
    // Tells on the ribbon when the valuation's report was written.
    void UpdateReportStatus();

    enum Pane { PropertyList, Inspector, Output };
    void setPane(Pane pane, QWidget *content);
    // Opens a pane that the user has closed. One that lies behind another stays there.
    void showPane(Pane pane);

    // Writes what has changed. False when that failed, and the user knows.
    bool SaveWork();
    // The same, as happens by itself now and then, so that a power cut costs little.
    void KeepWork();
    // Closes all views, then writes and closes the open valuation. False when the user stays because something could
    // not be saved; the valuation is then still open.
    bool closeValuation();
    // Ends the program without asking whether to.
    void closeUnasked();

protected:
    void closeEvent(QCloseEvent *event) override;

private:
    void addPane(Pane pane, QDockWidget *dock, const char *name, Qt::DockWidgetArea area, int size);
    bool confirmClose() const;
    QString reportStatus() const;

    FrameMode current = FrameMode::Starting;
    QDockWidget *panes[3] = {};
    QTimer reportTimer;
    QString shownReportStatus;
    QTimer keepTimer;
    bool isKept = true; // the last time that the valuation was saved
    bool asked = false;
};
