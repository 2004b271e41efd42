#include "wsdp/holdings.h"

#include "foundation/files.h"
#include "foundation/number.h"
#include "pricedata/cache.h"
#include "wsdp/report.h"

#include <QDirIterator>

#include <algorithm>

WsdpHoldings::WsdpHoldings(const WsdpAccount &account)
    : account(account)
{
    refresh();
}

// On a shared disk hundreds of records take longer to read than to list, and few of them change.
void WsdpHoldings::refresh()
{
    std::map<quint64, Entry> before = std::exchange(entries, {});
    const QString folder = storage.folder(WsdpKind::Other);
    if (folder.isEmpty())
        return;
    for (QDirIterator names(folder, QDir::Files); names.hasNext();) {
        const QFileInfo file = names.nextFileInfo();
        const quint64 id = file.fileName().toULongLong();
        if (!id)
            continue;
        Entry &entry = entries[id] = std::move(before[id]);
        if (entry.record && entry.written == file.lastModified() && entry.size == file.size())
            continue;
        entry = {file.lastModified(), file.size(), WsdpOrderRecord::load(storage, id)};
    }
}

WsdpReports WsdpHoldings::listReports(CUZK_WSDP &client)
{
    WsdpReports listed = seznamSestav(client);
    std::set<quint64> gone; // of an account whose list is always cut, which never tells by itself
    if (listed.verdict.isPartial && !listed.verdict.failed()) {
        for (const auto &[id, entry] : entries) {
            if (!entry.record || entry.record->user != account.user || listed.find(id)
                || !entry.record->savedPath().isEmpty())
                continue;
            const WsdpReports one = seznamSestav(client, id);
            listed.reports.insert(listed.reports.end(), one.reports.begin(), one.reports.end());
            if (one.verdict.outcome == WsdpVerdict::Gone || (one.isWhole && one.reports.empty()))
                gone.insert(id);
            if (one.verdict.stopsBatch())
                break;
        }
        listed.verdict.text =
            "Služba nevypsala všechny sestavy účtu. Co jste objednali a ještě nestáhli, v seznamu je.";
    }
    compareWith(listed, gone);
    return listed;
}

void WsdpHoldings::compareWith(const WsdpReports &listed, const std::set<quint64> &gone)
{
    for (auto &[id, entry] : entries) {
        std::optional<WsdpOrderRecord> &record = entry.record;
        if (!record || record->user != account.user)
            continue;
        const WsdpReport *report = listed.find(id);
        const bool isGone = !report && (listed.isWhole || gone.contains(id)) && record->isBegunButUnsaved();
        const bool failed = report && report->state == WsdpReport::Dead;
        if (report ? failed == record->failed : !isGone)
            continue;
        record = WsdpOrderRecord::load(storage, id); // a colleague may have saved its file meanwhile
        if (!record)
            continue;
        if (!isGone) {
            record->failed = failed;
            record->saveQuietly();
        } else if (record->isBegunButUnsaved()) {
            record->remove();
            record.reset();
        }
    }
}

const WsdpOrderRecord *WsdpHoldings::find(quint64 report) const
{
    const auto found = entries.find(report);
    return found != entries.end() && found->second.record ? &*found->second.record : nullptr;
}

QString WsdpHoldings::stateOf(const WsdpOrderRecord &record) const
{
    const QString report = QString(" (sestava %1)").arg(record.id);
    const bool isOwn = record.isOwn(account);
    if (!record.savedPath().isEmpty())
        return "již máte" + (isOwn ? "" : " od " + record.person) + report;
    if (record.fetchBegun)
        return (isOwn ? "možná již zaplaceno, stáhněte ji ze seznamu" : "možná již má zaplaceno " + record.person)
               + report;
    return (isOwn ? "již objednáno" : "již má objednáno " + record.person) + report;
}

// A colleague may never fetch what he once began to buy. What changes is worth its price anew by then.
bool WsdpHoldings::isForgotten(const WsdpOrderRecord &record) const
{
    constexpr int days = 7;
    return record.user != account.user && record.changes() && DaysFromToday(record.orderedOn) > days;
}

QStringList WsdpHoldings::whyNotOrder(const WsdpSubject &subject) const
{
    QStringList reasons;
    bool isFileKnown = false;
    const QString file = fileOf(subject);
    for (const auto &[id, entry] : entries)
        if (entry.record && !entry.record->failed && entry.record->subject.overlaps(subject)
            && !isForgotten(*entry.record)) {
            reasons += stateOf(*entry.record);
            isFileKnown |= entry.record->savedName == file;
        }
    if (!file.isEmpty() && !isFileKnown)
        reasons += "již máte (" + file + ')';
    return reasons;
}

std::optional<WsdpOrderRecord> WsdpHoldings::otherOf(const WsdpOrderRecord &report) const
{
    for (const auto &[id, entry] : entries) {
        if (!entry.record || id == report.id || !entry.record->subject.overlaps(report.subject))
            continue;
        // A shared disk may be late in listing a change, but not in reading it.
        const auto other = WsdpOrderRecord::load(storage, id);
        if (!other || other->failed)
            continue;
        const bool isHad = other->fetchBegun || !other->savedPath().isEmpty();
        const bool isReplacement = id > report.id && other->isRepeat && other->person == report.person;
        const bool isKnown = id < report.id && report.isRepeat;
        // Who has begun to buy goes on. Otherwise each of two would wait for the other one after a crash.
        const bool isFirst = id < report.id && !report.fetchBegun;
        if (isReplacement || (other->isSameIssue(report) && !isKnown && (isHad || isFirst)))
            return other;
    }
    return {};
}

static bool mayBeOneSheet(const WsdpSubject &a, const WsdpSubject &b)
{
    const bool isSamePlace = !a.KU_Kod || !b.KU_Kod || a.KU_Kod == b.KU_Kod;
    return a.kind == WsdpKind::Sheet && b.kind == a.kind && a.datumK == b.datumK && isSamePlace && !(a.id && b.id)
           && !(a.LV_Cislo && b.LV_Cislo);
}

bool WsdpHoldings::mayBeArriving(const WsdpOrderRecord &report) const
{
    constexpr int longestSeconds = 60; // after which that program has ended, or has no connection
    const auto own = entries.find(report.id);
    return own != entries.end() && std::ranges::any_of(entries, [&](const auto &each) {
               const auto &[id, entry] = each;
               const auto &other = entry.record;
               const QDateTime &since = entry.written, &ownSince = own->second.written;
               return other && other->person != report.person && other->fetchBegun
                      && (other->savedName.isEmpty() || other->isUnsorted) && other->orderedOn == report.orderedOn
                      && mayBeOneSheet(other->subject, report.subject)
                      && std::pair(since, id) < std::pair(ownSince, report.id)
                      && since.secsTo(ownSince) < longestSeconds;
           });
}

const WsdpOrderRecord *WsdpHoldings::sheetWithoutPdf(const WsdpSubject &sheet) const
{
    const auto hasPdf = [this](quint64 id) {
        return std::ranges::any_of(entries, [id](const auto &each) {
            const auto &pdf = each.second.record;
            return pdf && pdf->subject.kind == WsdpKind::SheetPdf && pdf->partner == id && !pdf->failed;
        });
    };
    for (const auto &[id, entry] : entries)
        if (const auto &record = entry.record;
            record && !record->failed && record->subject.overlaps(sheet) && record->orderedOn == DateDMY::today()
            && (record->isOwn(account) || !record->savedPath().isEmpty()) && !hasPdf(id))
            return &*record;
    return nullptr;
}

// ---- files

// Of the kind Other when the name tells nothing.
static WsdpSubject subjectOfFileName(WsdpKind kind, const QString &name)
{
    if (kind == WsdpKind::Deed)
        return {.kind = kind, .id = uint64FromXml(name.toLatin1().constData())};
    const auto months = monthsOfArchive(name);
    if (!months)
        return {};
    return {.kind = kind,
            .KU_Kod = months->KU,
            .rok = months->year,
            .mesicOd = months->firstMonth,
            .mesicDo = months->lastMonth};
}

// Only of what never changes: a newer extract of a sheet is worth its price.
QString WsdpHoldings::fileOf(const WsdpSubject &subject) const
{
    if (subject.kind != WsdpKind::Deed && subject.kind != WsdpKind::Prices)
        return {};
    const std::vector<SavedFile> &all = filesOf(subject.kind);
    const auto found = std::ranges::find_if(all, [&](const SavedFile &file) { return file.subject.overlaps(subject); });
    return found == all.end() ? QString() : found->name;
}

const std::vector<WsdpHoldings::SavedFile> &WsdpHoldings::filesOf(WsdpKind kind) const
{
    const auto [listed, isNew] = files.try_emplace(kind);
    if (isNew)
        WalkFolderMatching(storage.folder(kind), kind == WsdpKind::Deed ? "*.pdf" : "*.zip",
                           [&, &all = listed->second](const QString &name, const QString &) {
                               all.push_back({subjectOfFileName(kind, name), name});
                           });
    return listed->second;
}
