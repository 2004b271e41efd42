#include "reports/whole/experttexts.h"

#include "chapters/expertsettings.h"
#include "documents/word/worddocument.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "valuation/open/openvaluation.h"

#include <QRegularExpression>

#include <functional>
#include <optional>

// What was a part of another text comes behind that one, so that it is only asked for where that one lacks it.
static constexpr const char *allTexts[] = {expertTask,           expertClientFacts,    expertChoiceOfSources,
                                           expertTrustInSources, expertDataProcessing, expertAnswer,
                                           expertCheck,          expertClause};

using IsPrompt = std::function<bool(const QString &)>;

// "[doplňte]" says itself what it is, whosever text it comes from.
static constexpr char request[] = R"(\[(?i:doplň|doplňte|doplnit)(?!\p{L})[^\[\]\n]*\])";

static ExpertText read(const QString &wanted, const IsPrompt &isPrompt = {})
{
    // "[m²]" and "[1]" are none, and a year ends the name of a source: "[Novák a kol. 2021]".
    static const QRegularExpression bracket(QString(R"(\[[^\[\]\n]*\p{L}{3} [^\[\]\n]*(?<!\d{4})\]|)") + request);
    ExpertText text = {existingPath(wanted)};
    if (!FileExists(text.path))
        return text;
    try {
        text.written = WordDocument(text.path).plainText();
        text.isMissing = text.written.trimmed().isEmpty();
        for (const QRegularExpressionMatch &match : bracket.globalMatch(text.written))
            if (!isPrompt || isPrompt(match.captured()))
                text.prompts += match.captured();
        for (const QString &prompt : text.prompts)
            text.written.remove(prompt);
        text.written = text.written.trimmed();
    } catch (const WordError &) {
        text.isMissing = false;
    }
    return text;
}

static QString programText(const QString &name)
{
    return programData("Sablony/" + name);
}

// What the program's texts ask for, wherever an earlier version did.
static QStringList programPrompts()
{
    QStringList prompts;
    for (const char *name : allTexts)
        prompts += read(programText(name)).prompts;
    return prompts;
}

ExpertText readExpertText(const PosudekData &valuation, const QString &name)
{
    static const QRegularExpression asking(request);
    std::optional<QStringList> given; // most texts have nothing in brackets
    return read(valuation.folders.exports + '/' + name, [&](const QString &bracket) {
        if (bracket.contains(asking))
            return true;
        if (!given)
            given = programPrompts() + read(userFilePath(name)).prompts;
        return given->contains(bracket);
    });
}

bool isToldElsewhere(const PosudekData &valuation, const QString &name)
{
    // A court's question often ends with "a další skutečnosti"; a text that is asked for twice does less harm than none.
    static const QRegularExpression ofClientFacts("sděl(il|en(?!í))|adavatel\\w* (ne)?uved|vliv na (přesnost )?závěr"),
        ofCheck("kontrol|ověř(il|en|ov|uj)", QRegularExpression::CaseInsensitiveOption);
    if (name == expertClientFacts)
        return readExpertText(valuation, expertTask).written.contains(ofClientFacts);
    return name == expertCheck && readExpertText(valuation, expertAnswer).written.contains(ofCheck);
}

// It holds nothing but what the program asks for, perhaps in the place of an earlier version.
static bool isUntouched(const ExpertText &text)
{
    if (!text.written.isEmpty() || text.prompts.isEmpty())
        return text.isMissing;
    const QStringList asked = programPrompts();
    return std::ranges::all_of(text.prompts, [&](const QString &prompt) { return asked.contains(prompt); });
}

// By its content, since the copy of a protected template must not be protected.
static bool copy(const QString &source, const QString &target)
{
    QByteArray bytes, present;
    QString error = "Nelze přečíst " + source;
    const bool isRead = ReadFileBytes(source, bytes) == 0;
    if (isRead && FileExists(target) && ReadFileBytes(target, present) == 0 && present == bytes)
        return true;
    if (isRead && writeFileSafely(target, bytes, &error))
        return true;
    reportUnwritten(target, error);
    return false;
}

static void provide(const PosudekData &valuation, const QString &name)
{
    const ExpertText own = readExpertText(valuation, name);
    // An untouched one that is open elsewhere is just being written.
    if (!isUntouched(own) || isToldElsewhere(valuation, name) || CreateFolderPathChecked(valuation.folders.exports) != 0
        || !CanWriteFile(own.path))
        return;
    for (const QString &path : {userFilePath(name), programText(name)})
        if (const ExpertText source = read(path); !source.isMissing) {
            copy(source.path, own.path);
            return;
        }
}

void provideExpertTexts(const PosudekData &valuation)
{
    for (const char *name : allTexts)
        provide(valuation, name);
}

void leaveCopiedClause(const QString &valuationFolder)
{
    if (!read(userFilePath(expertClause)).isMissing)
        QFile::remove(existingPath(valuationFolder + "/EXPORT/" + expertClause));
}

QString provideForEditing(const PosudekData &valuation, const QString &name)
{
    provideExpertTexts(valuation); // whoever writes an answer must not seem to have told there what isn't asked for yet
    const QString path = existingPath(valuation.folders.exports + '/' + name);
    return FileExists(path) || copy(programData("Sablony/_prazdny.docx"), path) ? path : QString();
}
