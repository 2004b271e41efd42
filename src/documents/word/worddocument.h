// A Word document that is written the way a person does in a word processor: there is a selection, and what is typed,
// inserted or formatted goes there. It works on the file itself, so thousands of cells take a fraction of a second,
// and whatever it doesn't touch stays as it was.
#pragma once

#include "documents/word/wordpackage.h"

#include <QRgb>

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>

class SourceFile;

// Something that an operation needs isn't there or can't be read. The code is a negative number.
struct WordError : std::runtime_error {
    enum Code { Missing = -1, Unreadable = -2, Impossible = -3, LayoutFailed = -4, NoLayout = -5 };
    WordError(Code code, const QString &text)
        : std::runtime_error(text.toStdString())
        , code(code)
    {
    }
    Code code;
};

class WordDocument {
public:
    // Opens a document and selects its beginning. Throws WordError when it can't be read.
    explicit WordDocument(const QString &path);
    ~WordDocument();

    const QString &path() const { return file; }
    QByteArray toBytes();
    // Writes the document in its place, where it keeps its time of creation; on failure error tells why.
    bool save(QString *error = nullptr);

    // ---- moving the selection
    void goToStart();
    void goToEnd();
    // The beginning of the next table; nothing happens behind the last one.
    void goToNextTable();
    // The whole content of the next cell. Behind the last cell there is a new row that looks like the last one.
    void nextCell();
    void previousCell();
    void goToEndOfLine();
    void moveDown(int lines);

    // ---- writing
    // Types before the selection or in place of it; line ends make new paragraphs.
    void type(const QString &text, bool replaceSelection = false);
    void newParagraph();
    void insertPageBreak();
    // The selection is then where the inserted content begins. Behind text, the file's first paragraph goes on in the
    // same line unless it is a heading.
    void insertFile(const QString &path);
    // The same at the end of the document, always in a paragraph of its own.
    void appendFile(const QString &path, bool onNewPage);
    // Fits the picture into a box of centimetres; without one it keeps its own size, as far as the page allows.
    void insertPicture(const QString &path, double width, double height);
    // Deletes the selection or the character behind it.
    void deleteCharacter();
    void addBookmark(const QString &name);
    void setContentControlText(const QString &title, const QString &text);

    // ---- looks
    enum class Alignment { Left, Center, Right, Justify };
    enum class Font { Size, Bold, Italic, Outline, Superscript, Subscript, Underline };
    void setStyle(const QString &name);
    void setAlignment(Alignment alignment);
    void setKeepWithNext(bool on);
    // A size is in points; an underline is 0 for none or Word's number of its kind; the others are on or off.
    void setFont(Font attribute, int value);
    // Colours the selected cells, outside of tables the paragraphs; no colour removes it.
    void setShading(std::optional<QRgb> colour);

    // ---- what depends on the page layout
    // Fills the tables of contents with the present headings and their pages.
    void updateContents();
    // Brings captions' numbers, references and dates up to date.
    void updateFields();
    void exportPdf(const QString &pdf);

private:
    // A place between the runs of a paragraph: before one of them or, when that is empty, at its end.
    struct Place {
        pugi::xml_node paragraph, before;
    };
    static Place beginning(pugi::xml_node paragraph);
    static Place endOfLine(Place place);

    void moveTo(const Place &place);
    void selectCell(pugi::xml_node cell);
    pugi::xml_node currentCell() const;
    pugi::xml_node addRow(pugi::xml_node last);
    QList<pugi::xml_node> selectedParagraphs() const;
    pugi::xml_node lastSelected() const;

    void removeSelection();
    void keepFormat(pugi::xml_node format);
    pugi::xml_node typingFormat() const;
    void formatText(const std::function<void(pugi::xml_node)> &change);
    pugi::xml_node addRun();
    void splitParagraph();
    void useNextStyle(pugi::xml_node previous);
    void joinNextParagraph();
    SourceFile &sourceFile(const QString &path);
    pugi::xml_node insertBlocks(SourceFile &source);
    void putBookmark(const QByteArray &name);
    void removeBookmark(const QByteArray &name);

    QString file;
    WordPackage document;
    // The selection is a place or, once a cell was chosen, the whole content of the cell around it.
    Place caret;
    bool cellSelected = false;
    pugi::xml_document chosenFormat; // of what is typed next, when it was chosen before typing
    std::map<QString, std::unique_ptr<SourceFile>> sources;
    // The begin and end of bookmarks that were set here; nothing else removes them from the text.
    QHash<QByteArray, std::pair<pugi::xml_node, pugi::xml_node>> bookmarks;
};
