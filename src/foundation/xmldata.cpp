#include "foundation/xmldata.h"

#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/number.h"
#include "foundation/user.h"

#include <QDateTime>
#include <QDir>
#include <QFileInfo>

#include <algorithm>
#include <numeric>

// Beside the program, or in the user's own folder where he can't write there.
static QString logPath()
{
    const QString shared = MakeAbsolutePath("Error.txt");
    const bool exists = QFileInfo::exists(shared);
    return QFileInfo(exists ? shared : QFileInfo(shared).path()).isWritable() ? shared : ownFile("Error.txt");
}

// Logs it and shows it to the user; gives the text of the exception.
static std::string tellOf(const char *function, const QString &detail)
{
    QString message = "Nespecifikovaná chyba.\r\n\r\n";
    if (!detail.isEmpty())
        message += detail + "\r\n\r\n";
    message += QString("function:  %1\r\n").arg(QString::fromLatin1(function));

    AppendUnicodeText(logPath(), QString(89, '-') + "\r\n"
                                     + QDateTime::currentDateTime().toString("dd.MM.yyyy  HH:mm:ss  ") + "\r\n"
                                     + message + "\r\n");
    user::error(detail.isEmpty() ? message : detail, "MerixCORE - error"); // the rest is for whoever reads the log
    return message.toStdString();
}

void XMLdataReportError(const char *function, const QString &detail)
{
    throw XMLdataError(tellOf(function, detail));
}

namespace xmlDataDetail {

qint64 readInteger(const QString &text)
{
    return int64FromXml(text.toLatin1().constData());
}

quint64 readUnsigned(const QString &text)
{
    return uint64FromXml(text.toLatin1().constData());
}

} // namespace xmlDataDetail

static QString escaped(const QString &text)
{
    return text.toHtmlEscaped().replace('\'', "&apos;");
}

// ---- writing

void XMLdata::BeginWrite(const QString &target)
{
    path = target;
    depth = 0;
    text = "<?xml version=\"1.0\" encoding=\"utf-8\"?>\r\n";
}

void XMLdata::openElement(const char *name)
{
    text += QString(depth++, '\t') + '<' + QLatin1String(name) + ">\r\n";
}

void XMLdata::closeElement(const char *name)
{
    text += QString(--depth, '\t') + "</" + QLatin1String(name) + ">\r\n";
}

void XMLdata::writeValue(const char *name, const QString &value)
{
    const QLatin1String tag(name);
    text += QString(depth, '\t') + '<' + tag + '>' + escaped(value) + "</" + tag + ">\r\n";
}

void XMLdata::WriteRecord(const char *element, const XMLdataTable &table, const void *record)
{
    openElement(element);
    for (const XMLdataField &field : table) {
        for (int i = 0; i < field.count(record); ++i) {
            if (field.nested)
                WriteRecord(field.name, *field.nested, field.nestedRecord(const_cast<void *>(record), i));
            else
                writeValue(field.name, field.write(record, i));
        }
    }
    closeElement(element);
}

int XMLdata::EndWrite()
{
    return writeFileSafely(path, text.toUtf8()) ? 0 : 1;
}

// ---- reading

void XMLdata::reportDamage() const
{
    keepAsideBeforeWriting(path);
    const QString told = "Soubor je poškozený, obnovte ho ze zálohy:\r\n" + QDir::toNativeSeparators(path);
    throw XMLdataDamaged(tellOf("Load", ifDamaged.isEmpty() ? told : told + "\r\n\r\n" + ifDamaged));
}

// An editor may have saved the file in another character set, which would change the names of folders.
static bool isUnicode(const QByteArray &bytes)
{
    return bytes.isValidUtf8() || bytes.startsWith("\xFF\xFE") || bytes.startsWith("\xFE\xFF");
}

bool XMLdata::LoadFile(const QString &source)
{
    path = source;
    if (!QFile::exists(path))
        return false;
    QByteArray bytes;
    if (ReadFileBytes(path, bytes) != 0)
        XMLdataReportError("Load", "LoadTextFile problem\r\n" + QDir::toNativeSeparators(path));
    if (!isUnicode(bytes) || !document.parse(bytes))
        reportDamage();
    return true;
}

// Returns how many fields the element has.
static int readFields(XmlNode node, const XMLdataTable &table, void *record)
{
    std::vector<int> used(table.size()); // how many elements of each row were read
    for (const XmlNode element : node.children()) {
        const auto row =
            std::ranges::find_if(table, [element](const XMLdataField &field) { return element.is(field.name); });
        if (row == table.end())
            continue;
        const int index = used[size_t(row - table.begin())]++;
        if (index >= row->count(record))
            continue;
        if (row->nested)
            readFields(element, *row->nested, row->nestedRecord(record, index));
        else
            row->read(record, index, element.text());
    }
    return std::accumulate(used.begin(), used.end(), 0);
}

void XMLdata::ReadRecord(const char *element, const XMLdataTable &table, void *record)
{
    const XmlNode node(document.root().handle().parent().child(element)); // there may be several roots
    if (readFields(node, table, record) == 0)
        reportDamage();
}

SettingsRead readSettings(const QString &path, const char *root, const XMLdataTable &table, void *record,
                          const QString &ifDamaged)
{
    try {
        XMLdata file(ifDamaged);
        if (!file.LoadFile(path))
            return SettingsRead::Missing;
        file.ReadRecord(root, table, record);
        return SettingsRead::Done;
    } catch (const XMLdataDamaged &) {
        return SettingsRead::Damaged;
    } catch (const XMLdataError &) {
        return SettingsRead::Failed;
    }
}
