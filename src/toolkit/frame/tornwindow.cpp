#include "toolkit/frame/tornwindow.h"

#include "toolkit/frame/documentarea.h"
#include "toolkit/frame/documents.h"
#include "toolkit/frame/tabgroup.h"

#include <QCloseEvent>

TornWindow::TornWindow(Documents &documents)
    : FrameWindow(documents, Ribbon::Torn)
{
    setAttribute(Qt::WA_DeleteOnClose);
    resize(1200, 800);
    commands().own.on(ID_CLOSE_ALL, [this] { close(); });
    commands().own.on(ID_CLOSE_MOVE, [&documents] { documents.moveAllBack(); });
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
