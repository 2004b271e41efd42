#include "documents/word/sections.h"

#include "documents/word/markup.h"

namespace sections {

using markup::is;
using pugi::xml_node;

xml_node endingAt(xml_node block)
{
    return block.child("w:pPr").child("w:sectPr");
}

xml_node settingsFor(xml_node block)
{
    xml_node node = block;
    while (const xml_node table = markup::around(node, "w:tbl"))
        node = table;
    for (; node; node = markup::next(node))
        if (const xml_node settings = endingAt(node))
            return settings;
    return markup::around(block, "w:body").child("w:sectPr");
}

int textWidth(xml_node settings)
{
    const xml_node paper = settings.child("w:pgSz"), margins = settings.child("w:pgMar");
    const int width = paper.attribute("w:w").as_int(11906) - margins.attribute("w:left").as_int(1417)
                      - margins.attribute("w:right").as_int(1417) - margins.attribute("w:gutter").as_int();
    return std::max(width, 1000);
}

static bool samePaper(xml_node a, xml_node b)
{
    constexpr std::pair<const char *, const char *> measures[] = {{"w:pgSz", "w:w"},     {"w:pgSz", "w:h"},
                                                                  {"w:pgMar", "w:left"}, {"w:pgMar", "w:right"},
                                                                  {"w:pgMar", "w:top"},  {"w:pgMar", "w:bottom"}};
    for (const auto &[element, attribute] : measures)
        if (std::strcmp(a.child(element).attribute(attribute).value(), b.child(element).attribute(attribute).value()))
            return false;
    return true;
}

bool needsOwnPaper(xml_node place, xml_node settings)
{
    constexpr double likeness = 1.1; // formats of other countries differ a little
    const auto width = [](xml_node of) { return of.child("w:pgSz").attribute("w:w").as_int(11906); };
    return width(settings) > likeness * width(settingsFor(place));
}

// ---- where a section starts

static QByteArray startOf(xml_node settings)
{
    return settings.child("w:type").attribute("w:val").as_string("nextPage");
}

static void setStart(xml_node settings, const QByteArray &start)
{
    settings.remove_child("w:type");
    const xml_node place = settings.find_child([](xml_node node) {
        return !is(node, "w:headerReference") && !is(node, "w:footerReference") && !is(node, "w:footnotePr")
               && !is(node, "w:endnotePr");
    });
    markup::insertBefore(settings, place, "w:type").append_attribute("w:val") = start.constData();
}

// ---- headers and footers

static xml_node reference(xml_node settings, const char *kind, const char *pages)
{
    return settings.find_child([&](xml_node node) {
        return is(node, kind) && std::strcmp(node.attribute("w:type").as_string("default"), pages) == 0;
    });
}

static xml_node earlierReference(xml_node place, const char *kind, const char *pages)
{
    for (xml_node block = markup::previous(place); block; block = markup::previous(block))
        if (const xml_node found = reference(endingAt(block), kind, pages))
            return found;
    return {};
}

static QByteArray emptyPart(WordPackage &document, const char *kind)
{
    const bool header = std::strcmp(kind, "w:headerReference") == 0;
    const QString type = header ? "header" : "footer";
    const QString part = document.package.freeName("word/" + type, "xml");
    const QString content =
        QString("<%1 xmlns:w=\"http://schemas.openxmlformats.org/wordprocessingml/2006/main\"><w:p/></%1>")
            .arg(header ? "w:hdr" : "w:ftr");
    document.package.write(part, content.toUtf8(),
                           QString("application/vnd.openxmlformats-officedocument.wordprocessingml.%1+xml").arg(type));
    return document.package.relate(document.document, type, part).toUtf8();
}

// Writes down which headers and footers a section has, before others come between it and where it has them from.
static void nameHeaders(WordPackage &document, xml_node settings, xml_node place)
{
    for (const char *kind : {"w:footerReference", "w:headerReference"})
        for (const char *pages : {"first", "even", "default"}) {
            if (reference(settings, kind, pages))
                continue;
            if (const xml_node earlier = earlierReference(place, kind, pages)) {
                settings.prepend_copy(earlier);
            } else if (std::strcmp(pages, "default") == 0) {
                xml_node none = settings.prepend_child(kind);
                none.append_attribute("xmlns:r") = markup::relationsNamespace; // the root needn't declare it
                none.append_attribute("w:type") = pages;
                none.append_attribute("r:id") = emptyPart(document, kind).constData();
            }
        }
}

// ---- inserting

// Ends the section behind a block with the settings that it has had so far.
static void closeAfter(xml_node block, xml_node settings)
{
    xml_node paragraph = is(block, "w:p") ? block : block.parent().insert_child_after("w:p", block);
    const xml_node ending = markup::property(markup::properties(paragraph), "w:sectPr");
    markup::withoutIdentity(ending.parent().insert_copy_before(settings, ending));
    ending.parent().remove_child(ending);
    // What belongs to a section's first pages is behind us now.
    settings.remove_child("w:titlePg");
    settings.child("w:pgNumType").remove_attribute("w:start");
}

static bool staysWithNext(const WordPackage &document, xml_node paragraph)
{
    const xml_node look = paragraph.child("w:pPr"), own = look.child("w:keepNext");
    const xml_node style = document.styles.withId(look.child("w:pStyle").attribute("w:val").value());
    const xml_node keep = own ? own : document.styles.inherited(style, "w:keepNext");
    return keep && keep.attribute("w:val").as_bool(true);
}

// What a page may end behind before a place. Headings go along with what stands below them.
static xml_node lastOfPage(const WordPackage &document, xml_node place)
{
    xml_node block = markup::previous(place);
    while (is(block, "w:p") && !endingAt(block) && staysWithNext(document, block))
        block = markup::previous(block);
    return block;
}

xml_node insertBetween(WordPackage &document, xml_node place, xml_node lastSettings,
                       const std::function<xml_node()> &insert)
{
    const xml_node own = settingsFor(place), above = markup::previous(place);
    const xml_node lastAbove = lastOfPage(document, place);
    nameHeaders(document, own, place);

    const xml_node first = insert();
    xml_node opening;
    for (xml_node block = first; block && !opening; block = markup::next(block))
        opening = endingAt(block);
    const bool goesOn = samePaper(own, opening);
    const xml_node before = goesOn ? above : lastAbove;
    const QByteArray start = startOf(own);
    if (before && !endingAt(before)) {
        closeAfter(before, own);
        setStart(opening, goesOn ? "continuous" : "nextPage");
    } else {
        setStart(opening, start);
    }
    // Without a new page the margins of the text would stay.
    xml_node last = markup::previous(place);
    while (last && !endingAt(last))
        last = markup::previous(last);
    setStart(own, samePaper(own, endingAt(last)) ? startOf(lastSettings) : "nextPage");
    return first;
}

} // namespace sections
