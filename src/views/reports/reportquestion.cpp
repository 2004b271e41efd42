#include "views/reports/reportquestion.h"

#include "analysis/analyses.h"
#include "chapters/attachments.h"
#include "datacard/store/cardstore.h"
#include "documents/package/lastwriter.h"
#include "documents/pdf/seal.h"
#include "foundation/files.h"
#include "foundation/user.h"
#include "reports/whole/reportpdf.h"
#include "reports/whole/reportwriter.h"
#include "toolkit/forms/waitcursor.h"

static const QString caption = "Převod do PDF";

// Empty when nothing does.
static QString lossBy(bool writesAnew)
{
    QStringList lost;
    if (writesAnew && isSavedByAnotherProgram(reportPath(g_Posudek)))
        lost += "úpravy dokumentu " + ExtractFileName(reportPath(g_Posudek)) + " z jiného programu";
    for (const QString &pdf : outdatedPdfs(g_Posudek, writesAnew))
        if (isPdfChangedElsewhere(pdf))
            lost += "případný podpis a úpravy v souboru " + ExtractFileName(pdf);
    return lost.isEmpty() ? QString() : "Ztratí se:\r\n  – " + lost.join("\r\n  – ");
}

// What would be printed differently, in a few lines.
static QString differences(const std::optional<QStringList> &chapters)
{
    constexpr qsizetype most = 8;
    if (!chapters)
        return "Výpis je ze starší verze programu, takže nelze zjistit, co se od něj v ocenění změnilo.";
    QStringList shown = chapters->mid(0, most);
    if (chapters->size() > most)
        shown += QString("další kapitoly (%1)").arg(chapters->size() - most);
    return "Od posledního výpisu se změnilo:\r\n  – " + shown.join("\r\n  – ");
}

static ReportUse askAboutPdf(const QString &loss)
{
    const QString question = "PDF je starší než dokument Word nebo než výběr příloh a převede se znovu.\r\n\r\n" + loss
                             + "\r\n\r\nPřevést znovu ?";
    return user::confirmCautiously(question, caption, user::Icon::Warning) ? ReportUse::AsItLies : ReportUse::Left;
}

static ReportUse askToWriteAnew(const QString &why, const QString &loss)
{
    const QString question = why + "\r\n\r\nPosudek se musí vypsat znovu.\r\n\r\n" + loss + "\r\n\r\nVypsat znovu ?";
    return user::confirmCautiously(question, caption, user::Icon::Warning) ? ReportUse::WrittenAnew : ReportUse::Left;
}

static ReportUse askWhatToUse(const QString &why, const QString &lossByWriting, const QString &lossByConverting)
{
    const auto after = [](const QString &loss) { return loss.isEmpty() ? loss : "\r\n" + loss; };
    const user::Message question = {.text = why
                                            + "\r\n\r\nVypsat posudek do Wordu znovu ?"
                                              "\r\n\r\nANO – vypíše se podle dnešních údajů."
                                            + after(lossByWriting) + "\r\n\r\nNE – použije se poslední výpis, jak je."
                                            + after(lossByConverting) + "\r\n\r\nSTORNO – nic se nestane.",
                                    .caption = caption,
                                    .heading = "Posudek nemusí odpovídat dnešním údajům",
                                    .icon = user::Icon::Question,
                                    .buttons = user::Buttons::YesNoCancel,
                                    .proposesNo = !lossByWriting.isEmpty()};
    switch (user::show(question)) {
    case user::Answer::Yes: return ReportUse::WrittenAnew;
    case user::Answer::No: return ReportUse::AsItLies;
    default: return ReportUse::Left;
    }
}

ReportUse chooseUseOfReport(OldReport old)
{
    if (!FileExists(reportPath(g_Posudek))) {
        if (old == OldReport::WriteAnew)
            return ReportUse::WrittenAnew;
        CheckPdfOutputs(g_Posudek, true); // tells it
        return ReportUse::Left;
    }
    std::optional<QStringList> chapters;
    QString lossByWriting, lossByConverting;
    {
        const WaitCursor wait;
        chapters = outdatedChapters(reportOutput(g_Posudek, g_DKarty, g_Analyzy));
        lossByWriting = lossBy(true);
        lossByConverting = lossBy(false);
    }
    if (chapters && old == OldReport::UserDecides)
        chapters->removeAll(missingParts); // the log has told him
    if (chapters && chapters->isEmpty())
        return lossByConverting.isEmpty() ? ReportUse::AsItLies : askAboutPdf(lossByConverting);
    if (old == OldReport::UserDecides)
        return askWhatToUse(differences(chapters), lossByWriting, lossByConverting);
    return lossByWriting.isEmpty() ? ReportUse::WrittenAnew : askToWriteAnew(differences(chapters), lossByWriting);
}

bool maySendToBank(const QString &pdf)
{
    const ReportPdfNames names = GetReportPdfNames(g_Posudek);
    return pdf != names.withAttachments || !isOnlyReportSigned(names)
           || user::confirmCautiously(QString("Podpis nebo úpravy z jiného programu může mít jen soubor %1.\r\n\r\n"
                                              "Banka dostane ocenění s přílohami, tedy %2, a ten podepsaný není."
                                              "\r\n\r\nPokračovat bez podpisu ?")
                                          .arg(ExtractFileName(names.report), ExtractFileName(names.withAttachments)),
                                      "Ocenění pro banku", user::Icon::Warning);
}
