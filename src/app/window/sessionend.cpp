#include "app/window/sessionend.h"

#include "app/window/mainframe.h"
#include "foundation/user.h"
#include "platform/termination.h"
#include "toolkit/forms/openinput.h"
#include "toolkit/frame/progressdialog.h"
#include "views/shell/unattendedend.h"

#include <QApplication>
#include <QDialog>

SessionEnd::SessionEnd(CMainFrame &frame)
    : frame(frame)
{
    platform::onTermination([this] { begin(); });
    qApp->installEventFilter(this);
    pace.setInterval(20);
    connect(&pace, &QTimer::timeout, this, &SessionEnd::goOn);
}

// The session manager ends the program by this event. After the last window has closed, it is the program's own.
bool SessionEnd::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() != QEvent::Quit || watched != qApp || !frame.isVisible())
        return false;
    begin();
    return true;
}

void SessionEnd::begin()
{
    if (endsUnattended)
        return;
    endsUnattended = true;
    user::install(user::refusalOf);
    pace.start();
}

// What waits for a dialog goes on when that is closed, and may open the next one.
void SessionEnd::goOn()
{
    if (QWidget *popup = QApplication::activePopupWidget())
        popup->close();
    if (QWidget *modal = QApplication::activeModalWidget()) {
        if (auto *job = qobject_cast<ProgressDialog *>(modal)) {
            if (!isClosing) // closing has its own
                job->abort();
        } else if (auto *dialog = qobject_cast<QDialog *>(modal)) {
            dialog->reject();
            if (dialog->isVisible()) // it insists on an answer
                dialog->done(QDialog::Rejected);
        } else {
            modal->close();
        }
        return;
    }
    if (std::exchange(isClosing, true))
        return;
    abandonInput(nullptr);
    frame.closeUnasked();
    if (frame.isVisible()) // something could not be closed
        QCoreApplication::exit();
}
