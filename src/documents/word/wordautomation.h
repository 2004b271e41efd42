// What report writers write their Word documents with.
//
//     WordAutomation word;
//     if (word.CreateFromTemplate(reportTemplate(), folders().exports, "Posudek.docx", show) != 0)
//         return;
//     Typesetter(report, *word.document(), job).run();
//     word.UpdateTablesOfContents();
//     word.FinishDocument();
//
// Operations return 0 when they are done and 1 when there is no document. When one fails, some return 1 and some a
// negative code; UpdateFields throws the WordError.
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
    static constexpr int mostDocuments = 4; // that are written at a time

    QString outputPath;
    bool showWord = false; // the user gets to see the document at the end
    Progress2 *job = nullptr;

    virtual ~WordAutomation() = default;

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
    int UpdateTablesOfContents();
    int UpdateFields();

protected:
    enum class OnError { GiveOne, GiveCode, Throw };
    int run(OnError policy, const std::function<void(WordDocument &)> &operation);
    virtual std::unique_ptr<WordDocument> open(const QString &source, const QString &path) const;

    std::shared_ptr<WordSession> session;
};
