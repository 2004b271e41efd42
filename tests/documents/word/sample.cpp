#include "sample.h"

#include "documents/package/package.h"
#include "documents/word/markup.h"

#include <QFile>

#include <gtest/gtest.h>

static const QString contentType = "application/vnd.openxmlformats-officedocument.wordprocessingml.document.main+xml";

QString Sample::programTemplate(const QString &name)
{
    return SOURCE_DIR "/resources/data/Sablony/" + name;
}

static QString paragraphMarkup(const QString &line)
{
    const qsizetype colon = line.indexOf(':');
    const QString text = line.mid(colon + 1);
    return "<w:p>" + (colon > 0 ? "<w:pPr><w:pStyle w:val=\"" + line.left(colon) + "\"/></w:pPr>" : QString())
           + (text.isEmpty() ? QString() : "<w:r><w:t>" + text + "</w:t></w:r>") + "</w:p>";
}

QString Sample::document(const QString &name, const QStringList &lines, const QString &pageSettings) const
{
    QString text;
    bool inTable = false;
    for (const QString &line : lines) {
        const bool isRow = line.startsWith('|');
        if (isRow != inTable)
            text += isRow ? "<w:tbl><w:tblPr/><w:tblGrid/>" : "</w:tbl>";
        inTable = isRow;
        if (!isRow) {
            text += line.startsWith('<') ? line : paragraphMarkup(line);
            continue;
        }
        text += "<w:tr>";
        for (const QString &cell : line.mid(1).split('|'))
            text += "<w:tc><w:tcPr/>" + paragraphMarkup(cell.trimmed()) + "</w:tc>";
        text += "</w:tr>";
    }
    if (inTable)
        text += "</w:tbl><w:p/>";
    Package package;
    EXPECT_TRUE(package.load(programTemplate("_prazdny.docx")));
    package.write("word/document.xml",
                  ("<w:document xmlns:w=\"http://schemas.openxmlformats.org/wordprocessingml/2006/main\""
                   " xmlns:r=\"http://schemas.openxmlformats.org/officeDocument/2006/relationships\"><w:body>"
                   + text + "<w:sectPr>" + pageSettings + "</w:sectPr></w:body></w:document>")
                      .toUtf8(),
                  contentType);
    QFile file(path(name));
    EXPECT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(package.toBytes());
    return path(name);
}

static QString shortForm(pugi::xml_node paragraph)
{
    const QString style = paragraph.child("w:pPr").child("w:pStyle").attribute("w:val").value();
    return (style.isEmpty() ? QString() : style + ':') + markup::text(paragraph);
}

QStringList Sample::lines(const QString &path)
{
    Package package;
    EXPECT_TRUE(package.load(path));
    QStringList all;
    for (auto block = markup::first(package.xml("word/document.xml").child("w:body")); block;
         block = markup::next(block)) {
        if (markup::is(block, "w:p"))
            all += shortForm(block);
        for (auto row = markup::is(block, "w:tbl") ? markup::first(block) : pugi::xml_node(); row;
             row = markup::next(row)) {
            QString line;
            for (auto cell = markup::first(row); cell; cell = markup::next(cell)) {
                QStringList paragraphs;
                for (auto inner = markup::first(cell); inner; inner = markup::next(inner))
                    paragraphs += shortForm(inner);
                line += '|' + paragraphs.join('/');
            }
            all += line;
        }
    }
    return all;
}

QByteArray Sample::part(const QString &path, const QString &part)
{
    Package package;
    EXPECT_TRUE(package.load(path));
    return package.read(part);
}
