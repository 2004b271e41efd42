// The styles of a Word document.
#pragma once

#include <QHash>
#include <QString>

#include <pugixml.hpp>

class Styles {
public:
    Styles() = default;
    explicit Styles(pugi::xml_node root);

    // The style that people know by that name: "Nadpis 1" also finds what the file calls "heading 1".
    pugi::xml_node named(const QString &name) const;
    pugi::xml_node withId(const char *id) const { return byId.value(id); }
    // The style of the same kind and name, as documents agree on it.
    pugi::xml_node like(pugi::xml_node style) const;
    // Adds a copy of another document's style under a free id.
    pugi::xml_node add(pugi::xml_node style);

    // A paragraph's property such as "w:outlineLvl" from the style or those that it is based on.
    pugi::xml_node inherited(pugi::xml_node style, const char *name) const;
    // Whether a paragraph's style, or one that it is based on, has such a value of its own. The standard style, which all
    // are based on, doesn't count.
    bool hasOwn(pugi::xml_node style, const char *property, const char *attribute) const;
    // A paragraph's level in the outline, of its own or by its style, from one on; 0 for plain text.
    int outlineLevel(pugi::xml_node paragraph) const;
    bool isHeading(pugi::xml_node paragraph) const { return outlineLevel(paragraph) > 0; }

private:
    void enter(pugi::xml_node style);

    pugi::xml_node root;
    QHash<QByteArray, pugi::xml_node> byId;
    QHash<QString, pugi::xml_node> byName;
};
