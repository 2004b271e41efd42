#include "reports/whole/experttexts.h"

#include "chapters/expertsettings.h"
#include "documents/word/worddocument.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "valuation/open/openvaluation.h"

#include <QRegularExpression>

static ExpertText read(const QString &wanted)
{
    static const QRegularExpression prompt(R"(\[[^\[\]\n]*\p{L}{3} [^\[\]\n]*\])"); // "[m²]" and "[1]" are none
    ExpertText text = {existingPath(wanted)};
    if (!FileExists(text.path))
        return text;
    try {
        const QString content = WordDocument(text.path).plainText();
        text.isMissing = content.trimmed().isEmpty();
        for (const QRegularExpressionMatch &match : prompt.globalMatch(content))
            text.prompts += match.captured();
    } catch (const WordError &) {
        text.isMissing = false;
    }
    return text;
}

ExpertText readExpertText(const PosudekData &valuation, const QString &name)
{
    return read(valuation.folders.exports + '/' + name);
}

// By its content, since the copy of a protected template must not be protected.
static bool copy(const QString &source, const QString &target)
{
    QByteArray bytes;
    QString error = "Nelze přečíst " + source;
    if (ReadFileBytes(source, bytes) == 0 && writeFileSafely(target, bytes, &error))
        return true;
    reportUnwritten(target, error);
    return false;
}

static void provide(const PosudekData &valuation, const QString &name)
{
    const ExpertText own = readExpertText(valuation, name);
    // An empty one that is open elsewhere is just being written.
    if (!own.isMissing || CreateFolderPathChecked(valuation.folders.exports) != 0 || !CanWriteFile(own.path))
        return;
    for (const QString &path : {userFilePath(name), programData("Sablony/" + name)})
        if (const ExpertText source = read(path); !source.isMissing) {
            copy(source.path, own.path);
            return;
        }
}

void provideExpertTexts(const PosudekData &valuation)
{
    for (const char *name : {expertTask, expertAnswer, expertClause})
        provide(valuation, name);
}

QString provideForEditing(const PosudekData &valuation, const QString &name)
{
    provide(valuation, name);
    const QString path = existingPath(valuation.folders.exports + '/' + name);
    return FileExists(path) || copy(programData("Sablony/_prazdny.docx"), path) ? path : QString();
}
