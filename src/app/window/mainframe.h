// The program's main window: ribbon, panes, and the documents between them. All that it shows comes from the subsystems,
// through its shell.
#pragma once

#include "views/shell/shell.h"

class CMainFrame : public FrameWindow {
    Q_OBJECT

public:
    explicit CMainFrame(Documents &documents);

    Shell &shell() const { return *ownShell; }
    // Lays the window out as the user left it, once all panes are there.
    void restore();
    // Ends the program without asking whether to.
    void closeUnasked();

protected:
    void closeEvent(QCloseEvent *event) override;

private:
    bool mayEnd();

    Shell *ownShell;
    bool asked = false;
};
