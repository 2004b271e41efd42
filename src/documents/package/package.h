// Office documents (.docx, .xlsx) as packages: zip files whose parts refer to each other by relations. Parts that
// nobody changes are written back with exactly the bytes they came with.
#pragma once

#include "documents/package/packedbytes.h"
#include "foundation/zip.h"

#include <QByteArray>
#include <QHash>
#include <QList>
#include <QString>

#include <pugixml.hpp>

#include <memory>
#include <optional>

class Package {
public:
    struct Relation {
        QString id;
        QString type;   // such as "image"; a type that isn't one of the standard's has its full address
        QString target; // the name of a part, or the address of something outside
        bool external = false;
    };

    // False when there is no readable package, or one of its parts fails its checksum; error tells why.
    bool load(const QString &path, QString *error = nullptr);
    bool parse(const QByteArray &bytes, QString *error = nullptr);
    // The whole package, empty when it could not be put together.
    QByteArray toBytes(QString *error = nullptr);

    // Parts are named by their path in the package, such as "word/document.xml".
    bool contains(const QString &part) const { return parts.contains(part); }
    QStringList names() const { return parts.keys(); }
    QByteArray read(const QString &part);
    void write(const QString &part, const QByteArray &bytes, const QString &contentType);
    // Gives a part its last content, which can't be read again.
    void replace(const QString &part, PackedBytes &&content);
    // Takes away the part that another one relates to in that way, and all that it relates to itself.
    void removeRelated(const QString &part, const QString &type);
    // A name that is still free, made of a stem, a number and an extension: "word/media/image", "png".
    QString freeName(const QString &stem, const QString &extension) const;

    // The root element of a part for reading, empty when the part is missing or malformed.
    pugi::xml_node xml(const QString &part);
    // The same for changing: the part is written anew.
    pugi::xml_node editXml(const QString &part);

    QString contentType(const QString &part);
    void setContentType(const QString &part, const QString &type);

    // The part's relations; the package's own ones belong to the part "".
    QList<Relation> relations(const QString &part);
    Relation relation(const QString &part, const QString &id);
    // The first related part of that type, empty when there is none.
    QString relatedPart(const QString &part, const QString &type);
    // Relates a part to another one, or to an address, and returns the relation's id.
    QString relate(const QString &part, const QString &type, const QString &target, bool external = false);
    // False when the part is missing or malformed, or one that its text refers to, such as a header or its picture.
    bool isWhole(const QString &part);

private:
    struct Part {
        qint64 index = -1; // its place in the archive, -1 for a new one
        QByteArray bytes;  // new content, unless it is a tree or packed
        std::unique_ptr<pugi::xml_document> tree;
        std::optional<PackedBytes> packed;
        bool changed = false;
    };
    struct Archive;

    void leaveStrictness();
    bool areRelationsReadable();
    Part *parsed(const QString &part);
    QByteArray content(const Part &part) const;
    QString partMeantBy(const QString &target) const;
    Relation relationOf(const QString &part, pugi::xml_node entry) const;
    void remove(const QString &part);
    void forgetContentType(const QString &part);

    QByteArray original;
    ZipReader archive;
    QHash<QString, std::shared_ptr<Part>> parts;
    QList<qint64> removed; // places in the archive
};

// Appends a node with all that is in it, as parts are written.
void appendXml(QByteArray &bytes, pugi::xml_node node);
// Sets an attribute, be it there already or not.
template <class Value> void setXmlAttribute(pugi::xml_node node, const char *name, const Value &value)
{
    pugi::xml_attribute attribute = node.attribute(name);
    if (!attribute)
        attribute = node.append_attribute(name);
    attribute = value;
}
