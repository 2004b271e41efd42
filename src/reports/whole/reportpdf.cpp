#include "reports/whole/reportpdf.h"

#include "chapters/attachments.h"
#include "documents/pdf/pdf.h"
#include "documents/word/wordautomation.h"
#include "foundation/files.h"
#include "foundation/user.h"
#include "reports/whole/posudekwriter.h"

static const QString caption = "Převod do PDF";

int CheckPdfOutputs(const PosudekData &valuation, bool requireReport)
{
    if (requireReport && !FileExists(reportPath(valuation))) {
        user::warn("Posudek není vypsaný.\r\n\r\nNelze ho tedy převést do PDF.", caption);
        return -1;
    }
    const ReportPdfNames names = GetReportPdfNames(valuation);
    for (const QString &path : {names.report, names.withAttachments})
        if (CheckOutputFileWritable(path, caption) != 0)
            return -1;
    return 0;
}

static bool convert(const PosudekData &valuation, const QString &pdf, Progress2 &job)
{
    try {
        WordDocument document(reportPath(valuation));
        document.setStopFlag(&job.abortRequest());
        const bool isOpinion = valuation.head.Odhad_Zp;
        if (isOpinion)
            document.fillContentControls(copyNumberControl, electronicCopy);
        document.exportPdf(pdf, isOpinion ? WordDocument::Pdf::Archival : WordDocument::Pdf::Plain);
        return true;
    } catch (const WordError &error) {
        if (error.code != WordError::Stopped)
            user::error(QString("PDF nebylo vytvořeno.\r\n\r\n") + error.what(), caption);
        return false;
    }
}

static QString appendAttachments(const PosudekData &valuation, const ReportPdfNames &names)
{
    PrilohyPdf state = CheckPrilohyPdf(valuation);
    if (state == PrilohyPdf::Needed)
        state = BuildPrilohyPdf(valuation);
    if (state == PrilohyPdf::Failed)
        return {};
    if (!FileExists(attachmentsPdfPath(valuation)))
        return names.report;
    PdfLibraryHolder library;
    if (library.MergeFiles({names.report, attachmentsPdfPath(valuation)}, names.withAttachments,
                           PdfLibraryHolder::First::Whole)
        == 0)
        return names.withAttachments;
    user::error("Nepodařilo se do PDF posudku přidat přílohy v PDF.\r\n\r\n" + library.errorText, caption);
    return {};
}

QString convertReportToPdf(const PosudekData &valuation, Progress2 &job)
{
    const ReportPdfNames names = GetReportPdfNames(valuation);
    job.SetLine1("Sazba stránek");
    if (!convert(valuation, names.report, job))
        return {};
    // Whatever follows, it holds an earlier report.
    if (FileExists(names.withAttachments) && !DeleteFileChecked(names.withAttachments))
        return {};
    job.SetLine1("Přílohy");
    return job.aborted() ? QString() : appendAttachments(valuation, names);
}
