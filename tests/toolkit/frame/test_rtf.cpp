#include "toolkit/frame/rtf.h"

#include <gmock/gmock.h>

#include <QTextDocument>
#include <QTextFragment>

// Every run as "size", "*" when bold, and its text; "/" ends a paragraph.
static QString runsOf(const QByteArray &rtf)
{
    QTextDocument document;
    document.setHtml(rtfToHtml(rtf));
    QString runs;
    for (QTextBlock block = document.begin(); block.isValid(); block = block.next()) {
        for (auto run = block.begin(); !run.atEnd(); ++run) {
            const QTextCharFormat format = run.fragment().charFormat();
            runs += QString::number(format.fontPointSize()) + (format.fontWeight() > QFont::Normal ? "*" : "") + "["
                    + run.fragment().text().replace(QChar::Nbsp, '_') + "]";
        }
        runs += "/";
    }
    return runs;
}

TEST(Rtf, ParagraphsWeightSizeAndCharacters)
{
    const std::pair<const char *, const char *> cases[] = {
        {R"({\rtf1\ansi\ansicpg1250{\fonttbl{\f0 Arial;}}\f0\fs28\b Verze 1.53\b0\par\fs20 oprava <a> & b\par})",
         "14*[Verze 1.53]/10[oprava <a> & b]/"},
        {R"({\rtf1\fs20 \'9elu\'9dou\'e8k\'fd k\'f9\'f2\par})", "10[žluťoučký kůň]/"},
        {R"({\rtf1\fs20\uc1 \u382?lut\u253\'fd \{x\}\~y\\\par})", "10[žlutý {x}_y\\]/"},
        {R"({\rtf1\fs20 a{\b b{\fs40 c}}d\par\par{\*\generator X;}e})", "10[a]10*[b]20*[c]10[d]/10[_]/10[e]/"},
        {"{\\rtf1\\fs20 one\r\n line\\par\r\n{\\pict 0102}cut \\b", "10[one line]/10[cut ]/"},
    };
    for (const auto &[rtf, runs] : cases)
        EXPECT_EQ(runsOf(rtf), runs) << rtf;
}
