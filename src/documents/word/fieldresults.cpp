#include "documents/word/fieldresults.h"

#include "documents/word/markup.h"

#include <QDateTime>
#include <QFileInfo>
#include <QLocale>
#include <QRegularExpression>

using markup::is;
using pugi::xml_node;

// The short form of a field, one element with its instruction as an attribute, becomes the long one.
static void spellOut(xml_node field)
{
    xml_node line = field.parent();
    beginField(line, field, field.attribute("w:instr").value());
    while (const xml_node result = field.first_child())
        line.insert_move_before(result, field);
    endField(line, field);
    line.remove_child(field);
}

static void setResult(const WordField &field, const QString &text)
{
    pugi::xml_document format;
    xml_node run = markup::contentFrom(field.separator.next_sibling());
    if (run != field.end && run.child("w:rPr"))
        format.append_copy(run.child("w:rPr"));
    while (run && run != field.end) {
        const xml_node after = run.next_sibling();
        if (markup::isContent(run))
            run.parent().remove_child(run);
        run = after;
    }
    xml_node fresh = field.end.parent().insert_child_before("w:r", field.end);
    if (format.first_child())
        fresh.append_copy(format.first_child());
    markup::addText(fresh, text);
}

void FieldResults::update()
{
    const xml_node body = document.body();
    QList<xml_node> shortForms;
    for (xml_node node = body; node; node = markup::following(node, body))
        if (is(node, "w:fldSimple"))
            shortForms += node;
    for (const xml_node field : shortForms)
        spellOut(field);
    for (const WordField &field : fieldsIn(body)) {
        // A result that goes over several paragraphs is none of these.
        if (!field.separator || field.separator.parent() != field.end.parent())
            continue;
        if (const std::optional<QString> result = resultOf(field))
            setResult(field, *result);
    }
}

static QList<WordField> pageCountsIn(WordPackage &document)
{
    QList<WordField> fields = fieldsIn(document.body());
    fields.removeIf([](const WordField &field) {
        return field.name() != "NUMPAGES" || !field.separator || field.separator.parent() != field.end.parent();
    });
    return fields;
}

bool FieldResults::hasPageCount() const
{
    return !pageCountsIn(document).isEmpty();
}

void FieldResults::takePageCount(WordPackage &laidOut)
{
    const WordField counted = pageCountsIn(laidOut).value(0);
    QString pages;
    for (xml_node run = counted.separator; run && run != counted.end; run = run.next_sibling())
        pages += markup::text(run);
    if (pages.toInt() > 0)
        for (const WordField &field : pageCountsIn(document))
            setResult(field, pages);
}

void FieldResults::clearPageCount()
{
    for (const WordField &field : pageCountsIn(document))
        setResult(field, {});
}

// A word processor's "DD.MM.YYYY" as Qt writes it; none for what Qt writes otherwise, such as hours up to twelve.
static std::optional<QString> dateFormat(const QString &picture)
{
    static const QRegularExpression known(
        R"(^(?:'[^']*'|[dD]{1,4}|M{1,4}|(?:[yY]{2}){1,2}|H{1,2}|m{1,2}|s{1,2}|[^\p{L}'])*$)");
    if (!known.match(picture).hasMatch())
        return {};
    QString format;
    bool isQuoted = false;
    for (const QChar letter : picture) {
        isQuoted ^= letter == '\'';
        format += isQuoted ? letter : letter == 'D' ? QChar('d') : letter == 'Y' ? QChar('y') : letter;
    }
    return format;
}

std::optional<QString> FieldResults::resultOf(const WordField &field)
{
    const QString name = field.name();
    if (name == "SEQ") {
        if (field.has("\\s"))
            return {}; // counts by chapters, as does the number before it
        const QString number = captionNumber(field), look = field.argument("\\*").toUpper();
        return look.isEmpty() || look == "ARABIC" || look == "MERGEFORMAT" ? std::optional(number) : std::nullopt;
    }
    if (name == "REF")
        return bookmarkText(field);
    if (name == "FILENAME")
        return field.has("\\p") ? file : QFileInfo(file).fileName();
    if (name == "DATE" || name == "TIME") {
        const QString given = field.argument("\\@");
        const std::optional<QString> format = dateFormat(!given.isEmpty() ? given
                                                         : name == "DATE" ? "d. M. yyyy"
                                                                          : "H:mm");
        if (format)
            return QLocale(QLocale::Czech).toString(QDateTime::currentDateTime(), *format);
    }
    return {};
}

// "SEQ Obrázek" counts on, "\r 5" begins anew at five, "\c" repeats the last number.
QString FieldResults::captionNumber(const WordField &field)
{
    // A text box stands in the file twice, the second time for old readers, and there its captions count as in the first.
    const bool isRepeated = !markup::around(field.begin, "mc:Fallback").empty();
    if (const xml_node around = markup::around(field.begin, "mc:AlternateContent"); around && around != box) {
        box = around;
        beforeBox = captions;
    }
    int &number = (isRepeated ? beforeBox : captions)[field.instruction.section(' ', 1, 1, QString::SectionSkipEmpty)];
    if (const QString start = field.argument("\\r"); !start.isEmpty())
        number = start.toInt();
    else if (!field.has("\\c"))
        ++number;
    return QString::number(number);
}

std::optional<QString> FieldResults::bookmarkText(const WordField &field)
{
    if (field.has("\\n") || field.has("\\r") || field.has("\\w") || field.has("\\p"))
        return {}; // the number or place of a paragraph
    const QByteArray name = field.instruction.section(' ', 1, 1, QString::SectionSkipEmpty).toUtf8();
    const xml_node body = document.body();
    const xml_node begin = body.find_node(
        [&](xml_node node) { return is(node, "w:bookmarkStart") && name == node.attribute("w:name").value(); });
    if (!begin)
        return {};
    QString text;
    const QByteArray id = begin.attribute("w:id").value();
    for (xml_node node = begin; node; node = markup::following(node, body)) {
        if (is(node, "w:bookmarkEnd") && id == node.attribute("w:id").value())
            return text;
        if (is(node, "w:t"))
            text += QString::fromUtf8(node.child_value());
    }
    return {};
}
