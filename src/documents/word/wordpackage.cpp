#include "documents/word/wordpackage.h"

#include "documents/word/markup.h"
#include "foundation/failure.h"

#define WORD_NAMESPACE "http://schemas.openxmlformats.org/wordprocessingml/2006/main"
#define WORD_TYPE(name) "application/vnd.openxmlformats-officedocument.wordprocessingml." name "+xml"
#define NOTES(root, note)                                                                                              \
    "<w:" root " xmlns:w=\"" WORD_NAMESPACE "\"><w:" note " w:type=\"separator\" w:id=\"-1\"><w:p><w:r><w:separator/>" \
    "</w:r></w:p></w:" note "><w:" note " w:type=\"continuationSeparator\" w:id=\"0\"><w:p><w:r>"                      \
    "<w:continuationSeparator/></w:r></w:p></w:" note "></w:" root ">"

const WordPackage::KnownPart WordPackage::stylesheet = {"styles", "word/styles.xml", WORD_TYPE("styles"),
                                                        "<w:styles xmlns:w=\"" WORD_NAMESPACE "\"/>"};
const WordPackage::KnownPart WordPackage::numbering = {"numbering", "word/numbering.xml", WORD_TYPE("numbering"),
                                                       "<w:numbering xmlns:w=\"" WORD_NAMESPACE "\"/>"};
const WordPackage::KnownPart WordPackage::footnotes = {"footnotes", "word/footnotes.xml", WORD_TYPE("footnotes"),
                                                       NOTES("footnotes", "footnote")};
const WordPackage::KnownPart WordPackage::endnotes = {"endnotes", "word/endnotes.xml", WORD_TYPE("endnotes"),
                                                      NOTES("endnotes", "endnote")};

bool WordPackage::open(const QString &path, QString *error)
{
    return package.load(path, error) && readParts(error) && (isWhole() || fail(error, "Soubor je poškozený."));
}

// What a text refers to in vain would be missing in the report, or make Word refuse all of it.
bool WordPackage::isWhole()
{
    for (const KnownPart &known : {footnotes, endnotes})
        if (const QString part = package.relatedPart(document, known.relation); !part.isEmpty())
            if (!package.isWhole(part))
                return false;
    return package.isWhole(document);
}

bool WordPackage::parse(const QByteArray &bytes, QString *error)
{
    return package.parse(bytes, error) && readParts(error);
}

bool WordPackage::readParts(QString *error)
{
    document = package.relatedPart({}, "officeDocument");
    if (!markup::is(package.xml(document), "w:document") || !package.xml(document).child("w:body"))
        return fail(error, "Soubor není dokumentem Wordu.");
    highestId = 0;
    bookmarkNames.clear();
    collectIds(document);
    for (const KnownPart &known : {stylesheet, numbering, footnotes, endnotes}) {
        const QString part = package.relatedPart(document, known.relation);
        if (!part.isEmpty() && !package.xml(part))
            return fail(error, "Soubor je poškozený.");
        collectIds(part);
    }
    for (const Package::Relation &relation : package.relations(document))
        if (relation.type == "header" || relation.type == "footer" || relation.type == "comments")
            collectIds(relation.target);
    const QString stylesName = package.relatedPart(document, stylesheet.relation);
    styles = Styles(stylesName.isEmpty() ? belonging(stylesheet) : package.xml(stylesName));
    return true;
}

void WordPackage::makePlain()
{
    package.setContentType(document, WORD_TYPE("document.main"));
    for (const char *macros : {"vbaProject", "keyMapCustomizations"})
        package.removeRelated(document, QString("http://schemas.microsoft.com/office/2006/relationships/") + macros);
}

void WordPackage::collectIds(const QString &part)
{
    constexpr int random = 1'000'000; // some programs give random numbers, which ours don't meet
    const pugi::xml_node top = package.xml(part);
    for (pugi::xml_node node = top; node; node = markup::following(node, top)) {
        if (markup::is(node, "w:bookmarkStart"))
            bookmarkNames.insert(node.attribute("w:name").value());
        for (const char *name : {"w:id", "id", "w:numId", "w:abstractNumId"})
            if (const int id = node.attribute(name).as_int(); id < random)
                highestId = std::max(highestId, id);
    }
}

pugi::xml_node WordPackage::belonging(const KnownPart &part)
{
    const QString present = package.relatedPart(document, part.relation);
    if (!present.isEmpty())
        return package.editXml(present);
    package.write(part.name, part.content, part.contentType);
    package.relate(document, part.relation, part.name);
    return package.editXml(part.name);
}

pugi::xml_node WordPackage::addStyle(pugi::xml_node style)
{
    belonging(stylesheet); // marks the part as changed
    return styles.add(style);
}

bool WordPackage::takeBookmarkName(const char *name)
{
    if (bookmarkNames.contains(name))
        return false;
    bookmarkNames.insert(name);
    return true;
}
