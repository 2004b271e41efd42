#include "chapters/access.h"
#include "server/bank/condition.h"
#include "server/bank/energy.h"
#include "server/bank/sections.h"
#include "valuation/access.h"
#include "valuation/locality.h"

static void writeSurroundings(XmlNode node, const Mistopis &locality)
{
    if (locality.Vyuziti != 0) // the bank knows the uses as bits
        node.add("VyuzitiNemovitosti", QString::number(quint64(1) << locality.Vyuziti));
    node.add("PolohaVObci", QString::number(locality.PolohaVObci));
    node.add("OkoliNemovitosti", QString::number(locality.OkoliNemovitosti));
    node.add("DopravniDostupnost", QString::number(locality.DopravniDostupnost >> 1));
}

static void writeUnit(XmlNode node, const DKartaJednotka &unit)
{
    bank::writeUnitReconstruction(node, unit.TechStav);
    bank::addUnlessZero(node, "PocetPodlazi", unit.Jednotka_Popis.dum_np);
    bank::addUnlessZero(node, "PocetBytovychJednotek", unit.stavbaRUIAN.Bytu);
}

static quint32 connections(const BankSource &source)
{
    enum { Always = 1, Water = 2, Sewer = 4, Gas = 8, PavedAccess = 32 };
    constexpr quint32 connected = 1;
    quint32 bits = Always;
    if (const auto *building = source.mainPart<CUZK_RUIAN_Stavba>()) {
        bits |= building->Voda == connected ? Water : 0;
        bits |= building->Kanal == connected ? Sewer : 0;
        bits |= building->Plyn == connected ? Gas : 0;
    }
    const std::vector<Pristup> &routes = source.valuation.pristupy->list;
    const bool isPaved = !routes.empty() && routes.front().zpevnena == 1 && isRoadKnown(routes.front());
    return bits | (isPaved ? PavedAccess : 0);
}

// ---- access

// No file holds it, and the list of parcels works it out only for the route that it shows.
static bool isPublic(PristupParcela parcel)
{
    EvaluateRisk(parcel);
    return parcel.publicOwner;
}

static quint32 accessRights(const std::vector<Pristup> &routes)
{
    enum { PublicOwner = 1, Easement = 4, Risk = 16 };
    quint32 bits = 0;
    for (const Pristup &route : routes) {
        bits |= route.is_riziko ? Risk : 0;
        for (const PristupParcela &parcel : route.Parcely)
            bits |= (isPublic(parcel) ? PublicOwner : 0) | (parcel.vecne_bremeno.isEmpty() ? 0 : Easement);
    }
    return bits;
}

static void writeAccess(XmlNode node, const std::vector<Pristup> &routes)
{
    node.add("PristupKPozemku", QString::number(accessRights(routes)));
    for (const Pristup &route : routes)
        for (const PristupParcela &parcel : route.Parcely) {
            XmlNode element = bank::childOf(node, "PristupovePozemky").add("PristupovyPozemek");
            element.add("ParcelniCislo", parcel.number());
            element.add("VlastnikPozemku", parcel.vlastnik);
        }
}

void writeFindings(XmlNode document, const BankSource &source)
{
    const Mistopis &locality = *source.valuation.mistopis;
    const auto *state = source.mainPart<DKarta_TechStav>();
    XmlNode node = document.add("Nalez");
    node.add("Mistopis", locality.char_obce);
    node.add("CelkovyPopis", locality.popis);
    if (state)
        bank::writeYearOfCompletion(node, *state);
    writeSurroundings(node, locality);
    if (const auto *energy = source.mainPart<DKarta_PENB>())
        bank::writeCertificate(node, *energy);
    if (state)
        bank::writeCondition(node, *state);
    if (const auto *unit = source.mainCard ? source.mainCard->as<DKartaJednotka>() : nullptr)
        writeUnit(node, *unit);
    node.add("NapojeniNaSite", QString::number(connections(source)));
    writeAccess(node, source.valuation.pristupy->list);
}
