// XML documents and their elements, the way the whole program reads and writes them.
#pragma once

#include <QByteArray>
#include <QString>

#include <pugixml.hpp>

#include <cstring>
#include <memory>

class XmlRange;

// One element. A missing one is false, and reading from it gives empty values, so look-ups can be chained.
class XmlNode {
public:
    XmlNode() = default;
    explicit XmlNode(pugi::xml_node node)
        : node(node)
    {
    }
    explicit operator bool() const { return !node.empty(); }

    const char *tag() const { return node.name(); }
    bool is(const char *tag) const { return std::strcmp(node.name(), tag) == 0; }

    // The first child of that tag (exact, case-sensitive).
    XmlNode child(const char *tag) const { return XmlNode(node.child(tag)); }
    // The first element down a path such as "LIST_TEXT|TEXTY|JINA_PRAVA".
    XmlNode at(const char *path) const;
    // All child elements in document order.
    XmlRange children() const;
    int childCount() const;

    // The element's content in UTF-8, for numbers and comparisons.
    const char *raw() const { return node.child_value(); }
    const char *raw(const char *childTag) const { return node.child_value(childTag); }
    QString text() const { return QString::fromUtf8(raw()); }
    QString text(const char *childTag) const { return QString::fromUtf8(raw(childTag)); }

    const char *attribute(const char *name) const { return node.attribute(name).value(); }
    void setAttribute(const char *name, qint64 value);
    void setAttribute(const char *name, const QString &value);

    // Appends a child element. Characters that XML can't hold are left out of its text.
    XmlNode add(const char *tag) { return XmlNode(node.append_child(tag)); }
    XmlNode add(const char *tag, const char *content);
    XmlNode add(const char *tag, const QString &content);

    pugi::xml_node handle() const { return node; }

private:
    pugi::xml_node node;
};

class XmlRange {
public:
    class Iterator {
    public:
        explicit Iterator(pugi::xml_node node)
            : node(element(node))
        {
        }
        XmlNode operator*() const { return XmlNode(node); }
        Iterator &operator++()
        {
            node = element(node.next_sibling());
            return *this;
        }
        bool operator!=(const Iterator &other) const { return node != other.node; }

    private:
        static pugi::xml_node element(pugi::xml_node n)
        {
            while (n && n.type() != pugi::node_element)
                n = n.next_sibling();
            return n;
        }
        pugi::xml_node node;
    };
    explicit XmlRange(pugi::xml_node parent)
        : parent(parent)
    {
    }
    Iterator begin() const { return Iterator(parent.first_child()); }
    Iterator end() const { return Iterator(pugi::xml_node()); }

private:
    pugi::xml_node parent;
};

inline XmlRange XmlNode::children() const
{
    return XmlRange(node);
}

class XmlDocument {
public:
    enum Result { Loaded, Missing, Unopened, Malformed };

    XmlDocument();
    // Reads a file. Any error in it, also at its very end, makes it malformed and leaves the document empty.
    // A file that could not be read is copied aside before it is next written over.
    Result load(const QString &path);
    bool parse(QByteArray bytes);

    XmlNode root() const { return XmlNode(document.document_element()); }
    // Makes the document empty but for a root element of that tag.
    XmlNode createRoot(const char *tag);

    QByteArray toBytes() const;
    // Replaces the file once the new one is complete; on failure the old one stays and error tells why.
    bool save(const QString &path, QString *error = nullptr) const;

private:
    Result read(const QString &path);

    QByteArray buffer; // the parsed text lives on in the nodes
    pugi::xml_document document;
};
