#include "documents/word/worddocument.h"
#include "sample.h"

#include "documents/word/markup.h"

#include <QImage>
#include <QProcess>

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {
QStringList after(WordDocument &document)
{
    document.save();
    return Sample::lines(document.path());
}
} // namespace

TEST(WordDocument, ASectionIsInsertedAndItsTablesAreFilled)
{
    Sample sample;
    sample.document("tabulka.docx", {"Nadpis2:", "| Jméno | Podíl", "| | ", "", "Uvod:konec"});
    WordDocument document(sample.document("posudek.docx", {"Nadpis1:Úvod", ""}));
    for (const char *title : {"První", "Druhá"}) {
        document.goToEnd();
        document.insertFile(sample.path("tabulka.docx"));
        document.type(title);
        document.goToNextTable();
        document.nextCell();
        for (const char *text : {"Novák", "1/2", "Nováková", "1/2\nSJM"}) {
            document.nextCell();
            document.type(text);
        }
        document.goToEndOfLine();
        document.moveDown(1);
        document.type("za tabulkou");
    }
    document.goToNextTable(); // there is none behind the last one
    document.type("!");
    EXPECT_THAT(after(document),
                ElementsAre("Nadpis1:Úvod", "Nadpis2:První", "|Jméno|Podíl", "|Novák|1/2", "|Nováková|1/2/SJM",
                            "za tabulkou", "Uvod:konec", "Nadpis2:Druhá", "|Jméno|Podíl", "|Novák|1/2",
                            "|Nováková|1/2/SJM", "za tabulkou!", "Uvod:konec", ""));
}

TEST(WordDocument, TypingGoesBeforeTheSelectionOrReplacesIt)
{
    Sample sample;
    WordDocument document(sample.document("a.docx", {"x", "| a | b | c"}));
    document.goToNextTable();
    document.nextCell();
    document.type("1 ");
    document.nextCell();
    document.type("2", true);
    document.previousCell();
    document.previousCell();
    document.previousCell(); // the first cell stays selected
    document.type("0", true);
    document.deleteCharacter();
    EXPECT_THAT(after(document), ElementsAre("x", "|0|1 b|2", ""));

    WordDocument text(sample.document("b.docx", {"Nadpis1:Název", "", "dál"}));
    text.goToEndOfLine();
    text.newParagraph(); // a heading is followed by plain text
    text.type("a\r\nb\tc\vd");
    text.deleteCharacter(); // joins the empty paragraph
    text.deleteCharacter(); // and the next one
    text.deleteCharacter();
    EXPECT_THAT(after(text), ElementsAre("Nadpis1:Název", "Normalni:a", "Normalni:b\tc\ndál"));
}
