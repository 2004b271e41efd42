// A new version of the program on its way: looked for at the start and on command, downloaded, and handed to the system's
// installer when the program ends.
#pragma once

#include "server/update/programupdate.h"
#include "views/shell/shell.h"

#include <QThread>
#include <QTimer>

class ProgramUpdates : public QObject {
    Q_OBJECT

public:
    explicit ProgramUpdates(Shell &shell);
    ~ProgramUpdates() override;

    // The command "Aktualizace programu".
    void OnCheckUpdate();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    // Asks the server in the background, so that nobody waits for it.
    void askAtStart();
    void stopAsking();
    // Offers what the server has answered, once the user is in the middle of nothing.
    void offerWhenFree();
    // Offers that version and fetches it. The program ends when it is there.
    void offer(const QVersionNumber &version, bool isSurprise);
    bool RunUpdateDownload(const QVersionNumber &version);
    void install();

    Shell &shell;
    std::atomic<int> stopFlag = 0;
    std::unique_ptr<QThread> asking;
    QVersionNumber answered; // waits to be offered
    QTimer freeTimer;
    DownloadedSetup pending;
};
