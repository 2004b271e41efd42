// Answers of the type multipart/related, in which a file travels beside the XML that refers to it.
#pragma once

#include <QByteArray>

#include <vector>

struct MimePart {
    QByteArray id; // its Content-ID, without the angle brackets
    QByteArray content;
};

// The complete parts in their order; one that was cut off is left out.
std::vector<MimePart> splitMultipart(const QByteArray &body);
