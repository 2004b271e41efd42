// The free searches in the cadastre. Each returns its hits; that there are none, or not all, the user has been told.
// A datumK counts only when it is a past day (isHistoricDay).
#pragma once

#include "cadastre/person.h"
#include "wsdp/orderlists.h"

// ---- parcels, buildings and units; their codes are those of cadastre/codelists.h

struct WsdpParcelQuery {
    quint32 katastrUzemiKod = 0, kmenoveCislo = 0, poddeleni = 0;
    DateDMY datumK;

    // With both numbers of "418/2" or "St. 77"; nothing for any other text.
    static std::optional<WsdpParcelQuery> fromText(const QString &text);
};

struct WsdpBuildingQuery {
    quint32 castObceKod = 0;
    quint32 typStavbyKod = 1; // 1 č.p., 2 č.e.
    quint32 cisloDomovni = 0;
    DateDMY datumK;
};

// One of the simplified register has the zkratka "PZE".
struct WsdpParcel : KN_ParcelaBase {
    KN_StavbaBase stavba;   // that stands on it
    quint64 rightTelId = 0; // the sheet of a building right on it

    WSDP_LV_Item sheet() const;
    // Those of its building right and its building, where they are other ones. What has no house number can be found
    // in no other way.
    std::vector<WSDP_LV_Item> otherSheets() const;
};

struct WsdpBuilding : KN_StavbaBase {
    KN_ParcelaBase parcela;

    WSDP_LV_Item sheet() const;
};

struct WsdpUnit {
    quint64 IdKN = 0, tel_id = 0;
    quint64 cislo = 0; // 1330019 is the unit 19 of the house 133
    quint32 TYPJED_KOD = 0, ZPVYJE_KOD = 0;
    KN_StavbaBase stavba;

    // "133/19"
    QString number() const;
    // The other way, also from plain digits; 0 for anything else.
    static quint64 numberFromText(const QString &text);
    WSDP_LV_Item sheet() const;
};

using CUZK_WSDP_Parcely = std::vector<WsdpParcel>;
using CUZK_WSDP_Stavby = std::vector<WsdpBuilding>;
using CUZK_WSDP_Jednotky = std::vector<WsdpUnit>;

CUZK_WSDP_Parcely findParcels(const WsdpParcelQuery &query);
CUZK_WSDP_Stavby findBuildings(const WsdpBuildingQuery &query);
// All units of the building, unless one is named.
CUZK_WSDP_Jednotky findUnits(const WsdpBuildingQuery &building, quint64 cisloJednotky = 0);

// Puts a hit's sheet on the order list; a free account first learns its number. False when the hit has no sheet or the
// list has it already.
bool addSheetOfHit(WSDP_LV_Item sheet);

// ---- persons

// The first of the three ways that is filled in counts.
struct WsdpPersonQuery {
    quint32 ico = 0;
    QString nazev;

    QString rc;

    QString jmeno, prijmeni;
    DateDMY datumNarozeni;
};

// A married couple is one of its own.
struct WsdpPerson {
    quint64 osId = 0;
    QString name;
    QString identification; // a company's number or the beginning of a birth number
    QString address;

    WSDP_PV_Item overview() const { return {osId, name}; }
};

using CUZK_WSDP_Osoby = std::vector<WsdpPerson>;

CUZK_WSDP_Osoby findPersons(const WsdpPersonQuery &query);

// ---- deeds

// From "V-1234/2020-101", in either case and with any blanks; nothing for any other text.
std::optional<KN_Rizeni> proceedingFromText(const QString &text);
std::vector<WSDP_LIST_Item> findDeeds(const KN_Rizeni &rizeni);
