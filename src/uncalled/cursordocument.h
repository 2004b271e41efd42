// A Word document with a cursor that types, deletes, formats and walks through tables as a person does.
#pragma once

#include "documents/word/worddocument.h"

class CursorDocument : public WordDocument {
public:
    using WordDocument::WordDocument;

    QSet<QString> refusedFiles; // that couldn't be inserted, as the user has heard

    // ---- moving the selection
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
    // Fits the picture into a box of centimetres; without one it keeps its own size, as far as the page allows.
    void insertPicture(const QString &path, double width, double height);
    // Deletes the selection or the character behind it.
    void deleteCharacter();
    void addBookmark(const QString &name);
    // Fills all content controls of that title, which must be one at least.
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

private:
    static Place endOfLine(Place place);
    void selectCell(pugi::xml_node cell);
    pugi::xml_node currentCell() const;
    pugi::xml_node addRow(pugi::xml_node last);
    void formatText(const std::function<void(pugi::xml_node)> &change);
    pugi::xml_node addRun();
    void joinNextParagraph();
};
