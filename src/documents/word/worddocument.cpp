// Opening, saving and moving the selection.
#include "documents/word/worddocument.h"

#include "documents/package/lastwriter.h"
#include "documents/package/protection.h"
#include "documents/word/markup.h"
#include "documents/word/sourcefile.h"
#include "foundation/files.h"

#include <QDir>

using markup::is;
using pugi::xml_node;

WordDocument::WordDocument(const QString &path)
    : WordDocument(path, path)
{
}

WordDocument::WordDocument(const QString &templatePath, const QString &path)
    : file(path)
    , isNew(path != templatePath)
{
    QString error;
    if (!document.open(templatePath, &error))
        throw WordError(WordError::Unreadable,
                        QString("%1 nelze otevřít:\r\n\r\n%2\r\n\r\n%3")
                            .arg(isNew ? "Šablonu" : "Dokument", QDir::toNativeSeparators(templatePath), error));
    if (path.endsWith(".docx", Qt::CaseInsensitive))
        document.makePlain();
    if (isNew)
        removeProtection(document.package); // it was meant for the template
    goToStart();
}

WordDocument::~WordDocument() = default;

QByteArray WordDocument::toBytes()
{
    QString error;
    const QByteArray bytes = document.package.toBytes(&error);
    if (bytes.isEmpty())
        throw WordError(WordError::Unreadable, "Dokument nelze sestavit:\r\n\r\n" + file + "\r\n\r\n" + error);
    return bytes;
}

bool WordDocument::save(QString *error)
{
    if (isNew)
        nameThisProgram(document.package);
    const QByteArray bytes = document.package.toBytes(error);
    if (bytes.isEmpty() || !writeFileSafely(file, bytes, error))
        return false;
    isNew = false;
    return true;
}

// ---- places

WordDocument::Place WordDocument::beginning(xml_node paragraph)
{
    return {paragraph, markup::contentFrom(paragraph.first_child())};
}

void WordDocument::moveTo(const Place &place)
{
    caret = place;
    cellSelected = false;
    chosenFormat.reset();
}

void WordDocument::goToStart()
{
    if (const xml_node first = markup::firstParagraph(document.body()))
        moveTo(beginning(first));
    else
        goToEnd(); // which makes a paragraph
}

void WordDocument::goToEnd()
{
    xml_node body = document.body(), last = body.last_child();
    while (last && (is(last, "w:sectPr") || !markup::isContent(last)))
        last = last.previous_sibling();
    if (!is(last, "w:p")) // behind a table or a content control the text needs a paragraph to go on in
        last = last ? body.insert_child_after("w:p", last) : body.prepend_child("w:p");
    moveTo({last, {}});
}

void WordDocument::goToNewParagraphAtEnd()
{
    goToEnd();
    // A plain paragraph, for it stays behind what is inserted: after a list it would be one more item.
    if (markup::hasContent(caret.paragraph))
        moveTo({document.body().insert_child_after("w:p", caret.paragraph), {}});
}

// ---- what is selected

QList<xml_node> WordDocument::selectedParagraphs() const
{
    QList<xml_node> paragraphs = {caret.paragraph};
    for (xml_node block = caret.paragraph; cellSelected && (block = markup::next(block));)
        if (is(block, "w:p"))
            paragraphs += block;
    return paragraphs;
}

xml_node WordDocument::lastSelected() const
{
    return selectedParagraphs().last();
}
