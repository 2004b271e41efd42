// The bookmarks of a PDF with their pages. Tests that use it link PkgConfig::QPDF.
#pragma once

#include <QStringList>

#include <qpdf/QPDF.hh>
#include <qpdf/QPDFOutlineDocumentHelper.hh>
#include <qpdf/QPDFPageDocumentHelper.hh>

inline void collectBookmarks(QPDF &pdf, std::vector<QPDFOutlineObjectHelper> outlines, QStringList &all)
{
    std::map<QPDFObjGen, int> pages;
    for (auto &page : QPDFPageDocumentHelper(pdf).getAllPages())
        pages.emplace(page.getObjectHandle().getObjGen(), int(pages.size()) + 1);
    for (auto &outline : outlines) {
        all += QString::fromStdString(outline.getTitle()) + ' '
               + QString::number(pages[outline.getDestPage().getObjGen()]);
        collectBookmarks(pdf, outline.getKids(), all);
    }
}

// As "title page".
inline QStringList pdfBookmarks(const QString &path)
{
    QPDF pdf;
    pdf.processFile(path.toUtf8().constData());
    QStringList all;
    collectBookmarks(pdf, QPDFOutlineDocumentHelper(pdf).getTopLevelOutlines(), all);
    return all;
}
