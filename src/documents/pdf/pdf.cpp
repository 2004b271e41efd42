#include "documents/pdf/pdf.h"

#include "foundation/files.h"

#include <qpdf/QPDF.hh>
#include <qpdf/QPDFAcroFormDocumentHelper.hh>
#include <qpdf/QPDFPageDocumentHelper.hh>
#include <qpdf/QPDFWriter.hh>

#include <list>

// The library's code of what went wrong in the work, qpdf_e_success when nothing did.
template <class Work> static int attempt(const Work &work)
{
    try {
        work();
        return qpdf_e_success;
    } catch (const QPDFExc &exception) {
        return exception.getErrorCode();
    } catch (const std::exception &) { // the file can't be opened
        return qpdf_e_system;
    }
}

static void open(QPDF &document, const QString &path)
{
    document.setSuppressWarnings(true);
    document.processFile(path.toUtf8().constData());
}

int PdfLibraryHolder::LoadFile(const QString &path, int &pages)
{
    *this = {};
    pages = 0;
    const int code = attempt([&] {
        QPDF document;
        open(document, path);
        pages = int(document.getAllPages().size());
    });
    if (code == qpdf_e_success)
        return 0;
    state = LoadFailed;
    errorText = QString("PDF Library LoadFile Error (%1, %2)").arg(code).arg(path);
    return 1;
}

// What was filled into a form lives beside the pages, and has to be taken along.
static void appendPages(QPDF &merged, QPDFAcroFormDocumentHelper &mergedForms, QPDF &source)
{
    QPDFAcroFormDocumentHelper forms(source);
    for (QPDFPageObjectHelper &page : QPDFPageDocumentHelper(source).getAllPages()) {
        QPDFPageDocumentHelper(merged).addPage(page, false);
        if (forms.hasAcroForm())
            mergedForms.fixCopiedAnnotations(merged.getAllPages().back(), page.getObjectHandle(), forms);
    }
}

static bool write(QPDF &document, const PDFVersion &version, const QString &path, QString &error)
{
    QPDFWriter writer(document);
    writer.setOutputMemory();
    writer.setMinimumPDFVersion(version);
    writer.write();
    const std::shared_ptr<Buffer> bytes = writer.getBufferSharedPointer();
    const auto *begin = reinterpret_cast<const char *>(bytes->getBuffer());
    return writeFileSafely(path, QByteArray::fromRawData(begin, qsizetype(bytes->getSize())), &error);
}

int PdfLibraryHolder::MergeFiles(const QStringList &paths, const QString &target, First first)
{
    *this = {};
    QString inWork, reason;
    bool isWritten = false;
    const int code = attempt([&] {
        std::list<QPDF> sources; // their contents are read when the result is written
        QPDF merged;
        QStringList rest = paths;
        merged.setSuppressWarnings(true);
        if (first == First::Whole && !rest.isEmpty()) {
            open(merged, inWork = rest.takeFirst());
            merged.getRoot().removeKey("/Metadata");
            merged.getRoot().removeKey("/OutputIntents");
        } else {
            merged.emptyPDF();
        }
        QPDFAcroFormDocumentHelper forms(merged);
        PDFVersion version;
        for (const QString &path : rest) {
            inWork = path;
            QPDF &source = sources.emplace_back();
            open(source, path);
            appendPages(merged, forms, source);
            version.updateIfGreater(source.getVersionAsPDFVersion());
        }
        inWork = target;
        isWritten = write(merged, version, target, reason);
    });
    if (isWritten)
        return 0;
    state = MergeFailed;
    errorText = QString("PDF Library MergeFile Error (%1)\r\n%2\r\n%3")
                    .arg(code == qpdf_e_success ? int(qpdf_e_system) : code)
                    .arg(inWork, reason)
                    .trimmed();
    return 1;
}
