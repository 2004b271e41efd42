#include "documents/package/ownnote.h"

#include "documents/package/package.h"

static constexpr char relation[] = "customXml", properties[] = "customXmlProps", element[] = "MerixCORE";

static QString findNote(Package &package, const QString &mainPart)
{
    for (const Package::Relation &related : package.relations(mainPart))
        if (related.type == relation && !related.external && package.xml(related.target).name() == QString(element))
            return related.target;
    return {};
}

// Word drops such a part unless another one gives it an identity.
static QString addNote(Package &package, const QString &mainPart)
{
    const QString part = package.freeName("customXml/item", "xml"),
                  identity = package.freeName("customXml/itemProps", "xml");
    package.write(part, QByteArray("<") + element + "/>", "application/xml");
    package.write(identity,
                  R"(<ds:datastoreItem ds:itemID="{0B5E6A1C-4B0D-4C56-9D5B-6B1F5C2E8A71}" )"
                  R"(xmlns:ds="http://schemas.openxmlformats.org/officeDocument/2006/customXml"/>)",
                  "application/vnd.openxmlformats-officedocument.customXmlProperties+xml");
    package.relate(mainPart, relation, part);
    package.relate(part, properties, identity);
    return part;
}

void setOwnNote(Package &package, const QString &mainPart, const QString &text)
{
    QString part = findNote(package, mainPart);
    if (part.isEmpty())
        part = addNote(package, mainPart);
    package.editXml(part).text() = text.toUtf8().constData();
}

QString ownNote(const QString &path)
{
    Package package;
    if (!package.load(path))
        return {};
    return package.xml(findNote(package, package.relatedPart({}, "officeDocument"))).text().get();
}
