#include "views/server/programupdates.h"

#include "foundation/job.h"
#include "foundation/net/services.h"
#include "foundation/user.h"
#include "platform/installer.h"
#include "server/programserver.h"
#include "toolkit/frame/commandids.h"
#include "views/shell/unattendedend.h"

#include <QApplication>
#include <QDir>
#include <QSettings>

// The version that was last handed to the system's installer, which doesn't tell how it went.
static constexpr const char *handedOver = "Update_Version";

ProgramUpdates::ProgramUpdates(Shell &shell)
    : QObject(&shell)
    , shell(shell)
{
    freeTimer.setInterval(std::chrono::seconds(2));
    connect(&freeTimer, &QTimer::timeout, this, &ProgramUpdates::offerWhenFree);
    shell.commands().on(ID_UVOD_UPDATE, [this] { OnCheckUpdate(); });

    shell.steps.startingWork.add(300, "update", [this] { askAtStart(); });
    shell.steps.askingToEnd.add(200, "update", [this](QString &question) {
        if (!pending.path.isEmpty())
            question += "\r\n\r\nBude spuštěna stažená aktualizace programu.";
    });
    shell.steps.ending.add(100, "update", [this] { stopAsking(); });
    shell.steps.ending.add(900, "installation", [this] {
        if (!endsUnattended)
            install();
    });
}

ProgramUpdates::~ProgramUpdates()
{
    stopAsking();
}

// ---- at the start

void ProgramUpdates::askAtStart()
{
    if (services().programServer.SFTP_SERVER.isEmpty() || !obstacleToUpdates().isEmpty())
        return;
    asking.reset(QThread::create([this] {
        QVersionNumber version;
        if (CheckForUpdate(version, {.stop = &stopFlag}) == HasUpdate)
            QMetaObject::invokeMethod(this, [this, version] {
                if (stopFlag)
                    return;
                answered = version;
                qApp->installEventFilter(this);
                freeTimer.start();
            });
    }));
    asking->start(QThread::LowPriority);
}

void ProgramUpdates::stopAsking()
{
    stopFlag = 1;
    if (asking)
        asking->wait();
    freeTimer.stop();
    qApp->removeEventFilter(this);
}

// Who is typing or clicking would answer the question without having read it.
bool ProgramUpdates::eventFilter(QObject *, QEvent *event)
{
    if (event->type() == QEvent::KeyPress || event->type() == QEvent::MouseButtonPress)
        freeTimer.start();
    return false;
}

void ProgramUpdates::offerWhenFree()
{
    if (shell.mode() != FrameMode::NoValuation || QApplication::activeModalWidget()
        || QApplication::activePopupWidget())
        return;
    stopAsking();
    offer(answered, true);
}

// ---- on command

void ProgramUpdates::OnCheckUpdate()
{
    if (shell.hasValuation())
        return user::tell("Před kontrolou aktualizace nejdříve zavřete otevřené ocenění.\r\n\r\n(případná instalace "
                          "aktualizace musí nejdřív ukončit program)",
                          "Kontrola aktualizace");
    const QString caption = "Aktualizace";
    if (!checkProgramServer(caption))
        return;
    stopAsking(); // its answer would be out of date

    Progress2 job;
    QVersionNumber version;
    QString error;
    const int result = runJob({.title = "Kontrola aktualizace", .abortButton = "Přerušit"}, job, [&](Progress2 &) {
        job.result = CheckForUpdate(version, {.stop = &job.abortRequest()}, &error);
    });
    if (job.aborted())
        return;
    const QString failure = "Kontrola aktualizace selhala.", why = "\r\n\r\n" + error;
    switch (result) {
    case HasUpdate: return offer(version, false);
    case UpToDate: return user::tell("Používáte aktuální verzi programu.", caption);
    case NoConnection: return user::error(failure + "\r\n\r\nNelze se spojit s aktualizačním serverem!" + why, caption);
    case NotRead: return user::error(failure + "\r\n\r\nNelze stáhnout informace o aktualizaci!" + why, caption);
    default: return user::error(failure, caption);
    }
}

// ---- the download

void ProgramUpdates::offer(const QVersionNumber &version, bool isSurprise)
{
    const QString caption = "Aktualizace programu";
    QString found = QString("Nalezena aktualizace programu verze %1\r\n\r\n").arg(version.toString());
    if (const QString obstacle = obstacleToUpdates(); !obstacle.isEmpty())
        return user::tell(found + obstacle, caption);
    const bool isOlder = version < runningVersion();
    if (isOlder)
        found += QString("Je STARŠÍ než verze %1, kterou používáte. Výrobce se k ní mohl vrátit kvůli chybě v novější "
                         "verzi. Nevíte-li o tom, aktualizaci odmítněte.\r\n\r\n")
                     .arg(runningVersion().toString());
    if (QSettings().value(handedOver).toString() == version.toString())
        found += "Její minulá instalace se nedokončila: buď selhala, nebo k ní chybělo heslo správce.\r\n\r\n";
    const user::Message question = {
        .text = found
                + "Stáhnout aktualizaci ?\r\n\r\nInstalace aktualizace se nabídne po ukončení programu.\r\nInstalace "
                  "může vyžadovat práva Správce počítače.",
        .caption = caption,
        .icon = isOlder ? user::Icon::Warning : user::Icon::Information,
        .buttons = user::Buttons::YesNo,
        .proposesNo = isSurprise || isOlder, // who is typing must not agree
    };
    if (user::show(question) == user::Answer::Yes && RunUpdateDownload(version))
        emit shell.endRequested();
}

bool ProgramUpdates::RunUpdateDownload(const QVersionNumber &version)
{
    const JobWindow window = {.title = "Stahování aktualizace", .bars = {JobWindow::Normal, JobWindow::Hidden}};
    pending = {}; // a download before this one, whose file is replaced
    DownloadedSetup setup;
    const int result = runJob(window, [&](Progress2 &job) {
        QString error;
        job.result = DownloadUpdateSetup(version, setup, followTransfer(job), &error);
        job.SetLine2(error);
        job.ShowDone(error.isEmpty() ? "HOTOVO" : "HOTOVO - CHYBA !");
    });
    if (result != Downloaded)
        return false;
    pending = setup;
    return true;
}

// Between the download and the program's end somebody may have put another file in its place.
void ProgramUpdates::install()
{
    const DownloadedSetup setup = std::exchange(pending, {});
    if (setup.path.isEmpty())
        return;
    const QString caption = "Aktualizace programu", shownPath = QDir::toNativeSeparators(setup.path);
    if (!setup.isUnchanged()) {
        QFile::remove(setup.path);
        user::error("Stažená aktualizace se mezitím změnila, proto nebude spuštěna.\r\n\r\n" + shownPath, caption);
    } else if (platform::installPackage(setup.path, setup.release, setup.signature))
        QSettings().setValue(handedOver, setup.version.toString());
    else
        user::tell("Aktualizace programu je stažena a ověřena. Nainstalujte ji ze souboru\r\n\r\n" + shownPath,
                   caption);
}
