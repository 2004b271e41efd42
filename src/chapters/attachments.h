// "Prilohy.pdf": all documents that are appended to a valuation's report, in one file. Whoever needs it does this, the
// first line on the thread that owns the valuation, the others on any:
//
//     UpdatePodkladyLV(valuation);
//     if (CheckPrilohyPdf(valuation) == AttachmentsPdf::Needed)
//         BuildPrilohyPdf(valuation);
#pragma once

#include "valuation/open/openvaluation.h"

QString attachmentsPdfPath(const PosudekData &valuation);

// What is appended has changed, so the file is out of date.
void noteAttachmentsChanged(PosudekData &valuation);
struct Attachment {
    QString title, path;
    quint32 pages;
};
// In the order in which they are appended.
std::vector<Attachment> listAttachments(const PosudekData &valuation);
// Whether there is anything to append: one of their files, or all of them in the file that was built since they were
// chosen, after which they may have been tidied away.
bool hasAttachmentFiles(const PosudekData &valuation);
// How many pages are appended; those of extracts that have left the valuation are not.
quint32 GetAttachmentPages(const PosudekData &valuation);

enum class AttachmentsPdf {
    Failed = -1, // the user was told; a file that lies there must not be used
    Nothing = 0, // to do, or to merge
    Needed = 1,
    Built = 1,
};
// Whether the file has to be built. Names the attachments whose files are missing for that, and deletes the file when
// nothing is appended, unless another program has changed it.
AttachmentsPdf CheckPrilohyPdf(const PosudekData &valuation);
// Merges the attachments that exist: extracts, deeds, other documents. Where none is chosen, no file of ours is left.
AttachmentsPdf BuildPrilohyPdf(const PosudekData &valuation);

struct ReportPdfNames {
    QString report, withAttachments; // whole paths
};
// Where the report's PDF files belong. Deletes the one with attachments that is left from the other kind of report, unless
// another program has signed or changed it.
ReportPdfNames GetReportPdfNames(const PosudekData &valuation);
