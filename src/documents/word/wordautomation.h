// What report writers write their Word documents with. Each writer is or has one of these; a writer for a section
// shares the document of the writer that owns the report.
//
//     WordAutomation word;
//     if (word.CreateFromTemplate(reportTemplate(), folders().exports, "Posudek.docx", show) != 0)
//         return;
//     word.AppendFile(programData("Sablony/_pristup.docx"), true);
//     word.GoToNextTable();
//     ...
//     word.UpdateTablesOfContents();
//     word.FinishDocument();
//
// Operations return 0 when they are done and 1 when there is no document. When one fails, some return 1 and some a
// negative code; those under "errors reach the writer" throw WordError.
#pragma once

#include "documents/word/worddocument.h"

class Progress2;
struct WordSession;

// 0 when the file can be written or created; otherwise the user is told why not, and it is -1.
int CheckOutputFileWritable(const QString &path, const QString &caption = "Výpis Word");
// The template that reports start from: the user's own one, if he has made one, or the program's.
QString reportTemplate();

class WordAutomation {
public:
    using Alignment = WordDocument::Alignment;
    using Font = WordDocument::Font;
    static constexpr int mostDocuments = 4; // that are written at a time

    QString outputPath;
    bool showWord = false; // the user gets to see the document at the end
    Progress2 *job = nullptr;

    // Writes into the other writer's document and reports to its job.
    void ShareDocument(const WordAutomation &owner);

    // ---- the document
    // Begins a new document as a copy of a template: 0, -1 when the user has been told what is wrong, 1 when so
    // many documents are being written already. An earlier file stays until the new one is saved, and styles that the
    // template lacks come from the program's own.
    int CreateFromTemplate(const QString &templatePath, const QString &folder, const QString &fileName, bool show);
    // The open document, for what is inserted as whole blocks; none without one.
    WordDocument *document() const;
    int StartWord(bool visible);
    int OpenDocument(const QString &path);
    int SaveDocument();
    int CloseDocument();
    // Ends the writing; a visible document is then opened for the user with the desktop's own program.
    int ReleaseWord();
    // Saves the document, closes it or shows it, and releases it. The result is that of saving.
    int FinishDocument();
    int ExportPdf(const QString &path);

    // ---- inserting; the selection is then where the new content begins
    // A file that is missing or unreadable changes nothing and gives 1; of an unreadable one the user is told.
    int AppendFile(const QString &path, bool pageBreak);
    int InsertFileHere(const QString &path);
    // In a box of centimetres; 0 and 0 keep the picture's own size.
    int InsertPicture(const QString &path, double width, double height);
    int SetContentControlText(const QString &title, const QString &text);
    int UpdateTablesOfContents();
    int EndKey();
    int MoveDown(int lines = 1);
    int Delete();

    // ---- errors reach the writer
    int TypeText(const QString &text, bool replaceSelection = false);
    int NewParagraph();
    int InsertPageBreak();
    int SetStyle(const QString &name);
    int SetAlignment(Alignment alignment);
    int SetKeepWithNext(bool on);
    int SetFontAttribute(Font attribute, int value);
    int SetShading(std::optional<QRgb> colour);
    int AddBookmark(const QString &name);
    int GoToStart();
    int GoToEnd();
    int NextCell();
    int NextCells(int count);
    int PreviousCell();
    int GoToNextTable();
    int UpdateFields();

private:
    enum class OnError { GiveOne, GiveCode, Throw };
    int run(OnError policy, const std::function<void(WordDocument &)> &operation);
    int insertOrTell(const QString &file, const std::function<void(WordDocument &)> &insertion);

    std::shared_ptr<WordSession> session;
};
