#include "foundation/xmldata.h"

#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/number.h"
#include "foundation/user.h"

#include <QFile>
#include <QFileInfo>

#include <cstring>

// Beside the program, or in the user's own folder where he can't write there.
static QString logPath()
{
    const QString shared = MakeAbsolutePath("Error.txt");
    const bool exists = QFileInfo::exists(shared);
    return QFileInfo(exists ? shared : QFileInfo(shared).path()).isWritable() ? shared : ownFile("Error.txt");
}

void XMLdataReportError(const char *function, const QString &detail)
{
    QString message = "Nespecifikovaná chyba.\r\n\r\n";
    if (!detail.isEmpty())
        message += detail + "\r\n\r\n";
    message += QString("function:  %1\r\n").arg(QString::fromLatin1(function));

    AppendUnicodeText(logPath(), QString(89, '-') + "\r\n"
                                     + QDateTime::currentDateTime().toString("dd.MM.yyyy  HH:mm:ss  ") + "\r\n"
                                     + message + "\r\n");
    user::error(message, "MerixCORE - error");
    throw XMLdataError(message.toStdString());
}

namespace xmldata_detail {

QString realText(double value, int decimals)
{
    return QString::fromLatin1(realToXml(value, decimals));
}

QString dateText(const DateDMY &date)
{
    return date.isSet() ? QString::fromLatin1(dateToXml(date)) : QString();
}

DateDMY readDate(const QString &text)
{
    DateDMY date;
    dateFromXml(text.toLatin1().constData(), date);
    return date;
}

QString dateTimeText(const QDateTime &time)
{
    return time.isValid() ? time.toString("yyyy-MM-dd HH:mm:ss.00") : QString();
}

QDateTime readDateTime(const QString &text)
{
    return QDateTime::fromString(text.left(19), "yyyy-MM-dd HH:mm:ss");
}

qint64 readInteger(const QString &text)
{
    return int64FromXml(text.toLatin1().constData());
}

quint64 readUnsigned(const QString &text)
{
    return uint64FromXml(text.toLatin1().constData());
}

} // namespace xmldata_detail

static const std::pair<QLatin1String, char16_t> references[] = {{QLatin1String("&quot;"), u'"'},
                                                                {QLatin1String("&amp;"), u'&'},
                                                                {QLatin1String("&apos;"), u'\''},
                                                                {QLatin1String("&lt;"), u'<'},
                                                                {QLatin1String("&gt;"), u'>'}};

static QString escaped(const QString &text)
{
    QString result;
    result.reserve(text.size());
    for (const QChar character : text) {
        const auto *found = std::find_if(std::begin(references), std::end(references),
                                         [&](const auto &reference) { return character == reference.second; });
        if (found == std::end(references))
            result += character;
        else
            result += found->first;
    }
    return result;
}

static QString unescaped(QStringView text)
{
    QString result;
    result.reserve(text.size());
    while (!text.isEmpty()) {
        const auto *found = std::find_if(std::begin(references), std::end(references),
                                         [&](const auto &reference) { return text.startsWith(reference.first); });
        const bool isReference = text.front() == '&' && found != std::end(references);
        result += isReference ? QChar(found->second) : text.front();
        text = text.mid(isReference ? found->first.size() : 1);
    }
    return result;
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

int XMLdata::EndWrite(QString *error)
{
    return writeFileSafely(path, text.toUtf8(), error) ? 0 : 1;
}

// ---- reading

bool XMLdata::LoadFile(const QString &source)
{
    if (!QFile::exists(source))
        return false;
    QByteArray bytes;
    if (ReadFileBytes(source, bytes) != 0)
        XMLdataReportError("Load", "LoadTextFile problem\r\n" + source);
    if (bytes.startsWith("\xEF\xBB\xBF"))
        bytes.remove(0, 3);
    lines = QString::fromUtf8(bytes).split('\n'); // the CR stays, for texts of several lines
    return true;
}

// The name between "<" and ">" of a line's first tag, or an empty text.
static QString tagOf(const QString &line)
{
    const QStringView trimmed = QStringView(line).trimmed();
    return trimmed.startsWith('<') ? trimmed.mid(1, trimmed.indexOf('>') - 1).toString() : QString();
}

void XMLdata::ReadRecord(const char *element, const XMLdataTable &table, void *record)
{
    for (qsizetype line = 0; line < lines.size(); ++line) {
        // Only an element that begins in the first column is a record of its own.
        if (lines[line].startsWith('<') && tagOf(lines[line]) == QLatin1String(element)) {
            readFields(++line, QLatin1String(element), table, record);
            return;
        }
    }
}

void XMLdata::readFields(qsizetype &line, const QString &element, const XMLdataTable &table, void *record)
{
    std::vector<int> used(table.size()); // how many elements of each row were read
    for (; line < lines.size(); ++line) {
        const QString tag = tagOf(lines[line]);
        if (tag == '/' + element)
            return;
        const auto row = std::find_if(table.begin(), table.end(),
                                      [&](const XMLdataField &field) { return tag == QLatin1String(field.name); });
        if (row == table.end())
            continue;
        const int index = used[size_t(row - table.begin())]++;
        const bool fits = index < row->count(record);
        if (row->nested) {
            static const XMLdataTable nothing;
            ++line;
            if (fits)
                readFields(line, tag, *row->nested, row->nestedRecord(record, index));
            else
                readFields(line, tag, nothing, nullptr);
            continue;
        }
        // A text of several lines ends where its element does.
        QString value = lines[line].mid(lines[line].indexOf('>') + 1);
        while (!value.contains('<') && line + 1 < lines.size())
            value += '\n' + lines[++line];
        if (fits)
            row->read(record, index, unescaped(QStringView(value).left(value.indexOf('<'))));
    }
}

SettingsRead readSettings(const QString &path, const char *root, const XMLdataTable &table, void *record)
{
    try {
        XMLdata file;
        if (!file.LoadFile(path))
            return SettingsRead::Missing;
        file.ReadRecord(root, table, record);
        return SettingsRead::Done;
    } catch (const XMLdataError &) {
        return SettingsRead::Failed;
    }
}
