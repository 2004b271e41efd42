// The part of a Word document that numbers its paragraphs: lists, and definitions of how their levels look. Several
// lists may share a definition.
#pragma once

#include <QByteArray>

#include <pugixml.hpp>

namespace lists {

pugi::xml_node withId(pugi::xml_node numbering, const QByteArray &id);
// The definition that has the list's levels, also when the list names it through a style.
pugi::xml_node definitionOf(pugi::xml_node numbering, pugi::xml_node list);
// False when the levels of a definition or list are all points and dashes, which need no list of their own to begin
// anew.
bool hasNumbers(pugi::xml_node levels);

// Add copies in their places and under a new id. Lists of one definition count together, unless one says where it
// starts; so a copy of a definition is what makes its lists count apart from all others.
pugi::xml_node addDefinition(pugi::xml_node numbering, pugi::xml_node original, int id);
pugi::xml_node addList(pugi::xml_node numbering, pugi::xml_node original, int id, pugi::xml_node definition);
// Ends the ties between levels and paragraph styles: only one definition may number a style.
void releaseStyles(pugi::xml_node levels);

} // namespace lists
