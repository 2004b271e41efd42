#include "documents/word/wordautomation.h"

#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/job.h"
#include "foundation/user.h"
#include "platform/documentlock.h"
#include "platform/platform.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>

#include <atomic>
#include <cerrno>

static const QString caption = "Výpis Word";

// A document that is being written.
struct WordSession {
    explicit WordSession(bool visible)
        : visible(visible)
    {
    }
    ~WordSession() { --running; }
    WordSession(const WordSession &) = delete;
    WordSession &operator=(const WordSession &) = delete;

    static std::shared_ptr<WordSession> start(bool visible)
    {
        if (++running <= WordAutomation::mostDocuments)
            return std::make_shared<WordSession>(visible);
        --running;
        return {};
    }

    bool visible;
    std::unique_ptr<WordDocument> document;

private:
    inline static std::atomic<int> running = 0;
};

// ---- files

int CheckOutputFileWritable(const QString &path, const QString &caption)
{
    if (CanWriteFile(path))
        return 0;
    const bool missingFolder = !QFileInfo(path).dir().exists();
    const std::optional<platform::DocumentLock> lock = platform::lockOf(path);
    const int reason = lock ? EBUSY : missingFolder ? ENOENT : EACCES;
    user::error(
        QString("Nelze vytvořit soubor\r\n\r\n%1\r\n\r\n%2\r\n\r\nSoubor může být otevřený uživatelem.\r\n\r\n%3")
                .arg(ExtractFileName(path), QDir::toNativeSeparators(path), platform::errorText(reason))
            + (lock ? "\r\n\r\n" + lock->explanation() : QString()),
        caption);
    return -1;
}

static QString programTemplate()
{
    return programData("Sablony/Sablona.docx");
}

QString reportTemplate()
{
    const QString own = folders().user.isEmpty() ? QString() : existingPath(folders().user + "/Sablona.docx");
    return FileExists(own) ? own : programTemplate();
}

// ---- running an operation

int WordAutomation::run(OnError policy, const std::function<void(WordDocument &)> &operation)
{
    if (!session || !session->document)
        return 1;
    try {
        operation(*session->document);
        return 0;
    } catch (const WordError &error) {
        if (policy == OnError::Throw)
            throw;
        return policy == OnError::GiveCode ? error.code : 1;
    }
}

// ---- the document

int WordAutomation::CreateFromTemplate(const QString &templatePath, const QString &folder, const QString &fileName,
                                       bool show)
{
    const QString source = existingPath(MakeAbsolutePath(templatePath));
    if (!FileExists(source)) {
        user::error("Šablona neexistuje\r\n\r\n" + QDir::toNativeSeparators(source), caption);
        return -1;
    }
    outputPath = folder + '/' + fileName;
    if (CheckOutputFileWritable(outputPath) != 0)
        return -1;
    showWord = show;
    if (StartWord(show) != 0)
        return 1;
    try {
        session->document = open(source, outputPath);
        session->document->setStyleSource(programTemplate());
        if (source != programTemplate())
            session->document->limitStandardStyle(programTemplate());
        session->document->setStopFlag(job ? &job->abortRequest() : nullptr);
        return 0;
    } catch (const WordError &error) {
        session.reset();
        user::error(error.what(), caption);
        return -1;
    }
}

std::unique_ptr<WordDocument> WordAutomation::open(const QString &source, const QString &path) const
{
    return std::make_unique<WordDocument>(source, path);
}

WordDocument *WordAutomation::document() const
{
    return session ? session->document.get() : nullptr;
}

int WordAutomation::StartWord(bool visible)
{
    session = WordSession::start(visible);
    return session ? 0 : 1;
}

int WordAutomation::OpenDocument(const QString &path)
{
    if (!session)
        return 1;
    try {
        session->document = open(path, path);
        return 0;
    } catch (const WordError &) {
        return 1;
    }
}

int WordAutomation::SaveDocument()
{
    const auto save = [](WordDocument &document) {
        QString error;
        if (document.save(&error))
            return;
        reportUnwritten(document.path(), error);
        throw WordError(WordError::Unreadable, error);
    };
    return run(OnError::GiveOne, save);
}

int WordAutomation::CloseDocument()
{
    if (!session || !session->document)
        return 1;
    session->document.reset();
    return 0;
}

int WordAutomation::ReleaseWord()
{
    if (!session)
        return 1;
    if (session->visible && session->document) {
        const QString path = session->document->path();
        // Writers run beside the windows; the desktop is spoken to by the windows' thread.
        QMetaObject::invokeMethod(
            QCoreApplication::instance(), [path] { platform::openWithDesktop(path); }, Qt::AutoConnection);
    }
    session->document.reset(); // also for writers that share it
    session.reset();
    return 0;
}

int WordAutomation::FinishDocument()
{
    const int result = SaveDocument();
    if (!showWord)
        CloseDocument();
    ReleaseWord();
    return result;
}

// ---- page layout

// What is missing on the computer is said once, what went wrong with a document each time.
static void tellLayoutFailure(const QString &consequence, const WordError &error)
{
    static std::atomic<bool> told = false;
    if (error.code == WordError::Stopped)
        return;
    if (error.code == WordError::NoLayout && told.exchange(true))
        return;
    user::warn(consequence + "\r\n\r\n" + error.what(), caption);
}

int WordAutomation::UpdateTablesOfContents()
{
    return run(OnError::GiveCode, [](WordDocument &document) {
        try {
            document.updateContents();
        } catch (const WordError &error) {
            tellLayoutFailure("Obsah dokumentu nemá čísla stránek. Doplní se po otevření dokumentu ve Wordu.", error);
            throw;
        }
    });
}

int WordAutomation::ExportPdf(const QString &path)
{
    return run(OnError::GiveOne, [&](WordDocument &document) {
        try {
            document.exportPdf(path);
        } catch (const WordError &error) {
            tellLayoutFailure("PDF nebylo vytvořeno:\r\n\r\n" + QDir::toNativeSeparators(path), error);
            throw;
        }
    });
}

int WordAutomation::UpdateFields()
{
    return run(OnError::Throw, [](WordDocument &document) { document.updateFields(); });
}
