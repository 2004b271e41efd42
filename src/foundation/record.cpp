#include "foundation/record.h"

#include "foundation/files.h"
#include "foundation/heldfolder.h"
#include "foundation/number.h"

#include <QVarLengthArray>

#include <optional>

std::vector<RecordType::Row> flattenFields(std::span<const Field> table, std::ptrdiff_t offset)
{
    std::vector<RecordType::Row> rows;
    for (const Field &field : table) {
        if (!field.base) {
            rows.push_back({&field, offset});
            continue;
        }
        const auto inherited = flattenFields(field.base(), offset + field.baseOffset());
        rows.insert(rows.end(), inherited.begin(), inherited.end());
    }
    return rows;
}

void RecordType::write(const void *record, XmlNode node) const
{
    for (const Row &row : rows) {
        const void *value = member(record, row);
        const FieldForm &form = row.field->form;
        const bool isWritten = form.use == FieldForm::Stored || form.use == FieldForm::Repeated;
        if (isWritten && !(form.optional && row.field->type->isEmpty(value)))
            row.field->type->write(value, node, *row.field);
    }
    if (afterWrite)
        afterWrite(record, node);
}

// For each row of a table the element that holds its value. Of several with the same name the first one holds.
using RowElements = QVarLengthArray<std::optional<XmlNode>, 128>;

// Long lists spend most of their time here, hence the parser's own nodes: what is no element has no name.
static void findElements(std::span<const RecordType::Row> rows, XmlNode node, RowElements &found)
{
    // The elements usually come in the order of the table, so the search goes on where the last one was found.
    std::size_t next = 0;
    for (pugi::xml_node child = node.handle().first_child(); child; child = child.next_sibling()) {
        const char *tag = child.name();
        for (std::size_t tried = 0; tried < rows.size(); ++tried) {
            const std::size_t i = next + tried - (next + tried < rows.size() ? 0 : rows.size());
            const Field &field = *rows[i].field;
            const bool isRead = field.form.use == FieldForm::Stored || field.form.use == FieldForm::Older;
            if (isRead && std::strcmp(tag, field.name) == 0) {
                if (!found[qsizetype(i)])
                    found[qsizetype(i)] = XmlNode(child);
                next = i + 1;
                break;
            }
        }
    }
}

void RecordType::read(void *record, XmlNode node) const
{
    RowElements found(qsizetype(rows.size()));
    findElements(rows, node, found);
    for (std::size_t i = 0; i < rows.size(); ++i)
        if (!found[qsizetype(i)] && rows[i].field->form.use == FieldForm::Stored && rows[i].field->type->clear)
            rows[i].field->type->clear(member(record, rows[i]));
    for (const auto use : {FieldForm::Older, FieldForm::Stored})
        for (std::size_t i = 0; i < rows.size(); ++i)
            if (rows[i].field->form.use == use && found[qsizetype(i)])
                rows[i].field->type->read(member(record, rows[i]), *found[qsizetype(i)], *rows[i].field);
    if (afterRead)
        afterRead(record, node);
}

bool RecordType::equal(const void *a, const void *b) const
{
    return std::all_of(rows.begin(), rows.end(), [&](const Row &row) {
        return row.field->form.use == FieldForm::Memory || row.field->type->equal(member(a, row), member(b, row));
    });
}

// An element without any of the record's values was not written from it, unless the record may write none.
static bool holdsRecord(XmlNode node, const RecordType &type)
{
    const auto isThere = [node](const RecordType::Row &row) { return bool(node.child(row.field->name)); };
    const auto isAlwaysWritten = [](const RecordType::Row &row) {
        return row.field->form.use == FieldForm::Stored && !row.field->form.optional;
    };
    return node && (std::ranges::any_of(type.rows, isThere) || std::ranges::none_of(type.rows, isAlwaysWritten));
}

FileResult recordDetail::findRecord(XmlDocument &document, const QString &path, const RecordType &type, FileForm form,
                                    const char *rootTag, XmlNode &node)
{
    if (document.load(path) == XmlDocument::Missing)
        return FileMissing;
    const XmlNode root = document.root();
    node = form == FileForm::Wrapped ? root.child(type.element) : root;
    if ((!rootTag || root.is(rootTag)) && (form == FileForm::PartialRoot || holdsRecord(node, type)))
        return FileOk;
    keepAsideBeforeWriting(path);
    return FileForeign;
}

QByteArray ownFileBytes(const RecordType &type, const void *record, const char *fileRoot)
{
    XmlDocument document;
    XmlNode node = document.createRoot(fileRoot ? fileRoot : type.element);
    type.write(record, fileRoot ? node.add(type.element) : node);
    return document.toBytes();
}

bool saveOwnFile(const RecordType &type, const void *record, const char *fileRoot, const QString &path)
{
    if (const WriteRefusal refusal = refusalToWrite(path)) {
        if (!refusal.isTold)
            reportUnwritten(path, refusal.why);
        return false;
    }
    const AskedToWrite asked;
    QString error;
    if (writeFileSafely(path, ownFileBytes(type, record, fileRoot), &error))
        return true;
    reportUnwritten(path, error);
    return false;
}

void writeIntegerField(qint64 value, bool wide, XmlNode record, const Field &field)
{
    const QByteArray text = field.form.isSigned ? QByteArray::number(value)
                            : wide              ? QByteArray::number(quint64(value))
                                                : QByteArray::number(quint32(value));
    record.add(field.name, text.constData());
}

qint64 readIntegerField(bool wide, XmlNode element, const Field &field)
{
    if (wide)
        return field.form.isSigned ? int64FromXml(element.raw()) : qint64(uint64FromXml(element.raw()));
    return field.form.isSigned ? intFromXml(element.raw()) : qint32(uintFromXml(element.raw()));
}

QString readTextField(XmlNode element, const Field &field)
{
    return field.form.fileName ? storedFileName(element.text()) : element.text();
}

void FieldCodec<double>::write(double value, XmlNode record, const Field &field)
{
    const QByteArray text = field.form.decimals < 0 ? realToXml(value) : realToXml(value, field.form.decimals);
    record.add(field.name, text.constData());
}

void FieldCodec<double>::read(double &value, XmlNode element, const Field &)
{
    value = realFromXml(element.raw());
}

void FieldCodec<DateDMY>::write(const DateDMY &value, XmlNode record, const Field &field)
{
    record.add(field.name, dateToXml(value).constData());
}

void FieldCodec<DateDMY>::read(DateDMY &value, XmlNode element, const Field &)
{
    dateFromXml(element.raw(), value);
}

void FieldCodec<QDateTime>::write(const QDateTime &value, XmlNode record, const Field &field)
{
    record.add(field.name, dateTimeToXml(value).constData());
}

void FieldCodec<QDateTime>::read(QDateTime &value, XmlNode element, const Field &)
{
    dateTimeFromXml(element.raw(), value);
}

void FieldCodec<QUuid>::write(const QUuid &value, XmlNode record, const Field &field)
{
    record.add(field.name, value.toByteArray(QUuid::WithoutBraces).constData());
}

void FieldCodec<QUuid>::read(QUuid &value, XmlNode element, const Field &)
{
    value = QUuid::fromString(QLatin1String(element.raw()));
}

void FieldCodec<QString>::write(const QString &value, XmlNode record, const Field &field)
{
    record.add(field.name, value);
}

void FieldCodec<QString>::read(QString &value, XmlNode element, const Field &field)
{
    value = readTextField(element, field);
}
