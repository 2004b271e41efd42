#include "documents/pdf/pdf.h"
#include "foundation/files.h"

#include <QTemporaryDir>

#include <gmock/gmock.h>
#include <qpdf/QPDF.hh>
#include <qpdf/QPDFWriter.hh>

static QString document(const QTemporaryDir &folder, const QString &name, int pages, const char *password = "")
{
    const QString path = folder.filePath(name);
    QPDF pdf;
    pdf.emptyPDF();
    for (int i = 0; i < pages; ++i)
        pdf.addPage(QPDFObjectHandle::parse(&pdf, "<< /Type /Page /MediaBox [0 0 595 842] >>"), false);
    const QByteArray file = path.toUtf8(); // the writer doesn't copy it
    QPDFWriter writer(pdf, file.constData());
    writer.setR6EncryptionParameters(password, "owner", true, true, true, true, true, true, qpdf_r3p_full, true);
    writer.write();
    return path;
}

TEST(Pdf, PagesAreCountedWhereNoPasswordIsAsked)
{
    QTemporaryDir folder;
    ASSERT_TRUE(writeFileSafely(folder.filePath("vadný.pdf"), "%PDF-1.7\nnothing else"));
    PdfLibraryHolder library;
    const struct {
        QString path;
        int result, pages;
    } cases[] = {
        {document(folder, "příloha.pdf", 3), 0, 3}, {document(folder, "tajná.pdf", 3, "heslo"), 1, 0},
        {folder.filePath("vadný.pdf"), 1, 0},       {folder.filePath("není.pdf"), 1, 0},
        {document(folder, "prázdná.pdf", 0), 0, 0},
    };
    for (const auto &[path, result, expected] : cases) {
        int pages = 9;
        EXPECT_EQ(library.LoadFile(path, pages), result) << path.toStdString();
        EXPECT_EQ(pages, expected);
        EXPECT_EQ(library.state, result ? PdfLibraryHolder::LoadFailed : PdfLibraryHolder::Fine);
        EXPECT_THAT(library.errorText.toStdString(),
                    testing::MatchesRegex(result ? "PDF Library LoadFile Error \\([0-9]+, " + path.toStdString() + "\\)"
                                                 : std::string()));
    }
}
