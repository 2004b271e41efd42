#include "toolkit/frame/tornwindow.h"

#include "toolkit/frame/documentarea.h"
#include "toolkit/frame/documents.h"
#include "toolkit/frame/tabgroup.h"

#include <QCloseEvent>

static constexpr int closeAllId = 32774;
static constexpr int moveBackId = 45019;

TornWindow::TornWindow(Documents &documents)
    : FrameWindow(documents, Ribbon::Torn)
{
    setAttribute(Qt::WA_DeleteOnClose);
    resize(1200, 800);
    commands().own.on(closeAllId, [this] { close(); });
    commands().own.on(moveBackId, [&documents] { documents.moveAllBack(); });
    commands().refresh();
    connect(&area(), &DocumentArea::emptied, this, &QWidget::close, Qt::QueuedConnection);
}

void TornWindow::closeEvent(QCloseEvent *event)
{
    for (TabGroup *group : area().groups())
        for (QWidget *view : group->views())
            if (!documents().close(view)) {
                event->ignore();
                return;
            }
    event->accept();
}
