#include "chapters/attachments.h"

#include "chapters/sourcelists.h"
#include "documents/pdf/pdf.h"
#include "documents/pdf/seal.h"
#include "foundation/files.h"
#include "foundation/user.h"
#include "valuation/head.h"
#include "valuation/sources.h"

#include <QDir>

std::vector<Attachment> listAttachments(const PosudekData &valuation)
{
    std::vector<Attachment> attachments;
    const auto add = [&](const ListedDocument &document, const QString &folder, const QString &title) {
        if (document.prilohy && !document.filename.isEmpty())
            attachments.push_back({title.isEmpty() ? *document.filename : title,
                                   existingPath(folder + '/' + *document.filename), document.file_pages});
    };
    for (const PodkladyLV1 &extract : valuation.podklady->LVSeznam)
        if (isInValuation(extract, valuation))
            add(extract, valuation.folders.lv, extractTitle(extract));
    for (const ListinyLV1 &deed : valuation.podklady->deeds())
        add(deed, valuation.folders.listiny, deed.Nazev);
    for (const PodkladyDalsi1 &document : valuation.podklady->Dalsi)
        add(document, valuation.folders.podklady, document.Nazev);
    return attachments;
}

namespace {

struct Attachments {
    explicit Attachments(const PosudekData &valuation)
    {
        for (const Attachment &attachment : listAttachments(valuation)) {
            (QFile::exists(attachment.path) ? present : missing) += attachment.path;
            pages += attachment.pages;
        }
    }

    QStringList present, missing;
    quint32 pages = 0;
};

} // namespace

QString attachmentsPdfPath(const PosudekData &valuation)
{
    return valuation.folders.exports + "/Prilohy.pdf";
}

// In seconds since 1970; -1 when there is no such file.
static qint64 timeOfPdf(const PosudekData &valuation)
{
    const QFileInfo file(attachmentsPdfPath(valuation));
    return file.exists() ? file.lastModified().toSecsSinceEpoch() : -1;
}

void noteAttachmentsChanged(PosudekData &valuation)
{
    // Later than the file even within its second, or when the clock of its disk is ahead.
    valuation.podklady->prilohy_date = quint64(std::max(QDateTime::currentSecsSinceEpoch(), timeOfPdf(valuation) + 1));
    valuation.podklady->changed = true;
}

quint32 GetAttachmentPages(const PosudekData &valuation)
{
    return Attachments(valuation).pages;
}

// One that was built while some were missing is dated back.
static bool isBuiltSinceChoice(const PosudekData &valuation)
{
    return timeOfPdf(valuation) >= qint64(valuation.podklady->prilohy_date);
}

bool hasAttachmentFiles(const PosudekData &valuation)
{
    const Attachments attachments(valuation);
    return !attachments.present.isEmpty() || (!attachments.missing.isEmpty() && isBuiltSinceChoice(valuation));
}

static AttachmentsPdf deletePdf(const PosudekData &valuation)
{
    const QString path = attachmentsPdfPath(valuation);
    const bool stays = !QFile::exists(path) || isPdfChangedElsewhere(path);
    return stays || DeleteFileChecked(path) ? AttachmentsPdf::Nothing : AttachmentsPdf::Failed;
}

AttachmentsPdf CheckPrilohyPdf(const PosudekData &valuation)
{
    const Attachments attachments(valuation);
    if (attachments.present.isEmpty() && attachments.missing.isEmpty())
        return deletePdf(valuation);
    if (isBuiltSinceChoice(valuation))
        return AttachmentsPdf::Nothing;
    if (!attachments.missing.isEmpty())
        user::warn("Soubory těchto příloh v adresáři ocenění chybí, do PDF je nelze vložit:\r\n\r\n"
                       + QDir::toNativeSeparators(attachments.missing.join("\r\n")),
                   "Přílohy do PDF");
    return AttachmentsPdf::Needed;
}

// What was chosen within the last second may lie in the next one. A file that lacks something is dated back, so that it
// gets in as soon as it is found again.
static void dateByChoice(const PosudekData &valuation, bool isWhole)
{
    constexpr int seconds = 2; // some disks know no finer time
    if (isWhole && isBuiltSinceChoice(valuation))
        return;
    QFile file(attachmentsPdfPath(valuation));
    if (file.open(QIODevice::Append))
        file.setFileTime(
            QDateTime::fromSecsSinceEpoch(qint64(valuation.podklady->prilohy_date) - (isWhole ? 0 : seconds)),
            QFile::FileModificationTime);
}

// A portfolio's own documents aren't pages of it.
static void tellOfPortfolios(const QStringList &paths)
{
    QStringList portfolios;
    std::ranges::copy_if(paths, std::back_inserter(portfolios), &PdfLibraryHolder::isPortfolio);
    if (!portfolios.isEmpty())
        user::warn("Tyto přílohy jsou portfolia PDF. Do příloh posudku se vloží jen jejich titulní strana, dokumenty "
                   "uvnitř portfolia ne:\r\n\r\n"
                       + QDir::toNativeSeparators(portfolios.join("\r\n"))
                       + "\r\n\r\nMají-li být přiloženy i ony, uložte je z portfolia jako samostatná PDF a vložte je "
                         "mezi podklady.",
                   "Přílohy do PDF");
}

AttachmentsPdf BuildPrilohyPdf(const PosudekData &valuation)
{
    const Attachments attachments(valuation);
    if (attachments.present.isEmpty()) // the file may be all that is left of those that are missing
        return attachments.missing.isEmpty() ? deletePdf(valuation) : AttachmentsPdf::Failed;
    PdfLibraryHolder library;
    if (library.mergeFiles(attachments.present, attachmentsPdfPath(valuation)) != 0) {
        user::error("Nepodařilo se do PDF posudku přidat přílohy v PDF.\r\n\r\n" + library.errorText, "Chyba");
        return AttachmentsPdf::Failed;
    }
    dateByChoice(valuation, attachments.missing.isEmpty());
    tellOfPortfolios(attachments.present);
    return AttachmentsPdf::Built;
}

ReportPdfNames GetReportPdfNames(const PosudekData &valuation)
{
    const auto namesFor = [&](bool isExpertOpinion) -> ReportPdfNames {
        const QString stem = valuation.folders.exports + (isExpertOpinion ? "/Posudek" : "/Oceneni");
        return {stem + ".pdf", stem + "+prilohy.pdf"};
    };
    if (const QString other = namesFor(!valuation.head->Odhad_Zp).withAttachments; !isPdfChangedElsewhere(other))
        QFile::remove(other);
    return namesFor(valuation.head->Odhad_Zp);
}
