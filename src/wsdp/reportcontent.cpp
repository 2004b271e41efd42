#include "wsdp/reportcontent.h"

#include "cadastre/officefiles.h"
#include "foundation/number.h"
#include "foundation/zip.h"

#include <algorithm>

static WsdpSubject ofSheet(XmlNode root, const WsdpSubject &ordered)
{
    KN_LV header;
    readExtractHeader(root, header);
    if (!header.KU_Kod || !header.LV_Cislo)
        return {};
    return {.kind = WsdpKind::Sheet,
            .id = header.Tel_ID ? header.Tel_ID : ordered.id,
            .KU_Kod = header.KU_Kod,
            .LV_Cislo = header.LV_Cislo,
            .datumK = ordered.datumK};
}

static WsdpSubject ofOverview(XmlNode root, const WsdpSubject &ordered)
{
    if (ordered.kind == WsdpKind::Overview)
        return ordered;
    return {.kind = WsdpKind::Overview, .id = uint64FromXml(root.at("OPRAV_SUBJEKT|OPSUB_NAZEV").raw("id"))};
}

// One entry of an archive of prices.
static WsdpSubject ofMonth(const QByteArray &entry)
{
    XmlDocument document;
    document.parse(entry);
    const auto number = [&document](const char *name) { return uintFromXml(document.root().attribute(name)); };
    const quint32 territory = number("katuze_kod_cu"), year = number("rok"), month = number("mesic");
    if (!territory || !QDate::isValid(int(year), int(month), 1))
        return {};
    return {.kind = WsdpKind::Prices, .KU_Kod = territory, .rok = year, .mesicOd = month, .mesicDo = month};
}

// The name of the archive says which months need not be bought again, so it keeps those without any entry.
static WsdpSubject ofPrices(const QByteArray &content, const WsdpSubject &ordered)
{
    ZipReader archive;
    WsdpSubject all;
    if (!archive.parse(content))
        return all;
    for (qsizetype entry = 0; entry < archive.names().size(); ++entry) {
        if (!archive.names()[entry].endsWith(".xml", Qt::CaseInsensitive))
            continue;
        const WsdpSubject month = ofMonth(archive.read(entry).value_or(QByteArray()));
        if (all.kind == WsdpKind::Other)
            all = month.overlaps(ordered) ? ordered : month;
        if (month.kind == WsdpKind::Other || month.KU_Kod != all.KU_Kod || month.rok != all.rok)
            return {};
        all.mesicOd = std::min(all.mesicOd, month.mesicOd);
        all.mesicDo = std::max(all.mesicDo, month.mesicDo);
    }
    return all;
}

WsdpSubject subjectOfContent(const QByteArray &content, const WsdpSubject &ordered)
{
    if (content.startsWith("%PDF-"))
        return ordered.kind == WsdpKind::SheetPdf || ordered.kind == WsdpKind::Deed ? ordered : WsdpSubject();
    if (content.startsWith("PK"))
        return ofPrices(content, ordered);
    XmlDocument document;
    document.parse(content);
    if (document.root().is(extractRoot))
        return ofSheet(document.root(), ordered);
    if (document.root().is(overviewRoot))
        return ofOverview(document.root(), ordered);
    return {};
}
