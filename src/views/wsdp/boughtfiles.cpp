#include "views/wsdp/boughtfiles.h"

#include "foundation/files.h"
#include "foundation/notices.h"
#include "foundation/user.h"
#include "valuation/open/deeds.h"
#include "valuation/open/openvaluation.h"
#include "views/valuation/sheetcommands.h"
#include "wsdp/purchase.h"

#include <QDir>

// A sheet brings its PDF along, but the PDF is signed and may be finished only when the sheet is in the valuation.
static void addLatePdfs(const QStringList &paths)
{
    for (const QString &path : paths)
        for (const auto &sheet : g_Posudek.sheets->items)
            if (const QString name = ExtractFileName(path);
                pdfCompanion(sheet->fileName) == name
                && CopyFileChecked(path, g_Posudek.folders.lv + '/' + name, false)) {
                sheet->hasPdf = true;
                notices::post(Notice::PropertyListChanged); // for the list of sources
            }
}

static bool wantsOverview(const QString &path)
{
    constexpr const char *caption = "Přehledy vlastnictví";
    constexpr std::size_t mostNamed = 20;
    LoadedSheets scratch;
    QString error;
    if (!scratch.LoadPV(scratch.list.LV.emplace_back(), path, error)) {
        user::error(QDir::toNativeSeparators(path) + "\r\n\r\n" + error, caption);
        return false;
    }
    QString sheets;
    for (const auto &sheet : std::span(scratch.items).first(std::min(mostNamed, scratch.items.size())))
        sheets += QString("  LV %1").arg(sheet->LV_Cislo) + territoryPart(sheet->KU_Kod) + "\r\n";
    if (scratch.items.size() > mostNamed)
        sheets += "...\r\n";
    return user::confirm(QString("Přehled %1 obsahuje listy vlastnictví:  %2\r\n\r\n%3\r\nPřidat do posudku ?")
                             .arg(ExtractFileName(path), QString::number(scratch.items.size()), sheets),
                         caption);
}

static void offerOverviews(QStringList paths)
{
    paths.removeIf(std::not_fn(wantsOverview));
    if (!paths.isEmpty())
        AddPVFilesToPosudek(paths);
}

static void offerDeeds(const QStringList &paths)
{
    QString names;
    for (const QString &path : paths)
        names += "  " + ExtractFileName(path) + "\r\n";
    if (!user::confirm(QString("Staženo listin:  %1\r\nPřidat do posudku ?\r\n\r\n%2").arg(paths.size()).arg(names),
                       "Listiny"))
        return;
    g_Posudek.CopyFilesToListiny(paths);
    g_Posudek.sheets->listiny.Scan(true);
    MarkDeedsInListiny(*g_Posudek.sheets);
    notices::send(Notice::LegalRelationsChanged);
}

void takeBoughtFiles(const WsdpPurchased &bought)
{
    if (bought.has(WsdpKind::Deed))
        for (ListinyStore *store : {&g_Listiny, &g_ListinyNaZkousku})
            store->Scan(true);
    if (!g_Posudek.isOpen())
        return;
    addLatePdfs(bought.paths(WsdpKind::SheetPdf));
    if (bought.has(WsdpKind::Sheet) && checkTakesSheets())
        AddLVFilesToPosudek(bought.paths(WsdpKind::Sheet));
    if (bought.has(WsdpKind::Overview) && checkTakesOverviews())
        offerOverviews(bought.paths(WsdpKind::Overview));
    if (bought.has(WsdpKind::Deed))
        offerDeeds(bought.paths(WsdpKind::Deed));
}
