#include "toolkit/forms/shown.h"

QString oneLine(const QString &text)
{
    return text.simplified();
}

QString linesOf(const QString &text)
{
    QString lines = text;
    lines.replace("\r\n", "\n");
    while (!lines.isEmpty() && lines.back().isSpace())
        lines.chop(1);
    return lines;
}

QString tipOf(const QString &text)
{
    const QString lines = linesOf(text).toHtmlEscaped();
    const qsizetype end = lines.indexOf("\n\n");
    if (end < 0)
        return lines.isEmpty() ? QString() : "<div style='white-space:pre-wrap'>" + lines + "</div>";
    return "<div style='white-space:pre-wrap'><b>" + lines.left(end) + "</b>\n" + lines.mid(end + 2) + "</div>";
}
