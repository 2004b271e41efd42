// Writes a Word document step by step, at its cursor. Each writer is or has one of these; a writer for a section shares
// the document of the writer that owns the report.
//
//     word.AppendFile(programData("Sablony/_pristup.docx"), true);
//     word.GoToNextTable();
//     word.NextCells(1);
//     word.TypeText("zpevněná");
#pragma once

#include "documents/word/wordautomation.h"
#include "uncalled/cursordocument.h"

class WordCursor : public WordAutomation {
public:
    using Alignment = CursorDocument::Alignment;
    using Font = CursorDocument::Font;

    // Writes into the other writer's document and reports to its job.
    void ShareDocument(const WordCursor &owner);

    // ---- inserting; the selection is then where the new content begins
    // A file that is missing or unreadable changes nothing and gives 1; of an unreadable one the user is told.
    int AppendFile(const QString &path, bool pageBreak);
    int InsertFileHere(const QString &path);
    // In a box of centimetres; 0 and 0 keep the picture's own size.
    int InsertPicture(const QString &path, double width, double height);
    int SetContentControlText(const QString &title, const QString &text);
    int EndKey();
    int MoveDown(int lines = 1);
    int Delete();

    // ---- errors reach the writer as a WordError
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

private:
    std::unique_ptr<WordDocument> open(const QString &source, const QString &path) const override;
    int write(OnError policy, const std::function<void(CursorDocument &)> &operation);
    int insertOrTell(const QString &file, const std::function<void(CursorDocument &)> &insertion);
};
