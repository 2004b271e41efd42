#include "documents/package/properties.h"

#include "documents/package/package.h"

#include <QDateTime>

static const QString relation = "http://schemas.openxmlformats.org/package/2006/relationships/metadata/core-properties";

QString authorOfDocument(const QString &path)
{
    Package package;
    if (package.load(path))
        for (const Package::Relation &related : package.relations({}))
            if (related.type.endsWith("metadata/core-properties")) // LibreOffice has an address of its own for it
                return package.xml(related.target).child("dc:creator").text().get();
    return {};
}

void setProperties(Package &package, const DocumentProperties &properties)
{
    package.removeRelated({}, relation);
    const QString part = "docProps/core.xml";
    package.write(
        part,
        "<cp:coreProperties xmlns:cp=\"http://schemas.openxmlformats.org/package/2006/metadata/core-properties\""
        " xmlns:dc=\"http://purl.org/dc/elements/1.1/\" xmlns:dcterms=\"http://purl.org/dc/terms/\""
        " xmlns:xsi=\"http://www.w3.org/2001/XMLSchema-instance\"/>",
        "application/vnd.openxmlformats-package.core-properties+xml");
    package.relate({}, relation, part);
    pugi::xml_node root = package.editXml(part);
    const auto add = [&](const char *name, const QString &text) {
        pugi::xml_node element = root.append_child(name);
        element.text() = text.toUtf8().constData();
        return element;
    };
    const QString now = QDateTime::currentDateTimeUtc().toString(Qt::ISODate);
    add("dc:title", properties.title);
    add("dc:creator", properties.author);
    add("dc:language", "cs-CZ");
    add("cp:lastModifiedBy", properties.author);
    for (const char *name : {"dcterms:created", "dcterms:modified"})
        add(name, now).append_attribute("xsi:type") = "dcterms:W3CDTF";
}
