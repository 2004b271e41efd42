#include "documents/word/styles.h"

#include "documents/word/markup.h"

#include <array>

// Built-in styles stand in a file by their English names, whatever language they are shown in.
struct BuiltInName {
    const char *shown, *stored;
};
static constexpr std::array<BuiltInName, 20> builtInNames = {{
    {"normální", "normal"},
    {"nadpis", "heading"}, // with a number, as are "obsah" and "rejstřík"
    {"obsah", "toc"},
    {"rejstřík", "index"},
    {"název", "title"},
    {"podtitul", "subtitle"},
    {"podnadpis", "subtitle"},
    {"titulek", "caption"},
    {"záhlaví", "header"},
    {"zápatí", "footer"},
    {"základní text", "body text"},
    {"bez mezer", "no spacing"},
    {"odstavec se seznamem", "list paragraph"},
    {"seznam s odrážkami", "list bullet"},
    {"číslovaný seznam", "list number"},
    {"nadpis obsahu", "toc heading"},
    {"hypertextový odkaz", "hyperlink"},
    {"text pozn. pod čarou", "footnote text"},
    {"mřížka tabulky", "table grid"},
    {"citát", "quote"},
}};

// "nadpis 2" -> "heading 2"; an unknown name stays as it is.
static QString storedName(const QString &shown)
{
    qsizetype end = shown.size();
    while (end > 0 && (shown[end - 1].isDigit() || shown[end - 1] == ' '))
        --end;
    for (const BuiltInName &name : builtInNames)
        if (shown.left(end) == name.shown)
            return name.stored + shown.mid(end);
    return shown;
}

static QString key(const QString &name)
{
    return name.simplified().toLower();
}

static QString writtenNameOf(pugi::xml_node style)
{
    return QString::fromUtf8(style.child("w:name").attribute("w:val").value());
}

static QString nameOf(pugi::xml_node style)
{
    return key(writtenNameOf(style));
}

// Another word processor adds its "Caption" beside the "caption" that people have formatted.
static bool isRatherMeant(pugi::xml_node style, pugi::xml_node earlier)
{
    const QString name = writtenNameOf(style);
    return name == key(name) && nameOf(earlier) == name && writtenNameOf(earlier) != name;
}

Styles::Styles(pugi::xml_node root)
    : root(root)
{
    for (const pugi::xml_node style : root.children("w:style"))
        enter(style);
}

void Styles::enter(pugi::xml_node style)
{
    byId.insert(style.attribute("w:styleId").value(), style);
    QStringList names = QString::fromUtf8(style.child("w:aliases").attribute("w:val").value()).split(',');
    names.prepend(nameOf(style));
    for (const QString &name : names)
        if (!name.isEmpty() && (!byName.contains(key(name)) || isRatherMeant(style, byName[key(name)])))
            byName.insert(key(name), style);
}

pugi::xml_node Styles::named(const QString &name) const
{
    const auto found = byName.constFind(key(name));
    return found != byName.cend() ? *found : byName.value(storedName(key(name)));
}

pugi::xml_node Styles::like(pugi::xml_node style) const
{
    const pugi::xml_node found = byName.value(nameOf(style));
    const bool sameKind = std::strcmp(found.attribute("w:type").value(), style.attribute("w:type").value()) == 0;
    return sameKind ? found : pugi::xml_node();
}

pugi::xml_node Styles::add(pugi::xml_node style)
{
    pugi::xml_node copy = root.append_copy(style);
    const QByteArray wanted = style.attribute("w:styleId").value();
    QByteArray id = wanted;
    for (int number = 2; byId.contains(id); ++number)
        id = wanted + '_' + QByteArray::number(number);
    setXmlAttribute(copy, "w:styleId", id.constData());
    copy.remove_attribute("w:default"); // the document has its own standard styles
    enter(copy);
    return copy;
}

pugi::xml_node Styles::inherited(pugi::xml_node style, const char *name) const
{
    for (int depth = 0; style && depth < 20; ++depth) { // a damaged file may have a circle of styles
        if (const pugi::xml_node found = style.child("w:pPr").child(name))
            return found;
        style = withId(style.child("w:basedOn").attribute("w:val").value());
    }
    return {};
}

bool Styles::hasOwn(pugi::xml_node style, const char *property, const char *attribute) const
{
    for (int depth = 0; style && !style.attribute("w:default").as_bool() && depth < 20; ++depth) {
        if (style.child("w:pPr").child(property).attribute(attribute))
            return true;
        style = withId(style.child("w:basedOn").attribute("w:val").value());
    }
    return false;
}

int Styles::outlineLevel(pugi::xml_node paragraph) const
{
    constexpr int plainText = 9; // the level that says "none"
    const pugi::xml_node look = paragraph.child("w:pPr");
    pugi::xml_node level = look.child("w:outlineLvl");
    if (!level)
        level = inherited(withId(look.child("w:pStyle").attribute("w:val").value()), "w:outlineLvl");
    const int value = level.attribute("w:val").as_int(plainText);
    return value < plainText ? value + 1 : 0;
}
