// Sections of a Word document: stretches of pages with their own paper, margins, headers and footers. The settings of
// a section stand at its end, and headers that it doesn't name are those of the section before it.
#pragma once

#include "documents/word/wordpackage.h"

#include <functional>

namespace sections {

// The settings of the section that ends with this paragraph, if one does.
pugi::xml_node endingAt(pugi::xml_node block);
// The settings that hold for a paragraph or table of the text.
pugi::xml_node settingsFor(pugi::xml_node block);

// The width between the margins, in twentieths of a point.
int textWidth(pugi::xml_node settings);

// True for text of wider paper, such as a sheet on its side: it wouldn't fit into the pages around the paragraph.
bool needsOwnPaper(pugi::xml_node place, pugi::xml_node settings);

// Inserts text that has sections of its own before a paragraph, so that the pages before and after it keep their look.
// What follows its last section break, the settings for which are given, goes on in the section of the paragraph.
pugi::xml_node insertBetween(WordPackage &document, pugi::xml_node place, pugi::xml_node lastSettings,
                             const std::function<pugi::xml_node()> &insert);

} // namespace sections
