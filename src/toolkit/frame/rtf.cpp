#include "toolkit/frame/rtf.h"

#include "foundation/files.h"

#include <QHash>

#include <vector>

namespace {

class RtfReader {
public:
    explicit RtfReader(const QByteArray &rtf)
        : rtf(rtf)
    {
    }

    QString read()
    {
        while (at < rtf.size())
            step();
        if (!paragraph.isEmpty())
            endParagraph();
        return html;
    }

private:
    struct Style {
        bool bold = false;
        int halfPoints = 24;
        bool skipped = false; // a group that holds no text, such as the table of fonts
        int replacements = 1; // characters that stand after a \u for readers without Unicode
    };

    void step()
    {
        const char c = rtf[at++];
        switch (c) {
        case '{': outer.push_back(style); break;
        case '}':
            if (!outer.empty()) {
                style = outer.back();
                outer.pop_back();
            }
            break;
        case '\\': control(); break;
        case '\r':
        case '\n': break;
        default: add(fromWindows1250(QByteArray(1, c)));
        }
    }

    void control()
    {
        if (at >= rtf.size())
            return;
        const char c = rtf[at];
        if (!std::isalpha(uchar(c))) {
            ++at;
            symbol(c);
            return;
        }
        const qsizetype start = at;
        while (at < rtf.size() && std::isalpha(uchar(rtf[at])))
            ++at;
        const QByteArray word = rtf.mid(start, at - start);
        const qsizetype digits = at;
        if (at < rtf.size() && rtf[at] == '-')
            ++at;
        while (at < rtf.size() && std::isdigit(uchar(rtf[at])))
            ++at;
        const bool hasNumber = at > digits;
        const int number = rtf.mid(digits, at - digits).toInt();
        if (at < rtf.size() && rtf[at] == ' ')
            ++at;
        apply(word, hasNumber, number);
    }

    void symbol(char c)
    {
        switch (c) {
        case '\'':
            add(fromWindows1250(QByteArray::fromHex(rtf.mid(at, 2))));
            at += 2;
            break;
        case '*': style.skipped = true; break;
        case '~': add(QChar(QChar::Nbsp)); break;
        case '\r':
        case '\n': endParagraph(); break;
        case '\\':
        case '{':
        case '}': add(QChar(c)); break;
        default: break;
        }
    }

    void apply(const QByteArray &word, bool hasNumber, int number)
    {
        static const QList<QByteArray> withoutText{"fonttbl", "colortbl",  "stylesheet", "info",
                                                   "pict",    "listtable", "header",     "footer"};
        if (withoutText.contains(word))
            style.skipped = true;
        else if (word == "par")
            endParagraph();
        else if (word == "line")
            addHtml("<br>");
        else if (word == "tab")
            add("\u2003");
        else if (word == "b")
            style.bold = !hasNumber || number != 0;
        else if (word == "fs")
            style.halfPoints = number;
        else if (word == "plain")
            style = {.skipped = style.skipped, .replacements = style.replacements};
        else if (word == "uc")
            style.replacements = number;
        else if (word == "u") {
            add(QChar(char16_t(number)));
            skipReplacements();
        } else if (const QString sign = signOf(word); !sign.isEmpty())
            add(sign);
    }

    static QString signOf(const QByteArray &word)
    {
        static const QHash<QByteArray, QString> signs{{"bullet", "•"},   {"endash", "–"}, {"emdash", "—"},
                                                      {"lquote", "‘"},   {"rquote", "’"}, {"ldblquote", "“"},
                                                      {"rdblquote", "”"}};
        return signs.value(word);
    }

    void skipReplacements()
    {
        for (int i = 0; i < style.replacements && at < rtf.size(); ++i) {
            if (rtf[at] == '{' || rtf[at] == '}')
                return;
            if (rtf[at] != '\\')
                ++at;
            else if (rtf.mid(at, 2) == "\\'")
                at += 4;
            else
                return;
        }
    }

    void add(const QString &text) { addHtml(text.toHtmlEscaped()); }

    // Neighbouring characters of one style share one element.
    void addHtml(const QString &text)
    {
        if (style.skipped)
            return;
        const QString look =
            QString("font-size:%1pt;font-weight:%2").arg(style.halfPoints / 2.0).arg(style.bold ? "bold" : "normal");
        if (look != runLook) {
            closeRun();
            paragraph += "<span style='" + look + "'>";
            runLook = look;
        }
        paragraph += text;
    }

    void closeRun()
    {
        if (!runLook.isEmpty())
            paragraph += "</span>";
        runLook.clear();
    }

    void endParagraph()
    {
        if (style.skipped)
            return;
        if (paragraph.isEmpty())
            add(QChar(QChar::Nbsp));
        closeRun();
        html += "<p style='margin:0;white-space:pre-wrap'>" + paragraph + "</p>";
        paragraph.clear();
    }

    const QByteArray &rtf;
    qsizetype at = 0;
    Style style;
    std::vector<Style> outer;
    QString html;
    QString paragraph;
    QString runLook;
};

} // namespace

QString rtfToHtml(const QByteArray &rtf)
{
    return RtfReader(rtf).read();
}
