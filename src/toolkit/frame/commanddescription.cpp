#include "toolkit/frame/commanddescription.h"

#include "foundation/xml.h"
#include "toolkit/frame/commandids.h"

#include <QFile>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <string_view>

static void loadResources()
{
    Q_INIT_RESOURCE(frame);
}

static constexpr std::array<const char *, 8> elementTags = {"large",  "small", "check",    "combo",
                                                            "slider", "label", "progress", "column"};

static int number(XmlNode node, const char *attribute, int fallback = 0)
{
    const char *text = node.attribute(attribute);
    return *text ? std::atoi(text) : fallback;
}

static CommandId idOf(XmlNode node)
{
    const auto *found = std::ranges::find(commandNames, std::string_view(node.attribute("id")));
    return found == std::end(commandNames) ? NoCommand : CommandId(found - commandNames);
}

static QString text(XmlNode node, const char *attribute)
{
    return QString::fromUtf8(node.attribute(attribute));
}

// The lines of a text that is indented as the file around it.
static QString unindented(const QString &text)
{
    QStringList lines = text.split('\n');
    for (QString &line : lines)
        line = line.trimmed();
    return lines.join('\n').trimmed();
}

// Keeps what the file says of a command at its first place and returns its id.
static CommandId readCommand(XmlNode node, CommandDescription &description)
{
    const CommandId id = idOf(node);
    if (id == NoCommand || description.commands.contains(id))
        return id;
    CommandText command{.text = text(node, "text"),
                        .tip = unindented(node.text("tip")),
                        .icon = text(node, "icon"),
                        .shortcut = QKeySequence(text(node, "shortcut")),
                        .filledMenu = *node.attribute("menu") != '\0'};
    for (XmlNode item : node.children())
        if (item.is("item"))
            command.items.push_back(readCommand(item, description));
    description.commands.insert(id, command);
    return id;
}

static RibbonElement readElement(XmlNode node, CommandDescription &description)
{
    RibbonElement element;
    for (std::size_t kind = 0; kind < elementTags.size(); ++kind)
        if (node.is(elementTags[kind]))
            element.kind = RibbonElement::Kind(kind);
    element.id = readCommand(node, description);
    element.width = number(node, "width");
    element.minimum = number(node, "minimum");
    element.maximum = number(node, "maximum", 100);
    element.tall = number(node, "tall");
    return element;
}

static std::vector<RibbonElement> readElements(XmlNode node, CommandDescription &description)
{
    std::vector<RibbonElement> elements;
    for (XmlNode element : node.children())
        elements.push_back(readElement(element, description));
    return elements;
}

static RibbonCategory readCategory(XmlNode node, CommandDescription &description)
{
    RibbonCategory category{.id = idOf(node),
                            .text = text(node, "text"),
                            .context = text(node, "context"),
                            .torn = text(node, "window") == "torn"};
    for (XmlNode panel : node.children())
        category.panels.push_back({.id = readCommand(panel, description),
                                   .text = text(panel, "text"),
                                   .elements = readElements(panel, description)});
    return category;
}

CommandDescription CommandDescription::parse(const QByteArray &xml)
{
    CommandDescription description;
    XmlDocument document;
    if (!document.parse(xml))
        return description;
    for (XmlNode node : document.root().children()) {
        if (node.is("category"))
            description.categories.push_back(readCategory(node, description));
        else if (node.is("corner"))
            description.corner = readElements(node, description);
        else
            readElements(node, description);
    }
    return description;
}

const CommandDescription &CommandDescription::program()
{
    static const CommandDescription description = [] {
        loadResources();
        QFile file(":/frame/ribbon.xml");
        return file.open(QIODevice::ReadOnly) ? parse(file.readAll()) : CommandDescription();
    }();
    return description;
}
