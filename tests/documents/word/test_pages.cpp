// These lay out documents with LibreOffice.
#include "documents/layout/layout.h"
#include "documents/word/worddocument.h"
#include "platform/platform.h"
#include "sample.h"

#include <QRegularExpression>

#include <gmock/gmock.h>
#include <qpdf/QPDF.hh>
#include <qpdf/QPDFOutlineDocumentHelper.hh>
#include <qpdf/QPDFPageDocumentHelper.hh>

using testing::ElementsAre;

namespace {

class Pages : public testing::Test {
protected:
    Pages() { platform::setProgramFolder(PROGRAM_FOLDER); }
    ~Pages() { platform::setProgramFolder({}); }
    Sample sample;
};

// The bookmarks of a PDF with their pages, as "title page".
void collect(QPDF &pdf, std::vector<QPDFOutlineObjectHelper> outlines, QStringList &all)
{
    std::map<QPDFObjGen, int> pages;
    for (auto &page : QPDFPageDocumentHelper(pdf).getAllPages())
        pages.emplace(page.getObjectHandle().getObjGen(), int(pages.size()) + 1);
    for (auto &outline : outlines) {
        all += QString::fromStdString(outline.getTitle()) + ' '
               + QString::number(pages[outline.getDestPage().getObjGen()]);
        collect(pdf, outline.getKids(), all);
    }
}

QStringList pdfBookmarks(const QString &path)
{
    QPDF pdf;
    pdf.processFile(path.toLocal8Bit().constData());
    QStringList all;
    collect(pdf, QPDFOutlineDocumentHelper(pdf).getTopLevelOutlines(), all);
    return all;
}

} // namespace

TEST_F(Pages, TheContentsTableHasThePagesOfThePdf)
{
    QFile::copy(Sample::programTemplate("Sablona.docx"), sample.path("posudek.docx"));
    WordDocument document(sample.path("posudek.docx"));
    document.goToEnd();
    document.insertFile(Sample::programTemplate("_Obsah.docx"));
    for (int i = 0; i < 70; ++i) {
        document.goToEnd();
        if (i % 2 == 0)
            document.insertPageBreak();
        document.setStyle(i % 5 == 0 ? "Nadpis 1" : "Nadpis 2");
        document.type(QString("Kapitola č. %1").arg(i));
        document.newParagraph();
        document.type(QString("Příliš žluťoučký kůň úpěl ďábelské ódy. ").repeated(10));
        document.newParagraph();
    }
    document.updateContents();
    document.save();
    document.exportPdf(sample.path("posudek.pdf"));

    QStringList entries;
    for (const QString &line : Sample::lines(document.path()))
        if (line.startsWith("Obsah"))
            entries += line.mid(line.indexOf(':') + 1).replace('\t', ' ');
    EXPECT_EQ(entries.size(), 70);
    EXPECT_EQ(entries, pdfBookmarks(sample.path("posudek.pdf")));
}
