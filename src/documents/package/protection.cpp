#include "documents/package/protection.h"

#include "documents/package/package.h"

// Gives the part that another one relates to for changing, empty when there is none.
static pugi::xml_node relatedXml(Package &package, const QString &part, const char *relation)
{
    const QString related = package.relatedPart(part, relation);
    return related.isEmpty() ? pugi::xml_node() : package.editXml(related);
}

void removeProtection(Package &package)
{
    pugi::xml_node settings = relatedXml(package, package.relatedPart({}, "officeDocument"), "settings");
    for (const char *element : {"w:writeProtection", "w:documentProtection"})
        settings.remove_child(element);
    relatedXml(package, {}, "extended-properties").remove_child("DocSecurity");
    pugi::xml_node properties = relatedXml(package, {}, "custom-properties");
    properties.remove_child(properties.find_child_by_attribute("name", "_MarkAsFinal"));
}
