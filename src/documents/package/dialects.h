// Programs write the same document in different ways: with prefixes of their own for its namespaces, or "strict", with
// other addresses for these. The code that works on documents knows one way only, so here all are brought to it.
#pragma once

#include <QByteArray>

#include <pugixml.hpp>

namespace dialects {

bool isStrict(const QByteArray &part);
// The same part as the documents that everybody reads have it.
QByteArray withoutStrictness(const QByteArray &part);

// Gives the namespaces declared by a root element their usual prefixes, such as "w".
void useUsualPrefixes(pugi::xml_node root);

} // namespace dialects
