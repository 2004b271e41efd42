#include "reports/fingerprint.h"

#include "documents/package/package.h"
#include "documents/word/worddocument.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "reports/report.h"

#include <QCryptographicHash>
#include <QDataStream>
#include <QFile>

namespace {

class Chapters {
public:
    explicit Chapters(const QString &header) { stream << header; }

    void add(const Report::Heading &heading);
    void add(Report::Page) {}
    void add(const Report::Paragraphs &paragraphs) { tell() << int(paragraphs.kind) << paragraphs.lines; }
    void add(const Facts &facts);
    void add(const Table &table);
    void add(const Report::PictureTable &table);
    void add(const QList<Report::Result> &results);
    void add(const Report::Figures &figures) { add(figures.figures); }
    void add(const Report::File &file);

    QString lines();

private:
    void add(const QList<Figure> &figures);
    void addPicture(const QString &path);
    void addDocument(const QString &path);
    QDataStream &tell();
    void finish();

    QString title = "Titulní strana";
    QByteArray content;
    QDataStream stream{&content, QIODevice::WriteOnly};
    QList<Report::Heading> waiting; // as in the typesetter, for something to be told below them
    QStringList finished;
};

} // namespace

void Chapters::finish()
{
    if (!content.isEmpty())
        finished += QCryptographicHash::hash(content, QCryptographicHash::Sha1).toHex() + ' ' + title.simplified();
    content.clear();
    stream.device()->reset();
}

QString Chapters::lines()
{
    finish();
    return finished.join('\n');
}

void Chapters::add(const Report::Heading &heading)
{
    waiting.removeIf([&](const Report::Heading &earlier) { return earlier.level >= heading.level; });
    waiting += heading;
    if (heading.isFixed)
        tell();
}

QDataStream &Chapters::tell()
{
    for (const Report::Heading &heading : std::exchange(waiting, {})) {
        if (heading.level <= 1) {
            finish();
            title = heading.title;
        }
        stream << heading.level << heading.title;
    }
    return stream;
}

void Chapters::add(const Facts &facts)
{
    for (const Fact &fact : facts)
        tell() << fact.label << fact.value;
}

void Chapters::add(const Table &table)
{
    for (const TableColumn &column : table.columns)
        tell() << column.title;
    for (const Table::Row &row : table.rows)
        tell() << int(row.kind) << row.cells;
}

void Chapters::add(const Report::PictureTable &table)
{
    add(table.table);
    add(table.figures);
}

void Chapters::add(const QList<Report::Result> &results)
{
    for (const Report::Result &result : results)
        tell() << result.label << result.value << result.remark;
}

// ---- files, which may have moved with their valuation

// Photographs are large and many, and may lie on a server. One that was changed has another size or another beginning,
// where cameras and viewers note which side is up.
void Chapters::addPicture(const QString &path)
{
    constexpr qint64 beginning = 1 << 16;
    QFile file(path);
    if (!path.isEmpty() && file.open(QIODevice::ReadOnly))
        stream << file.size() << file.read(beginning);
}

void Chapters::add(const QList<Figure> &figures)
{
    for (const Figure &figure : figures)
        if (!figure.draw) {
            tell() << figure.caption;
            addPicture(figure.path);
        }
}

// Its text and pictures, since opening and saving it is no change.
void Chapters::addDocument(const QString &path)
{
    Package package;
    package.load(path);
    QByteArrayList pictures;
    for (const Package::Relation &relation : package.relations(package.relatedPart({}, "officeDocument")))
        if (relation.type == "image" && !relation.external)
            pictures += package.read(relation.target);
    std::ranges::sort(pictures);
    try {
        stream << pictures << WordDocument(path).plainText();
    } catch (const WordError &) { // the report says that it can't be read
    }
}

void Chapters::add(const Report::File &file)
{
    const QString name = ExtractFileName(file.path);
    tell() << name;
    if (file.path != programData("Sablony/" + name))
        addDocument(file.path);
    stream << file.values.texts;
    for (const QList<Figure> &figures : file.values.figures)
        add(figures);
}

// ---- the whole

QString fingerprintOf(const Report &report, const QString &header)
{
    Chapters chapters(header);
    for (const Report::Block &block : report.blocks())
        std::visit([&](const auto &content) { chapters.add(content); }, block);
    return chapters.lines();
}

QStringList differingChapters(const QString &written, const QString &today)
{
    const QStringList before = written.split('\n'), now = today.split('\n');
    QStringList titles;
    const auto addMissing = [&](const QStringList &lines, const QStringList &others) {
        for (const QString &line : lines)
            if (!others.contains(line))
                titles += line.section(' ', 1);
    };
    addMissing(now, before);
    addMissing(before, now);
    titles.removeDuplicates();
    return titles;
}
