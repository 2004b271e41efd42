// The part of a Word document that numbers its paragraphs: lists, and definitions of how their levels look. Several
// lists may share a definition.
#pragma once

#include <QByteArray>

#include <pugixml.hpp>

namespace lists {

pugi::xml_node withId(pugi::xml_node numbering, const QByteArray &id);
pugi::xml_node definitionOf(pugi::xml_node numbering, pugi::xml_node list);
// Points and dashes need no list of their own to begin anew.
bool hasNumbers(pugi::xml_node definition);
// Adds a list that begins anew.
void add(pugi::xml_node numbering, pugi::xml_node definition, int id);

} // namespace lists
