#include "reports/whole/authornote.h"

#include "documents/package/properties.h"
#include "documents/pdf/pdf.h"
#include "reports/whole/reportwriter.h"

static constexpr char noteName[] = "Zpracovatel";

OwnNotes authorNote(const PosudekHead &head)
{
    ReportAuthor author;
    if (head.banka_ico != Banka_CS_Cfg::ICO)
        author.atBank = {};
    return {{noteName, QString::fromUtf8(ownFileBytes(recordType<ReportAuthor>(), &author, nullptr))}};
}

ReportAuthor authorOfReport(const PosudekData &valuation, const QString &pdf)
{
    const QString document = reportPath(valuation), inDocument = authorOfDocument(document),
                  inPdf = PdfLibraryHolder::authorOf(pdf), names = inPdf.isEmpty() ? inDocument : inPdf;
    ReportAuthor author;
    if (!isByAnother(names, authorOf(*valuation.head)))
        return author;
    XmlDocument note;
    if (names == inDocument && note.parse(ownNotes(document).value(noteName).toUtf8()))
        ReadXml(author, note.root());
    else
        author = {.identity = {{{.spolecnost = names}}}, .atBank = {}};
    author.isAnother = true;
    return author;
}

void leaveFormerExperts(const QString &valuationFolder)
{
    const PosudekHead opinion = {.Odhad_Zp = true};
    const QString path = valuationFolder + "/ZP_Zpracovatele.xml";
    ZP_Zpracovatele team;
    if (!isByAnother(authorOfDocument(valuationFolder + "/EXPORT/Posudek.docx"), authorOf(opinion))
        || loadOwnFile(team, path) != FileOk)
        return;
    const QStringList experts = fellowExperts(opinion, team.Osoby);
    const auto isStranger = [&](const ZP_Osoby &person) {
        const QString name = person.Osoba->trimmed();
        return experts.contains(name) && std::ranges::none_of(g_ZPCfg.Osoby, [&](const ZP_Osoby &known) {
                   return known.Osoba->trimmed() == name;
               });
    };
    if (std::erase_if(team.Osoby, isStranger) != 0)
        saveOwnFile(recordType<ZP_Zpracovatele>(), &team, fileRootOf<ZP_Zpracovatele>(), path);
}
