#include "foundation/xml.h"

#include "foundation/files.h"
#include "platform/listing.h"

#include <QFile>
#include <QFileInfo>

#include <string_view>

// Characters that no XML document can hold, such as the form feeds of texts pasted from other programs.
static QByteArray storable(const QString &text)
{
    const auto forbidden = [](QChar c) {
        return (c < QChar(' ') && c != '\t' && c != '\n' && c != '\r') || c == QChar(0xFFFE) || c == QChar(0xFFFF);
    };
    if (std::none_of(text.begin(), text.end(), forbidden))
        return text.toUtf8();
    QString clean = text;
    clean.removeIf(forbidden);
    return clean.toUtf8();
}

XmlNode XmlNode::at(const char *path) const
{
    std::string_view rest = path;
    pugi::xml_node found = node;
    while (found && !rest.empty()) {
        const auto bar = rest.find('|');
        const std::string_view name = rest.substr(0, bar);
        found = found.find_child([&](pugi::xml_node child) { return name == child.name(); });
        rest = bar == std::string_view::npos ? std::string_view() : rest.substr(bar + 1);
    }
    return XmlNode(found);
}

int XmlNode::childCount() const
{
    int count = 0;
    for ([[maybe_unused]] XmlNode child : children())
        ++count;
    return count;
}

void XmlNode::setAttribute(const char *name, qint64 value)
{
    setAttribute(name, QString::number(value));
}

void XmlNode::setAttribute(const char *name, const QString &value)
{
    pugi::xml_attribute attribute = node.attribute(name);
    if (!attribute)
        attribute = node.append_attribute(name);
    attribute.set_value(storable(value).constData());
}

XmlNode XmlNode::add(const char *tag, const char *content)
{
    pugi::xml_node child = node.append_child(tag);
    if (*content)
        child.append_child(pugi::node_pcdata).set_value(content);
    return XmlNode(child);
}

XmlNode XmlNode::add(const char *tag, const QString &content)
{
    return add(tag, storable(content).constData());
}

XmlDocument::XmlDocument() = default;

XmlDocument::Result XmlDocument::load(const QString &path)
{
    const Result result = read(path);
    if (result == Unopened || result == Malformed)
        keepAsideBeforeWriting(path);
    return result;
}

XmlDocument::Result XmlDocument::read(const QString &path)
{
    document.reset();
    const QFileInfo info(path);
    if (!info.isFile())                                                // a device or a pipe may never end
        return info.exists() || info.isSymLink() ? Unopened : Missing; // the disk that a link leads to may be away
    // Of a file that a colleague has just replaced a share may give only as much as the former one held.
    for (int tries = 3;; --tries) {
        QFile file(path);
        if (!file.open(QIODevice::ReadOnly))
            return Unopened;
        QByteArray bytes = file.readAll();
        if (file.error() != QFile::NoError)
            return Unopened;
        const qint64 size = bytes.size();
        if (parse(std::move(bytes)))
            return Loaded;
        if (tries == 1 || platform::presentStampOf(path).size == size)
            return Malformed;
    }
}

bool XmlDocument::parse(QByteArray bytes)
{
    // Line ends stay as they were written, and so does a text of nothing but blanks.
    constexpr unsigned options = pugi::parse_cdata | pugi::parse_escapes | pugi::parse_wconv_attribute
                                 | pugi::parse_ws_pcdata_single | pugi::parse_embed_pcdata;
    buffer = std::move(bytes);
    if (document.load_buffer_inplace(buffer.data(), size_t(buffer.size()), options) && document.document_element())
        return true;
    document.reset();
    return false;
}

XmlNode XmlDocument::createRoot(const char *tag)
{
    document.reset();
    return XmlNode(document.append_child(tag));
}

QByteArray XmlDocument::toBytes() const
{
    // A bare carriage return would come back as a line feed from other readers.
    struct Writer : pugi::xml_writer {
        QByteArray bytes;
        void write(const void *data, size_t size) override
        {
            std::string_view text(static_cast<const char *>(data), size);
            for (auto cr = text.find('\r'); cr != text.npos; cr = text.find('\r')) {
                bytes.append(text.data(), qsizetype(cr)).append("&#13;");
                text.remove_prefix(cr + 1);
            }
            bytes.append(text.data(), qsizetype(text.size()));
        }
    } writer;
    document.save(writer, "\t", pugi::format_indent, pugi::encoding_utf8);
    return writer.bytes;
}

bool XmlDocument::save(const QString &path, QString *error) const
{
    return writeFileSafely(path, toBytes(), error);
}
