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

static QString tipOfHtml(const QString &html)
{
    return html.isEmpty() ? html : "<div style='white-space:pre-wrap'>" + html + "</div>";
}

QString tipOf(const QString &text)
{
    const QString lines = linesOf(text).toHtmlEscaped();
    const qsizetype end = lines.indexOf("\n\n");
    return tipOfHtml(end < 0 ? lines : "<b>" + lines.left(end) + "</b>\n" + lines.mid(end + 2));
}

QString plainTip(const QString &text)
{
    return tipOfHtml(linesOf(text).toHtmlEscaped());
}

QString tipWithReason(const QString &tip, const QString &whyNot)
{
    if (whyNot.isEmpty())
        return tip;
    return tip + "<p style='white-space:pre-wrap; margin-top: 4px'><b>" + linesOf(whyNot).toHtmlEscaped() + "</b></p>";
}
