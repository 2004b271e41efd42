#include "foundation/html.h"

#include <QHash>
#include <QRegularExpression>

HtmlElement findElement(const QString &page, const QString &start, const QString &end, qsizetype from)
{
    const qsizetype first = from < 0 ? -1 : page.indexOf(start, from);
    const qsizetype last = first < 0 ? -1 : page.indexOf(end, first + start.size());
    if (last < 0)
        return {};
    return {page.mid(first, last + end.size() - first), last + end.size()};
}

std::vector<HtmlElement> findElements(const QString &page, const QString &start, const QString &end)
{
    std::vector<HtmlElement> found;
    for (auto element = findElement(page, start, end); element; element = findElement(page, start, end, element.end))
        found.push_back(element);
    return found;
}

// A browser writes no other names than these. Empty for what stands for no character.
static QString characterOf(const QString &entity)
{
    static const QHash<QString, QString> named = {{"amp", "&"},   {"lt", "<"},   {"gt", ">"},
                                                  {"quot", "\""}, {"apos", "'"}, {"nbsp", "\u00A0"}};
    if (!entity.startsWith('#'))
        return named.value(entity);
    const bool isHexadecimal = entity.startsWith("#x", Qt::CaseInsensitive);
    const char32_t code = isHexadecimal ? entity.mid(2).toUInt(nullptr, 16) : entity.mid(1).toUInt();
    const bool isCharacter = code != 0 && code <= QChar::LastValidCodePoint && !QChar::isSurrogate(code);
    return isCharacter ? QString::fromUcs4(&code, 1) : QString();
}

QString DecodeScriptText(const QString &piece)
{
    static const QRegularExpression entities("&(#?\\w{1,8});");
    QString text;
    qsizetype done = 0;
    for (const QRegularExpressionMatch &entity : entities.globalMatch(piece))
        if (const QString character = characterOf(entity.captured(1)); !character.isEmpty()) {
            text += piece.mid(done, entity.capturedStart() - done) + character;
            done = entity.capturedEnd();
        }
    return text + piece.mid(done);
}

QString textContent(const QString &html)
{
    static const QRegularExpression markup(R"(<!--.*?-->|</?[A-Za-z](?:"[^"]*+"|[^">]++)*+>)",
                                           QRegularExpression::DotMatchesEverythingOption);
    return DecodeScriptText(QString(html).remove(markup)).trimmed();
}

QString ElementText(const QString &page, const QString &start, const QString &end, qsizetype from)
{
    return textContent(findElement(page, start, end, from).html);
}

QString attributeOf(const QString &tag, const QString &name)
{
    static const QRegularExpression attributes(R"re(\s([^\s="]+)="([^"]*)")re");
    for (const QRegularExpressionMatch &attribute : attributes.globalMatch(tag))
        if (attribute.capturedView(1) == name)
            return DecodeScriptText(attribute.captured(2));
    return {};
}
