#include "documents/word/worddocument.h"
#include "support/test_desktop.h"
#include "support/test_program.h"
#include "views/datacard/editor_fixture.h"

#include <QPlainTextEdit>

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {

class CardCheckPrint : public EditorFixture {
protected:
    void print(const PropertyKey &property, user::Answer answer = user::Answer::Yes)
    {
        CardTab &tab = openTab(property);
        user.willAnswer({answer});
        press(tab, "Vypsat do Wordu");
    }
    static QString pathOf(const char *name) { return g_Posudek.folders.work + '/' + name; }

    TestProgram program;
    TestDesktop desktop;
};

} // namespace

TEST_F(CardCheckPrint, HoldsTheCardsOwnChapterWithWhatWasJustTyped)
{
    print(secondFlat, user::Answer::No);
    EXPECT_THAT(user.heard.last().toStdString(), HasSubstr("Vypsat do Wordu kontrolní tisk Jednotky ?"));
    EXPECT_FALSE(QFile::exists(pathOf("Jednotka.docx")));

    control<QPlainTextEdit>(openTab(secondFlat), "Komentář k ceně (volitelný)")->insertPlainText("Byt je po povodni.");
    print(secondFlat);
    print(field);
    EXPECT_EQ(desktop.opened, QStringList({pathOf("Jednotka.docx"), pathOf("Parcela.docx")}));
    EXPECT_THAT(WordDocument(pathOf("Jednotka.docx")).plainText().toStdString(),
                AllOf(HasSubstr("5566/2 (byt)"), HasSubstr("Byt je po povodni."), Not(HasSubstr("5566/1"))));
}
