#include "views/server/crashreportdialog.h"

#include "foundation/files.h"
#include "foundation/job.h"
#include "foundation/scratchfolder.h"
#include "foundation/user.h"
#include "server/crash/crashdumps.h"
#include "server/programserver.h"
#include "toolkit/frame/systeminfo.h"

#include <QFileInfo>

namespace {

enum Control { Dumps = 1016, Comment = 1017, Send = 1319, Delete = 1320, Later = 1321, Explanation = 1300 };

} // namespace

static QString describe(const QStringList &dumps)
{
    QStringList lines;
    for (const QString &path : dumps)
        if (const QFileInfo dump(path); dump.exists())
            lines += dump.lastModified().toString("dd.MM.yyyy HH:mm    ") + QDir::toNativeSeparators(path);
    return lines.join("\r\n");
}

MiniDumpDlg::MiniDumpDlg(const QStringList &dumps, QWidget *parent)
    : MyDialog(parent)
    , dumps(dumps)
{
    setWindowTitle("Analýza chyby programu");
    form.longText(Dumps, "Nalezeny následující záznamy o chybě a neočekávaném ukončení programu")
        .lines(3, 8)
        .readOnly()
        .setText(describe(dumps));
    QString comment; // of an earlier try
    ReadTextFile(crashCommentPath(dumps), comment);
    form.longText(Comment, "Komentář k chybě")
        .lines(4)
        .tip("Dodatečné informace k chybě od uživatele.\r\nDoplňte informace, které mohou pomoci objasnit výskyt a "
             "okolnosti vzniku chyby.")
        .setText(comment);
    form.info(
        Explanation, "Záznam o neočekávané chybě a ukončení programu",
        "Záznamy vytváří program MerixCORE.\r\n\r\nZáznam obsahuje informace o místu v programu kde došlo k chybě "
        "a slouží k analýze a následné opravě chyby.\r\nNeobsahuje data načtených ocenění.\r\n\r\nPokud chyba "
        "vzniká pouze v konkrétním ocenění - je vhodné odeslat k analýze i toto ocenění.\r\n\r\n"
        "Se záznamy se odešle i popis počítače: jeho název, uživatel, systém a vybavení.");

    okButton(Send, "  Odeslat záznamy\nk analýze", "document-send", [this] { send(); })
        .tip("Odeslat záznamy k analýze\r\n\r\nVšechny uvedené soubory + komentář budou odeslány k "
             "analýze.\r\n\r\nOdeslání se provede šifrovaným SFTP spojením na server programu.");
    const auto deleteAll = [this] {
        deleteDumps();
        MyDialog::reject();
    };
    lowerButton(Delete, "  Neodesílat a vymazat\nzáznamy o chybě", "edit-delete", deleteAll)
        .tip("Neodesílat a vymazat záznamy o chybě\r\n\r\nVšechny uvedené soubory budou vymazány bez odeslání.");
    cancelButton(Later, "  Prozatím neřešit")
        .tip("Prozatím neřešit\r\n\r\nZavřít teď dialog.\r\n\r\nOdeslání se znovu nabídne při příštím spuštění "
             "programu.");
    setSavesNothing();
    form[Comment].setFocus();
}

void MiniDumpDlg::send()
{
    if (!checkProgramServer(windowTitle()))
        return;
    const ScratchFolder place;
    const QString package = place.filePath(crashPackageName(QDateTime::currentDateTime()));
    QString reason;
    if (!packCrashDumps(package, dumps, form[Comment].text(), FormatComputerInfo(SystemInfo::current(), true),
                        &reason)) {
        user::error("Hlášení nelze odeslat.\r\n\r\nSelhalo vytvoření souboru\r\n" + QDir::toNativeSeparators(package)
                    + "\r\n\r\n" + reason);
        return reject();
    }
    const int result =
        runJob({.title = "Odeslání souboru", .startText = "Čekejte prosím ..."},
               [&package](Progress2 &job) { job.result = UploadCrashDump(package, followTransfer(job)); });
    if (result != 1) {
        user::error(QString("Hlášení nelze odeslat.\r\n\r\nSelhalo SFTP odeslání (%1).").arg(result));
        return reject();
    }
    deleteDumps();
    user::tell("Hlášení odesláno.");
    accept();
}

void MiniDumpDlg::reject()
{
    const QString path = crashCommentPath(dumps);
    if (const QString comment = form[Comment].text(); !comment.isEmpty() || FileExists(path))
        writeFileSafely(path, QByteArray("\xEF\xBB\xBF") + comment.toUtf8());
    MyDialog::reject();
}

void MiniDumpDlg::deleteDumps()
{
    QFile::remove(crashCommentPath(dumps));
    for (const QString &dump : dumps)
        if (FileExists(dump))
            DeleteFileChecked(dump);
}
