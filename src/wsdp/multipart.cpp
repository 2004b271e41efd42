#include "wsdp/multipart.h"

#include <QByteArrayList>

static QByteArray headerValue(const QByteArray &head, const QByteArray &smallName)
{
    for (const QByteArray &line : head.split('\n'))
        if (line.toLower().startsWith(smallName + ':'))
            return line.mid(smallName.size() + 1).trimmed();
    return {};
}

// What stands between two delimiters: the end of a line, headers, an empty line and the content.
static MimePart readPart(const QByteArray &text)
{
    const QByteArray emptyLine = "\r\n\r\n";
    const qsizetype headEnd = text.indexOf(emptyLine);
    if (headEnd < 0)
        return {};
    const QByteArray head = text.left(headEnd);
    MimePart part{headerValue(head, "content-id"), text.mid(headEnd + emptyLine.size())};
    if (part.id.startsWith('<') && part.id.endsWith('>'))
        part.id = part.id.mid(1).chopped(1);
    if (headerValue(head, "content-transfer-encoding").toLower() == "base64")
        part.content = QByteArray::fromBase64(part.content);
    return part;
}

std::vector<MimePart> splitMultipart(const QByteArray &body)
{
    // The first line that begins with two hyphens shows the boundary.
    const QByteArray text = "\r\n" + body;
    const qsizetype first = text.indexOf("\r\n--");
    qsizetype begin = first < 0 ? -1 : text.indexOf("\r\n", first + 1);
    if (begin < 0)
        return {};
    const QByteArray delimiter = "\r\n" + text.mid(first, begin - first).trimmed();

    std::vector<MimePart> parts;
    for (qsizetype end; (end = text.indexOf(delimiter, begin)) >= 0; begin = end + delimiter.size())
        parts.push_back(readPart(text.mid(begin, end - begin)));
    return parts;
}
