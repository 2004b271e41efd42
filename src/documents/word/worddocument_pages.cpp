// What depends on the page layout.
#include "documents/layout/layout.h"
#include "documents/word/contents.h"
#include "documents/word/fieldresults.h"
#include "documents/word/markup.h"
#include "documents/word/worddocument.h"
#include "foundation/files.h"

static void requireLayout()
{
    if (!layout::isAvailable())
        throw WordError(WordError::NoLayout, "Na počítači chybí LibreOffice, které počítá stránky a vytváří PDF.");
}

// While LibreOffice fills in contents, each new page makes it lay out all headers and footers with the number of pages
// again: 400 pages take 20 seconds instead of 3. The number of the page takes up the same room.
static QByteArray withoutPageCount(const QByteArray &bytes)
{
    WordPackage copy;
    QString error;
    if (!copy.parse(bytes, &error))
        return bytes;
    for (const Package::Relation &relation : copy.package.relations(copy.document)) {
        if (relation.type != "header" && relation.type != "footer")
            continue;
        const pugi::xml_node root = copy.package.editXml(relation.target);
        for (pugi::xml_node node = root; node; node = markup::following(node, root)) {
            if (std::strstr(node.attribute("w:instr").value(), "NUMPAGES"))
                markup::setAttribute(node, "w:instr", "PAGE");
            if (markup::is(node, "w:instrText") && std::strstr(node.child_value(), "NUMPAGES"))
                node.text().set(" PAGE ");
        }
    }
    return copy.package.toBytes();
}

void WordDocument::updateContents()
{
    Contents contents(document);
    if (contents.isEmpty())
        return;
    contents.leaveToReader(); // should the layout fail
    requireLayout();
    contents.markHeadings();
    QString error;
    const QByteArray laidOut = layout::layOut(layout::Result::Contents, withoutPageCount(toBytes()), file, &error);
    if (laidOut.isEmpty())
        throw WordError(WordError::LayoutFailed, error);
    if (contents.holds(caret.paragraph))
        goToEnd();
    if (!contents.takeEntries(laidOut))
        throw WordError(WordError::LayoutFailed, "Obsah dokumentu se nepodařilo sestavit.");
}

void WordDocument::updateFields()
{
    FieldResults(document, file).update();
}

void WordDocument::exportPdf(const QString &pdf)
{
    requireLayout();
    QString error;
    const QByteArray bytes = layout::layOut(layout::Result::Pdf, toBytes(), file, &error);
    if (bytes.isEmpty())
        throw WordError(WordError::LayoutFailed, error);
    if (!writeFileSafely(pdf, bytes, &error))
        throw WordError(WordError::Unreadable, "PDF nelze uložit:\r\n\r\n" + pdf + "\r\n\r\n" + error);
}
