// A window of its own for documents that were torn off from the main one.
#pragma once

#include "toolkit/frame/framewindow.h"

class TornWindow : public FrameWindow {
    Q_OBJECT

public:
    explicit TornWindow(Documents &documents);

protected:
    void closeEvent(QCloseEvent *event) override;
};
