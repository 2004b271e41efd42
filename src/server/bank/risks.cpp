#include "valuation/risks.h"
#include "foundation/geo/projections.h"
#include "server/bank/sections.h"
#include "valuation/access.h"
#include "valuation/head.h"

void writePosition(XmlNode document, const BankSource &source)
{
    const Adresa &address = source.valuation.head->adresa;
    geo::Point position;
    geo::g_MercatorToWgs84.forward(geo::Point{address.POS_X, address.POS_Y}, position);
    XmlNode node = document.add("Poloha");
    node.add("GPSLat", bank::degrees(position.y));
    node.add("GPSLon", bank::degrees(position.x));
    bank::addUnlessZero(node, "AdresniMisto", address.AdresniMistoKod);
}

// The lists keep what was written on rights and properties that have gone meanwhile.
static bool isRisk(const Riziko &item)
{
    return item.applies && item.is_riziko == Riziko::Risk;
}

static bool isEasementAtRisk(const Rizika_LVC &right)
{
    const auto isEasement = [](const QString &type) { return type.startsWith("Věcné břemeno"); };
    return isRisk(right) && std::ranges::any_of(right.FormatRightTypes(), isEasement);
}

static void addLegalState(XmlNode risks, const char *id, const char *name)
{
    XmlNode state = bank::childOf(risks, "PravniStav").add("PS");
    state.add("Id", id);
    state.add("NazevRizika", name);
    state.add("Riziko", "1");
}

void writeRisks(XmlNode document, const BankSource &source)
{
    enum { Flood = 1, Access = 4, Easement = 8, NotInCadastre = 16, ForeignLand = 1024 };
    const Rizika &risks = *source.valuation.rizika;
    const bool isUnregistered = risks.HasOstatniRiziko1();
    const bool isOnForeignLand = std::ranges::any_of(risks.rizika_KN, isRisk);

    quint32 bits = std::ranges::any_of(risks.rizika_zaplavy, isRisk) ? Flood : 0;
    bits |= std::ranges::any_of(source.valuation.pristupy->list, &Pristup::is_riziko) ? Access : 0;
    bits |= std::ranges::any_of(risks.rizika_LVC, isEasementAtRisk) ? Easement : 0;
    bits |= (isUnregistered ? NotInCadastre : 0) | (isOnForeignLand ? ForeignLand : 0);

    XmlNode node = document.add("Rizika");
    node.add("RizikaExport", QString::number(bits));
    node.add("RatingRizika", QString::number(risks.rating));
    if (isUnregistered)
        addLegalState(node, "0", "Nemovitost není řádně zapsána v katastru nemovitostí");
    if (isOnForeignLand)
        addLegalState(node, "6", "Stavba na cizím pozemku");
}
