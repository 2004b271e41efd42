#include "uncalled/wordcursor.h"

#include "foundation/files.h"
#include "foundation/user.h"

std::unique_ptr<WordDocument> WordCursor::open(const QString &source, const QString &path) const
{
    return std::make_unique<CursorDocument>(source, path);
}

int WordCursor::write(OnError policy, const std::function<void(CursorDocument &)> &operation)
{
    return run(policy, [&](WordDocument &document) { operation(static_cast<CursorDocument &>(document)); });
}

void WordCursor::ShareDocument(const WordCursor &owner)
{
    session = owner.session;
    job = owner.job;
}

// A report that lacks a section looks whole, so the user must know; a section for each parcel is told of once.
int WordCursor::insertOrTell(const QString &file, const std::function<void(CursorDocument &)> &insertion)
{
    return write(OnError::GiveOne, [&](CursorDocument &document) {
        try {
            insertion(document);
        } catch (const WordError &error) {
            if (!document.refusedFiles.contains(file))
                user::warn(QString("Ve výpisu bude chybět jedna část.\r\n\r\n") + error.what(), "Výpis Word");
            document.refusedFiles += file;
            throw;
        }
    });
}

int WordCursor::AppendFile(const QString &path, bool pageBreak)
{
    const QString file = existingPath(MakeAbsolutePath(path));
    if (!FileExists(file))
        return 1;
    return insertOrTell(file, [&](CursorDocument &document) { document.appendFile(file, pageBreak); });
}

int WordCursor::InsertFileHere(const QString &path)
{
    const QString file = existingPath(MakeAbsolutePath(path));
    if (!FileExists(file))
        return 1;
    return insertOrTell(file, [&](CursorDocument &document) { document.insertFile(file); });
}

int WordCursor::InsertPicture(const QString &path, double width, double height)
{
    return write(OnError::GiveCode, [&](CursorDocument &document) { document.insertPicture(path, width, height); });
}

int WordCursor::SetContentControlText(const QString &title, const QString &text)
{
    return write(OnError::GiveCode, [&](CursorDocument &document) { document.setContentControlText(title, text); });
}

int WordCursor::EndKey()
{
    return write(OnError::GiveCode, [](CursorDocument &document) { document.goToEndOfLine(); });
}

int WordCursor::MoveDown(int lines)
{
    return write(OnError::GiveCode, [=](CursorDocument &document) { document.moveDown(lines); });
}

int WordCursor::Delete()
{
    return write(OnError::GiveCode, [](CursorDocument &document) { document.deleteCharacter(); });
}

// ---- errors reach the writer

int WordCursor::TypeText(const QString &text, bool replaceSelection)
{
    return write(OnError::Throw, [&](CursorDocument &document) { document.type(text, replaceSelection); });
}

int WordCursor::NewParagraph()
{
    return write(OnError::Throw, [](CursorDocument &document) { document.newParagraph(); });
}

int WordCursor::InsertPageBreak()
{
    return write(OnError::Throw, [](CursorDocument &document) { document.insertPageBreak(); });
}

int WordCursor::SetStyle(const QString &name)
{
    return write(OnError::Throw, [&](CursorDocument &document) { document.setStyle(name); });
}

int WordCursor::SetAlignment(Alignment alignment)
{
    return write(OnError::Throw, [=](CursorDocument &document) { document.setAlignment(alignment); });
}

int WordCursor::SetKeepWithNext(bool on)
{
    return write(OnError::Throw, [=](CursorDocument &document) { document.setKeepWithNext(on); });
}

int WordCursor::SetFontAttribute(Font attribute, int value)
{
    return write(OnError::Throw, [=](CursorDocument &document) { document.setFont(attribute, value); });
}

int WordCursor::SetShading(std::optional<QRgb> colour)
{
    return write(OnError::Throw, [=](CursorDocument &document) { document.setShading(colour); });
}

int WordCursor::AddBookmark(const QString &name)
{
    return write(OnError::Throw, [&](CursorDocument &document) { document.addBookmark(name); });
}

int WordCursor::GoToStart()
{
    return write(OnError::Throw, [](CursorDocument &document) { document.goToStart(); });
}

int WordCursor::GoToEnd()
{
    return write(OnError::Throw, [](CursorDocument &document) { document.goToEnd(); });
}

int WordCursor::NextCell()
{
    return write(OnError::Throw, [](CursorDocument &document) { document.nextCell(); });
}

int WordCursor::NextCells(int count)
{
    for (; count > 0; --count)
        NextCell();
    return 0;
}

int WordCursor::PreviousCell()
{
    return write(OnError::Throw, [](CursorDocument &document) { document.previousCell(); });
}

int WordCursor::GoToNextTable()
{
    return write(OnError::Throw, [](CursorDocument &document) { document.goToNextTable(); });
}
