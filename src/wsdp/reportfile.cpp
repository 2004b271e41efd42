#include "wsdp/reportfile.h"

#include "cadastre/registers/territorytables.h"
#include "foundation/files.h"
#include "platform/platform.h"
#include "wsdp/reportcontent.h"

#include <QFile>

static QString sheetStem(const WsdpSubject &sheet, quint64 report)
{
    return QString("LV_%1_%2_%3").arg(sheet.KU_Kod).arg(sheet.LV_Cislo).arg(report);
}

// Empty while the sheet's number isn't known: only its XML tells that of one ordered by its id.
static QString sheetPdfName(const WsdpOrderRecord &pdf)
{
    // The sheet's record may be gone by now.
    const QStringList saved = fileNames(pdf.storage.folder(WsdpKind::Sheet), QString("LV_*_%1.xml").arg(pdf.partner));
    if (!saved.isEmpty())
        return saved.first().chopped(4) + ".pdf";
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

// Moves the record's saved file to where its content belongs. It stays when that fails, and the result tells why.
static QString sort(WsdpOrderRecord &record, const QByteArray &content)
{
    const WsdpSubject found = subjectOfContent(content, record.subject);
    const QString first = record.savedPath();
    QString problem;
    record.isUnsorted = found.kind != WsdpKind::Other;
    if (record.isUnsorted) {
        record.subject = found;
        const QString name = properName(record), folder = record.storage.folder(found.kind);
        if (name.isEmpty()) {
            problem = "Čeká na svůj list vlastnictví ve formátu XML.";
        } else if (const int code = CreateFolderPath(folder)) {
            problem = platform::errorText(code);
        } else {
            record.isUnsorted = !writeFileSafely(folder + '/' + name, content, &problem);
        }
        if (!record.isUnsorted) {
            record.savedAs = found.kind;
            record.savedName = name;
        }
    }
    if (record.save() && record.savedAs != WsdpKind::Other)
        QFile::remove(first);
    return problem;
}

// Nothing unless it comes to its place.
static std::optional<WsdpSavedFile> sortSavedFile(WsdpOrderRecord record)
{
    const QString path = record.savedPath();
    QByteArray content;
    if (path.isEmpty() || ReadFileBytes(path, content) != 0)
        return {};
    sort(record, content);
    return record.isUnsorted ? std::nullopt
                             : std::optional(WsdpSavedFile{record.id, record.savedAs, record.savedPath()});
}

void tellPdfItsSheet(quint64 report, const WsdpOrderRecord &sheet)
{
    auto pdf = WsdpOrderRecord::load(sheet.storage, report);
    if (!pdf || pdf->subject.kind != WsdpKind::SheetPdf)
        return;
    pdf->partner = sheet.id;
    pdf->subject = sheet.subject;
    pdf->subject.kind = WsdpKind::SheetPdf;
    if (pdf->isUnsorted) // it came first and has waited for its name
        sortSavedFile(*pdf);
    else
        pdf->saveQuietly();
}

std::vector<WsdpSavedFile> sortWaitingFiles(const WsdpAccount &account)
{
    std::vector<WsdpSavedFile> sorted;
    for (const WsdpOrderRecord &record : WsdpOrderRecord::loadAll({account.isTrial()}))
        if (record.isUnsorted && record.isOwn(account)) // that of a colleague may only be on its way
            if (const auto file = sortSavedFile(record))
                sorted.push_back(*file);
    return sorted;
}

std::optional<WsdpSavedFile> saveReportFile(WsdpOrderRecord record, const QString &format, const QByteArray &content,
                                            QString &error)
{
    // Without an extension it would be purged with the order records.
    record.savedName = QString("sestava-%1.").arg(record.id) + (format.isEmpty() ? "bin" : format);
    record.savedAs = WsdpKind::Other;
    record.isUnsorted = true;
    if (!writeFileSafely(record.storage.folder(WsdpKind::Other) + '/' + record.savedName, content, &error))
        return {};
    record.save();
    removeUnreadableAnswer(record);

    const QString problem = sort(record, content);
    if (record.savedAs == WsdpKind::Sheet)
        tellPdfItsSheet(record.partner, record);
    return WsdpSavedFile{record.id, record.savedAs, record.savedPath(), problem};
}

// ---- answers without a file

static QString answerPath(const WsdpOrderRecord &record)
{
    return record.storage.folder(WsdpKind::Other) + QString("/odpoved-%1.txt").arg(record.id);
}

QString keepUnreadableAnswer(const WsdpOrderRecord &record, const QByteArray &answer)
{
    writeFileSafely(answerPath(record), answer);
    return answerPath(record);
}

void removeUnreadableAnswer(const WsdpOrderRecord &record)
{
    QFile::remove(answerPath(record));
}
