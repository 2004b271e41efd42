// A window of its own for documents that were torn off from the main one.
#pragma once

#include "toolkit/frame/framewindow.h"

class TornWindow : public FrameWindow {
    Q_OBJECT

public:
    explicit TornWindow(Documents &documents);

    // Fills the screen that the point lies on, unless the main window is there: beside that one it takes a part of the
    // screen, as near to the point as it can.
    void showAt(const QPoint &where);

protected:
    void closeEvent(QCloseEvent *event) override;
};
