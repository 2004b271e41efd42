#include "wsdp/reportfile.h"

#include "cadastre/registers/territorytables.h"
#include "foundation/files.h"
#include "wsdp/reportcontent.h"

#include <QFile>

static QString sheetStem(const WsdpSubject &sheet, quint64 report)
{
    return QString("LV_%1_%2_%3").arg(sheet.KU_Kod).arg(sheet.LV_Cislo).arg(report);
}

// Empty while the sheet's number isn't known: only its XML tells that of one ordered by its id.
static QString sheetPdfName(const WsdpOrderRecord &pdf)
{
    const auto xml = WsdpOrderRecord::load(pdf.storage, pdf.partner);
    const WsdpSubject &sheet = xml ? xml->subject : pdf.subject;
    return sheet.LV_Cislo ? sheetStem(sheet, pdf.partner ? pdf.partner : pdf.id) + ".pdf" : QString();
}

static QString pricesName(const WsdpSubject &prices)
{
    const QString territory = KU_Table.name(prices.KU_Kod).replace('/', '-');
    return QString::asprintf("CENY-[%u]_%04u-%02u-%02u_[", prices.KU_Kod, prices.rok, prices.mesicOd, prices.mesicDo)
           + territory + "].zip";
}

static QString deedName(const WsdpSubject &deed)
{
    KN_Rizeni rizeni = deed.rizeni;
    rizeni.typriz_kod = QString(rizeni.typriz_kod).removeIf([](QChar c) { return !c.isLetter(); });
    return QString::number(deed.id) + '_' + rizeni.label().replace('/', '_') + ".pdf";
}

// Empty when it has none yet.
static QString properName(const WsdpOrderRecord &record)
{
    const WsdpSubject &subject = record.subject;
    switch (subject.kind) {
    case WsdpKind::Sheet: return sheetStem(subject, record.id) + ".xml";
    case WsdpKind::SheetPdf: return sheetPdfName(record);
    case WsdpKind::Overview: return QString("PV_%1_%2.xml").arg(subject.id).arg(record.id);
    case WsdpKind::Prices: return pricesName(subject);
    case WsdpKind::Deed: return deedName(subject);
    case WsdpKind::Other: break;
    }
    return {};
}

// Moves the record's saved file to where its content belongs. It stays when that fails.
static void sort(WsdpOrderRecord &record, const QByteArray &content)
{
    const WsdpSubject found = subjectOfContent(content, record.subject);
    if (found.kind == WsdpKind::Other)
        return;
    record.subject = found;
    const QString name = properName(record), folder = record.storage.folder(found.kind), first = record.savedPath();
    if (!name.isEmpty() && CreateFolderPath(folder) == 0 && writeFileSafely(folder + '/' + name, content)) {
        record.savedAs = found.kind;
        record.savedName = name;
    }
    if (record.save() && record.savedAs != WsdpKind::Other)
        QFile::remove(first);
}

// A PDF that came before its sheet has waited for its name.
static void sortWaitingPdf(const WsdpOrderRecord &sheet)
{
    auto pdf = WsdpOrderRecord::load(sheet.storage, sheet.partner);
    const QString path = pdf && pdf->savedAs == WsdpKind::Other ? pdf->savedPath() : QString();
    if (QByteArray content; !path.isEmpty() && ReadFileBytes(path, content) == 0)
        sort(*pdf, content);
}

std::optional<WsdpSavedFile> saveReportFile(WsdpOrderRecord record, const QString &format, const QByteArray &content,
                                            QString &error)
{
    // Without an extension it would be purged with the order records.
    record.savedName = QString("sestava-%1.").arg(record.id) + (format.isEmpty() ? "bin" : format);
    record.savedAs = WsdpKind::Other;
    if (!writeFileSafely(record.storage.folder(WsdpKind::Other) + '/' + record.savedName, content, &error))
        return {};
    record.save();

    sort(record, content);
    if (record.savedAs == WsdpKind::Sheet)
        sortWaitingPdf(record);
    return WsdpSavedFile{record.id, record.savedAs, record.savedPath()};
}
