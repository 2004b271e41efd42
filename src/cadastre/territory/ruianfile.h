// The files of the data server. A packed one has a root element with the attribute Zip="1" and the whole document as
// its text: the length in four bytes, the highest first, then a zlib stream, all in base64.
#pragma once

#include "foundation/xml.h"

enum RuianResult {
    RuianLoaded = 0,
    RuianMissing = -1,
    RuianUnread = -2,   // the file is there but can't be opened
    RuianDamaged = -100 // what it holds makes no sense
};

RuianResult loadRuianFile(XmlDocument &document, const QString &path);

// Decodes base64 into exactly so many bytes; false when the text holds another number of them.
bool decodeBase64(std::string_view text, void *bytes, std::size_t size);
