#include "documents/package/package.h"

#include "documents/package/dialects.h"
#include "foundation/failure.h"
#include "foundation/files.h"
#include "platform/platform.h"

#include <QDir>
#include <QSet>
#include <QUrl>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <list>

#include <zip.h>

static const QString typesPart = "[Content_Types].xml";
static const QString relationTypes = "http://schemas.openxmlformats.org/officeDocument/2006/relationships/";

// A copy of the archive that the package was read from, into which its changes are written.
struct Package::Archive {
    explicit Archive(const QByteArray &bytes)
    {
        zip_error_t error;
        zip_error_init(&error);
        // The library frees the buffer when it writes the archive anew, so it gets one of its own.
        void *buffer = std::malloc(size_t(bytes.size()) + 1);
        std::memcpy(buffer, bytes.constData(), size_t(bytes.size()));
        source = zip_source_buffer_create(buffer, zip_uint64_t(bytes.size()), 1, &error);
        // Without the check of consistency, which refuses sound files whose two time stamps of a part differ.
        if (source)
            zip = zip_open_from_source(source, 0, &error);
        if (!zip) {
            zip_source_free(source);
            source = nullptr;
        }
        zip_error_fini(&error);
    }
    ~Archive()
    {
        if (zip)
            zip_discard(zip);
    }
    Archive(const Archive &) = delete;
    Archive &operator=(const Archive &) = delete;

    zip_source_t *source = nullptr;
    zip_t *zip = nullptr;
};

static QString whyNoArchive(const QByteArray &bytes)
{
    if (bytes.startsWith("PK"))
        return "Soubor je poškozený.";
    if (bytes.startsWith("\xD0\xCF\x11\xE0"))
        return "Soubor je chráněný heslem, nebo má starý formát Office.";
    return "Soubor není dokumentem Office.";
}

bool Package::load(const QString &path, QString *error)
{
    QByteArray bytes;
    if (const int code = ReadFileBytes(path, bytes); code != 0)
        return fail(error, platform::errorText(code));
    return parse(bytes, error);
}

bool Package::parse(const QByteArray &bytes, QString *error)
{
    parts.clear();
    removed.clear();
    original = bytes;
    if (!archive.parse(original))
        return fail(error, whyNoArchive(bytes));
    for (qsizetype i = 0; i < archive.names().size(); ++i) {
        const QString &name = archive.names()[i];
        if (name.endsWith('/'))
            continue;
        // Parts that nobody asks for are written back unread, and their damage with them.
        if (!archive.read(i))
            return fail(error, "Soubor je poškozený.");
        parts[name] = std::make_shared<Part>();
        parts[name]->index = i;
    }
    if (dialects::isStrict(read("_rels/.rels")))
        leaveStrictness();
    if (!contains(typesPart))
        return fail(error, "Soubor není dokumentem Office.");
    return areRelationsReadable() || fail(error, "Soubor je poškozený.");
}

// Otherwise nobody knows what belongs together, and what is added would get lost.
bool Package::areRelationsReadable()
{
    const QStringList names = parts.keys();
    return std::all_of(names.begin(), names.end(), [this](const QString &name) {
        return (name != typesPart && !name.endsWith(".rels")) || xml(name);
    });
}

// ---- parts

void appendXml(QByteArray &bytes, pugi::xml_node node)
{
    struct Writer : pugi::xml_writer {
        QByteArray *bytes;
        void write(const void *data, size_t size) override
        {
            bytes->append(static_cast<const char *>(data), qsizetype(size));
        }
    } writer;
    writer.bytes = &bytes;
    if (node.type() == pugi::node_document)
        bytes += R"(<?xml version="1.0" encoding="UTF-8" standalone="yes"?>)";
    node.print(writer, "", pugi::format_raw, pugi::encoding_utf8);
}

QByteArray Package::content(const Part &part) const
{
    if (!part.changed)
        return archive.read(part.index).value_or(QByteArray());
    if (!part.tree)
        return part.bytes;
    QByteArray bytes;
    appendXml(bytes, *part.tree);
    return bytes;
}

QByteArray Package::read(const QString &name)
{
    const auto part = parts.value(name);
    return part ? content(*part) : QByteArray();
}

void Package::write(const QString &name, const QByteArray &bytes, const QString &contentType)
{
    std::shared_ptr<Part> &part = parts[name];
    if (!part)
        part = std::make_shared<Part>();
    part->tree.reset();
    part->packed.reset();
    part->bytes = bytes;
    part->changed = true;
    setContentType(name, contentType);
}

void Package::replace(const QString &name, PackedBytes &&content)
{
    Q_ASSERT(contains(name));
    write(name, {}, {});
    parts[name]->packed = std::move(content);
}

QString Package::freeName(const QString &stem, const QString &extension) const
{
    // Most packages number their parts without gaps, so the count of all is a good place to begin.
    for (qsizetype number = parts.size();; ++number) {
        const QString name = QString("%1%2.%3").arg(stem).arg(number).arg(extension);
        if (!contains(name))
            return name;
    }
}

static bool isXml(const QString &part)
{
    return part.endsWith(".xml") || part.endsWith(".rels");
}

void Package::leaveStrictness()
{
    for (auto part = parts.cbegin(); part != parts.cend(); ++part)
        if (isXml(part.key())) {
            part.value()->bytes = dialects::withoutStrictness(content(*part.value()));
            part.value()->changed = true;
        }
}

// Elements within elements are walked through by functions that call themselves. No program nests them that deep.
static bool isTooDeep(pugi::xml_document &tree)
{
    struct Walker : pugi::xml_tree_walker {
        bool for_each(pugi::xml_node &) override { return depth() < 2000; }
    } walker;
    return !tree.traverse(walker);
}

Package::Part *Package::parsed(const QString &name)
{
    const auto part = parts.value(name);
    if (!part || part->tree || !isXml(name))
        return part.get();
    // Blanks between elements mean nothing here, but those that are all of a text do.
    constexpr unsigned options = pugi::parse_cdata | pugi::parse_escapes | pugi::parse_wconv_attribute
                                 | pugi::parse_ws_pcdata_single | pugi::parse_pi | pugi::parse_comments;
    const QByteArray bytes = content(*part);
    auto tree = std::make_unique<pugi::xml_document>();
    if (tree->load_buffer(bytes.constData(), size_t(bytes.size()), options) && !isTooDeep(*tree)) {
        dialects::useUsualPrefixes(tree->document_element());
        part->tree = std::move(tree);
    }
    return part.get();
}

pugi::xml_node Package::xml(const QString &name)
{
    const Part *part = parsed(name);
    return part && part->tree ? part->tree->document_element() : pugi::xml_node();
}

pugi::xml_node Package::editXml(const QString &name)
{
    Part *part = parsed(name);
    if (!part || !part->tree)
        return {};
    part->changed = true;
    return part->tree->document_element();
}

// ---- content types

static QString extensionOf(const QString &part)
{
    return part.section('/', -1).section('.', -1).toLower();
}

static bool isAbout(pugi::xml_node type, const QString &part)
{
    return QString::fromUtf8(type.attribute("PartName").value()).compare('/' + part, Qt::CaseInsensitive) == 0;
}

QString Package::contentType(const QString &part)
{
    QString byExtension;
    for (const pugi::xml_node entry : xml(typesPart)) {
        if (isAbout(entry, part))
            return entry.attribute("ContentType").value();
        if (QString::fromUtf8(entry.attribute("Extension").value()).toLower() == extensionOf(part))
            byExtension = entry.attribute("ContentType").value();
    }
    return byExtension;
}

void Package::forgetContentType(const QString &part)
{
    const pugi::xml_node entry = xml(typesPart).find_child([&](pugi::xml_node type) { return isAbout(type, part); });
    if (entry)
        editXml(typesPart).remove_child(entry);
}

void Package::setContentType(const QString &part, const QString &type)
{
    if (type.isEmpty() || contentType(part) == type)
        return;
    forgetContentType(part);
    pugi::xml_node types = editXml(typesPart);
    // Pictures go by their extension, everything else by name.
    const bool common = type.startsWith("image/") && contentType("x." + extensionOf(part)).isEmpty();
    pugi::xml_node entry = common ? types.prepend_child("Default") : types.append_child("Override");
    if (common)
        entry.append_attribute("Extension") = extensionOf(part).toUtf8().constData();
    else
        entry.append_attribute("PartName") = ('/' + part).toUtf8().constData();
    entry.append_attribute("ContentType") = type.toUtf8().constData();
}

// ---- relations

static QString relationsPart(const QString &part)
{
    const qsizetype slash = part.lastIndexOf('/') + 1;
    return part.left(slash) + "_rels/" + part.mid(slash) + ".rels";
}

static QString absoluteTarget(const QString &part, const QString &target)
{
    if (target.startsWith('/'))
        return target.mid(1);
    return QDir::cleanPath('/' + part.left(part.lastIndexOf('/') + 1) + target).mid(1);
}

static QString relativeTarget(const QString &part, const QString &target)
{
    return QDir('/' + part.left(part.lastIndexOf('/') + 1)).relativeFilePath('/' + target);
}

// A target is an address: it may differ from the part's name in its slashes, in the case of letters and by "%20".
QString Package::partMeantBy(const QString &target) const
{
    if (contains(target))
        return target;
    const QString decoded = QUrl::fromPercentEncoding(target.toUtf8());
    for (auto name = parts.keyBegin(); name != parts.keyEnd(); ++name)
        if (name->compare(target, Qt::CaseInsensitive) == 0 || name->compare(decoded, Qt::CaseInsensitive) == 0)
            return *name;
    return target;
}

Package::Relation Package::relationOf(const QString &part, pugi::xml_node entry) const
{
    Relation relation;
    relation.id = entry.attribute("Id").value();
    relation.type = QString::fromUtf8(entry.attribute("Type").value());
    if (relation.type.startsWith(relationTypes))
        relation.type.remove(0, relationTypes.size());
    relation.target = QString::fromUtf8(entry.attribute("Target").value());
    // A link to a bookmark is an address too, though it isn't always marked as one; so is the "NULL" that word
    // processors write for a picture that they have lost.
    relation.external = std::strcmp(entry.attribute("TargetMode").value(), "External") == 0
                        || relation.target.startsWith('#') || relation.target.section('/', -1) == "NULL";
    if (!relation.external)
        relation.target = partMeantBy(absoluteTarget(part, slashed(relation.target)));
    return relation;
}

QList<Package::Relation> Package::relations(const QString &part)
{
    QList<Relation> list;
    for (const pugi::xml_node entry : xml(relationsPart(part)))
        list += relationOf(part, entry);
    return list;
}

Package::Relation Package::relation(const QString &part, const QString &id)
{
    const pugi::xml_node entry = xml(relationsPart(part)).find_child_by_attribute("Id", id.toUtf8().constData());
    return entry ? relationOf(part, entry) : Relation();
}

QString Package::relatedPart(const QString &part, const QString &type)
{
    for (const Relation &relation : relations(part))
        if (relation.type == type && !relation.external)
            return relation.target;
    return {};
}

QString Package::relate(const QString &part, const QString &type, const QString &target, bool external)
{
    const QString name = relationsPart(part);
    if (!contains(name))
        write(name,
              "<?xml version=\"1.0\" encoding=\"UTF-8\" standalone=\"yes\"?>"
              "<Relationships xmlns=\"http://schemas.openxmlformats.org/package/2006/relationships\"/>",
              "application/vnd.openxmlformats-package.relationships+xml");
    pugi::xml_node list = editXml(name);
    int number = 0;
    for (const pugi::xml_node entry : list) {
        const Relation known = relationOf(part, entry);
        if (known.type == type && known.target == target && known.external == external)
            return known.id;
        if (known.id.startsWith("rId"))
            number = std::max(number, known.id.mid(3).toInt());
    }
    const QString id = QString("rId%1").arg(number + 1);
    pugi::xml_node entry = list.append_child("Relationship");
    entry.append_attribute("Id") = id.toUtf8().constData();
    entry.append_attribute("Type") = (type.contains('/') ? type : relationTypes + type).toUtf8().constData();
    entry.append_attribute("Target") = (external ? target : relativeTarget(part, target)).toUtf8().constData();
    if (external)
        entry.append_attribute("TargetMode") = "External";
    return id;
}

// The ids of the relations that a part's text names. The printer's settings are often dropped, and nobody misses them.
static QSet<QString> usedRelations(pugi::xml_node root)
{
    QSet<QString> ids;
    root.find_node([&](pugi::xml_node node) {
        for (const pugi::xml_attribute attribute : node.attributes())
            if (std::strncmp(attribute.name(), "r:", 2) == 0 && *attribute.value()
                && !QByteArrayList{"w:printerSettings", "pageSetup"}.contains(node.name()))
                ids += attribute.value();
        return false;
    });
    return ids;
}

bool Package::isWhole(const QString &first)
{
    QStringList needed = {first};
    for (qsizetype i = 0; i < needed.size(); ++i) {
        const QString part = needed[i];
        if (!contains(part) || (isXml(part) && !xml(part)))
            return false;
        for (const QString &id : usedRelations(xml(part))) {
            const Relation used = relation(part, id);
            if (!used.external && !needed.contains(used.target))
                needed += used.target; // of a relation that is lost, an empty name
        }
    }
    return true;
}

void Package::removeRelated(const QString &part, const QString &type)
{
    for (const Relation &relation : relations(part)) {
        if (relation.type != type || relation.external)
            continue;
        pugi::xml_node list = editXml(relationsPart(part));
        list.remove_child(list.find_child_by_attribute("Id", relation.id.toUtf8().constData()));
        remove(relation.target);
    }
}

void Package::remove(const QString &name)
{
    const auto part = parts.take(name);
    if (!part)
        return;
    if (part->index >= 0)
        removed += part->index;
    forgetContentType(name);
    for (const Relation &relation : relations(name))
        if (!relation.external)
            remove(relation.target);
    remove(relationsPart(name));
}

// ---- writing

static bool isPackedPicture(const QString &part)
{
    static const QStringList packed = {"png", "jpg", "jpeg", "gif", "webp"};
    return packed.contains(extensionOf(part));
}

// Replaces the entry at that place, or adds one when the place is -1.
static bool putEntry(zip_t *zip, const QString &name, zip_int64_t index, zip_source_t *source)
{
    if (index < 0)
        index = zip_file_add(zip, name.toUtf8().constData(), source, ZIP_FL_ENC_UTF_8);
    else if (zip_file_replace(zip, zip_uint64_t(index), source, 0) != 0)
        index = -1;
    if (index < 0) {
        zip_source_free(source);
        return false;
    }
    const int method = isPackedPicture(name) ? ZIP_CM_STORE : ZIP_CM_DEFLATE;
    return zip_set_file_compression(zip, zip_uint64_t(index), method, 0) == 0;
}

static QByteArray readAll(zip_source_t *source)
{
    zip_stat_t size;
    if (zip_source_stat(source, &size) != 0 || zip_source_open(source) != 0)
        return {};
    QByteArray bytes(qsizetype(size.size), Qt::Uninitialized);
    const zip_int64_t count = zip_source_read(source, bytes.data(), size.size);
    zip_source_close(source);
    return count == bytes.size() ? bytes : QByteArray();
}

QByteArray Package::toBytes(QString *error)
{
    Archive copy(original);
    if (!copy.zip) {
        fail(error, whyNoArchive(original));
        return {};
    }
    for (const qint64 index : removed)
        zip_delete(copy.zip, zip_uint64_t(index));
    QStringList names = parts.keys();
    names.sort();
    std::list<PackedBytes> texts; // must live until the archive is closed
    for (const QString &name : names) {
        Part &part = *parts[name];
        if (!part.changed)
            continue;
        zip_source_t *source = nullptr;
        if (part.packed) {
            source = part.packed->sourceFor(copy.zip);
        } else if (isPackedPicture(name)) {
            source = zip_source_buffer(copy.zip, part.bytes.constData(), zip_uint64_t(part.bytes.size()), 0);
        } else {
            texts.emplace_back().append(content(part));
            source = texts.back().sourceFor(copy.zip);
        }
        if (!putEntry(copy.zip, name, part.index, source)) {
            fail(error, QString::fromUtf8(zip_strerror(copy.zip)));
            return {};
        }
    }
    zip_source_keep(copy.source);
    if (zip_close(copy.zip) != 0) {
        fail(error, QString::fromUtf8(zip_strerror(copy.zip)));
        zip_source_free(copy.source);
        return {};
    }
    copy.zip = nullptr;
    const QByteArray bytes = readAll(copy.source);
    zip_source_free(copy.source);
    return bytes;
}
