#include "support/word_sample.h"

#include "documents/package/package.h"
#include "documents/word/markup.h"
#include "foundation/files.h"

#include <QFileInfo>
#include <QProcess>
#include <QXmlStreamReader>

#include <gtest/gtest.h>

static const QString contentType = "application/vnd.openxmlformats-officedocument.wordprocessingml.document.main+xml";

QString Sample::programTemplate(const QString &name)
{
    return QFileInfo(SOURCE_DIR "/resources/data/Sablony/" + name).absoluteFilePath();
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
    EXPECT_TRUE(writeFileSafely(path(name), package.toBytes()));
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

QStringList Sample::valuesOf(pugi::xml_node root, const char *element, const char *attribute)
{
    QStringList values;
    for (pugi::xml_node node = root; node; node = markup::following(node, root))
        if ((!*element || markup::is(node, element)) && node.attribute(attribute))
            values += node.attribute(attribute).value();
    return values;
}

// A reader that minds namespaces, as the editor's own doesn't.
static bool isWellFormed(const QByteArray &part)
{
    QXmlStreamReader reader(part);
    while (!reader.atEnd())
        reader.readNext();
    return !reader.hasError();
}

static bool isInOrder(pugi::xml_node numbering)
{
    const QByteArrayList order = {"w:numPicBullet", "w:abstractNum", "w:num", "w:numIdMacAtCleanup"};
    QList<qsizetype> places;
    for (const pugi::xml_node child : numbering)
        places += order.indexOf(child.name());
    return std::ranges::is_sorted(places);
}

// Numbers and names that count across all texts of a document, by their kind.
static QStringList givenTwice(Package &package, const QStringList &parts)
{
    constexpr std::pair<const char *, const char *> unique[] = {
        {"w:bookmarkStart", "w:id"}, {"w:bookmarkStart", "w:name"}, {"wp:docPr", "id"}, {"w:style", "w:styleId"},
        {"w:ins", "w:id"},           {"w:pPrChange", "w:id"},       {"w:id", "w:val"},  {"w:permStart", "w:id"},
        {"", "w14:paraId"}};
    QStringList faults;
    for (const auto &[element, attribute] : unique) {
        QStringList all;
        for (const QString &part : parts)
            all += Sample::valuesOf(package.xml(part), element, attribute);
        if (all.removeDuplicates() > 0)
            faults += QString("%1 %2 twice").arg(element, attribute);
    }
    return faults;
}

QStringList Sample::faults(const QString &path)
{
    Package package;
    EXPECT_TRUE(package.load(path));
    const QString main = "word/document.xml";
    const pugi::xml_node text = package.xml(main);
    QStringList faults;
    const auto check = [&](const QStringList &used, const QStringList &known, const QString &what) {
        for (const QString &value : used)
            if (!known.contains(value))
                faults += what + ' ' + value;
    };
    const auto related = [&](const char *type) { return package.xml(package.relatedPart(main, type)); };
    const QStringList styles = valuesOf(related("styles"), "w:style", "w:styleId");
    QStringList texts = {main};
    for (const Package::Relation &relation : package.relations(main))
        if (relation.target.endsWith(".xml") && !relation.external)
            texts += relation.target;
    for (const QString &part : texts) {
        if (!isWellFormed(package.read(part)))
            faults += part + " malformed";
        for (const char *reference : {"w:pStyle", "w:rStyle", "w:tblStyle", "w:basedOn", "w:next"})
            check(valuesOf(package.xml(part), reference, "w:val"), styles, part + " style");
        check(valuesOf(package.xml(part), "w:numId", "w:val"),
              valuesOf(related("numbering"), "w:num", "w:numId") << "0", part + " list");
        QStringList relations = {""}; // which says "none"
        for (const Package::Relation &relation : package.relations(part)) {
            relations += relation.id;
            if (!relation.external && !package.contains(relation.target))
                faults += part + " part " + relation.target;
        }
        for (const char *reference : {"r:id", "r:embed"})
            check(valuesOf(package.xml(part), "", reference), relations, part + " relation");
    }
    check(valuesOf(related("numbering"), "w:abstractNumId", "w:val"),
          valuesOf(related("numbering"), "w:abstractNum", "w:abstractNumId"), "definition of a list");
    check(valuesOf(text, "w:footnoteReference", "w:id"), valuesOf(related("footnotes"), "w:footnote", "w:id"), "note");
    check(valuesOf(text, "w:bookmarkStart", "w:id"), valuesOf(text, "w:bookmarkEnd", "w:id"), "end of bookmark");
    if (!isInOrder(related("numbering")))
        faults += "order of lists";
    return faults + givenTwice(package, texts);
}

QString Sample::foreignReading(const QString &path)
{
    QProcess reader;
    reader.start("/usr/bin/python3", {SOURCE_DIR "/tests/support/read_docx.py", path});
    EXPECT_TRUE(reader.waitForFinished(-1));
    EXPECT_EQ(reader.exitCode(), 0) << reader.readAllStandardError().toStdString();
    return QString::fromUtf8(reader.readAll());
}
