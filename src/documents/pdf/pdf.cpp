#include "documents/pdf/pdf.h"

#include <qpdf/QPDF.hh>

int PdfLibraryHolder::LoadFile(const QString &path, int &pages)
{
    pages = 0;
    state = Fine;
    errorText.clear();
    int code = qpdf_e_internal;
    try {
        QPDF document;
        document.setSuppressWarnings(true);
        document.processFile(path.toUtf8().constData());
        pages = int(document.getAllPages().size());
        return 0;
    } catch (const QPDFExc &exception) {
        code = exception.getErrorCode();
    } catch (const std::exception &) { // the file can't be opened
        code = qpdf_e_system;
    }
    state = LoadFailed;
    errorText = QString("PDF Library LoadFile Error (%1, %2)").arg(code).arg(path);
    return 1;
}
