#include "views/chapters/photos/screenclip.h"

#include "foundation/picture.h"
#include "foundation/user.h"
#include "platform/screenclip.h"

#include <QProcess>
#include <QTemporaryDir>
#include <QTimer>
#include <QWidget>

static constexpr const char *caption = "Výstřižky";
static constexpr int millisecondsToGiveWay = 400; // desktops let a window fade

void startScreenClip(QWidget *owner, const std::function<void(const QImage &)> &take)
{
    const auto folder = std::make_shared<QTemporaryDir>();
    const QString file = folder->filePath("vystrizek.png");
    const QStringList command = platform::screenClipCommand(file);
    if (command.isEmpty()) {
        user::tell("V počítači není žádný nástroj na výstřižky obrazovky. Nainstalujte jeden z těchto:\r\n\r\n"
                       + platform::screenClipTools(),
                   caption);
        return;
    }
    auto *tool = new QProcess(owner);
    const auto finish = [owner, tool, folder, file, take] {
        tool->deleteLater();
        QWidget *window = owner->window();
        window->setWindowState(window->windowState() & ~Qt::WindowMinimized);
        window->activateWindow();
        if (const QImage clip = loadPicture(file); !clip.isNull())
            take(clip);
        else if (tool->error() != QProcess::UnknownError)
            user::error("Nástroj na výstřižky selhal.\r\n\r\n" + tool->program() + "\r\n" + tool->errorString(),
                        caption);
    };
    // Queued, since a tool also ends when its owner is destroyed.
    const auto finishOnceEnded = [finish](QProcess::ProcessState state) {
        if (state == QProcess::NotRunning)
            finish();
    };
    QObject::connect(tool, &QProcess::stateChanged, owner, finishOnceEnded, Qt::QueuedConnection);
    owner->window()->showMinimized();
    QTimer::singleShot(millisecondsToGiveWay, tool, [tool, command] { tool->start(command.first(), command.mid(1)); });
}
