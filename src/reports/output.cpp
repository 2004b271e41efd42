#include "reports/output.h"

#include "documents/package/ownnote.h"
#include "documents/word/wordautomation.h"
#include "foundation/files.h"
#include "foundation/user.h"
#include "reports/fingerprint.h"
#include "reports/typesetter.h"

#include <QFileInfo>

// A document in which nothing but headings was written would be an empty page.
static bool hasContent(const Report &report)
{
    return std::ranges::any_of(report.blocks(), [](const Report::Block &block) {
        const auto *heading = std::get_if<Report::Heading>(&block);
        return heading ? heading->isFixed : !std::holds_alternative<Report::Page>(block);
    });
}

// False when something is missing in it.
static bool fill(WordAutomation &word, const WordOutput &output, Progress2 &job)
{
    Report report(job);
    output.write(report);
    if (!hasContent(report))
        report.paragraph("Kapitola neobsahuje žádné údaje.");
    const QString title = output.header.isEmpty() ? QFileInfo(output.path).completeBaseName() : output.header;
    word.document()->setProperties({.title = QString(title).replace('\t', " – "), .author = output.author});
    word.document()->fillContentControls("Dokument", output.header);
    const bool isWhole = Typesetter(report, *word.document(), job).run();
    if (output.hasFingerprint)
        word.document()->setOwnNote(fingerprintOf(report, output.header)
                                    + (isWhole ? QString() : QString("\n0 ") + missingParts));
    if (job.aborted())
        return false;
    job.SetLine1("Čísla stránek");
    job.setBusy(0, true);
    word.UpdateFields();
    const bool hasPages = word.UpdateTablesOfContents() == 0;
    if (!hasPages && !job.aborted())
        job.AppendProblem("CHYBA: dokument nemá v obsahu čísla stránek ani jejich počet.\r\n");
    job.setBusy(0, false);
    return isWhole && hasPages;
}

Progress2::Result writeWordOutput(const WordOutput &output, Progress2 &job)
{
    const QFileInfo file(output.path);
    const QString templatePath = output.templatePath.isEmpty() ? reportTemplate() : output.templatePath;
    WordAutomation word;
    word.job = &job;
    if (CreateFolderPathChecked(file.path()) != 0
        || word.CreateFromTemplate(templatePath, file.path(), file.fileName(), false) != 0)
        return Progress2::NotStarted;
    try {
        const bool isWhole = fill(word, output, job);
        if (job.aborted())
            return Progress2::Aborted;
        if (word.FinishDocument() != 0)
            return Progress2::NotStarted;
        return isWhole ? Progress2::Done : Progress2::DoneWithErrors;
    } catch (const WordError &error) {
        user::error(QString::fromUtf8(error.what()), "Výpis Word");
        return Progress2::NotStarted;
    }
}

std::optional<QStringList> outdatedChapters(const WordOutput &output)
{
    const QString written = ownNote(output.path);
    if (written.isEmpty())
        return {};
    Progress2 silent;
    Report today(silent);
    output.write(today);
    return differingChapters(written, fingerprintOf(today, output.header));
}
