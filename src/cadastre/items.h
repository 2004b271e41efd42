// The properties that an ownership sheet lists.
#pragma once

#include "cadastre/references.h"

// A protection that lies on a property.
struct KN_OchranaNem {
    static constexpr const char *element = "KN_Ochrana";
    static std::span<const Field> fields();

    quint32 ZPOCHR_KOD = 0;
    Text<61> ZPOCHR_NAZEV;
};

// The part of a parcel that has one soil quality.
struct KN_Bpej {
    quint32 BPEJ_KOD = 0;
    quint32 BPEJ_VYMERA = 0; // m²
};

// What the program notes on an item while a valuation is open. No file holds it.
struct PropertyNotes {
    bool inSubject = false;  // belongs to the valuation subject
    qint32 floodOfLand = -1; // degrees of flood risk, -1 no data
    qint32 floodOfBuilding = -1;
    bool hasSolarData = false; // of the building, with its two review flags
    quint32 solarReviewed = 0;
    quint32 solarUnsuitable = 0;
};

struct KN_Parcela_Ex : KN_ParcelaBase, PropertyNotes {
    static constexpr const char *element = "KN_Parcela_Ex";
    static std::span<const Field> fields();

    std::vector<KN_OchranaNem> Ochrany;
    bool hasBuildingPart = false; // a building is part of the parcel
    KN_StavbaBase SOUCASTI_STAVBA;
    KN_StavbaBase STAVBA_NA_PARCELE; // stands on it without being part of it; there when it exists()
    std::vector<KN_ParcelaBase> STAVBA_NA_VICE_PARCELACH;
    bool buildingOfRight = false; // the building belongs to a building right, recorded on this sheet:
    quint64 rightTelId = 0;
    quint32 rightSheetNumber = 0;
    std::vector<KN_Bpej> BONITY_BPEJ;

    // "St. 45  souč. stavba Lhota, č.p. 12", on demand also with the building that stands on it
    QString FormatText(bool withStandingBuilding) const;
    // "St. 45  souč. č.p. 12", "46  (zahrada)"
    QString FormatShortText() const;
    // "Součástí je stavba: Lhota, č.p. 12, rodinný dům", empty without any building
    QString FormatBuildingPart() const;
};

// A parcel of the simplified register.
struct KN_Parcela_PZE : KN_ParcelaBase, PropertyNotes {
    quint32 KOD_ZDROJE_ZE = 0;
    std::vector<KN_Bpej> BONITY_BPEJ;
};

struct KN_Stavba_Ex : KN_StavbaBase, PropertyNotes {
    static constexpr const char *element = "KN_Stavba_Ex";
    static std::span<const Field> fields();

    std::vector<KN_OchranaNem> Ochrany;
    std::vector<KN_ParcelaBase> ParcelyStavby;

    // "Lhota, č.p. 12  na parcele St. 45, 46/2"
    QString FormatText() const;
    // "č.p. 12  na parc. St. 45, 46/2"
    QString FormatShortText() const;
};

struct KN_Jednotka : PropertyNotes {
    static constexpr const char *element = "KN_jednotka";
    static std::span<const Field> fields();

    quint64 IdKN = 0;
    quint32 TYPJED_KOD = 0;
    quint32 CISLO_JEDNOTKY = 0;
    quint32 CISLO_BUDOVY = 0; // house number
    quint32 ZPVYJE_KOD = 0;
    quint64 TEL_ID = 0;
    quint64 PODIL_CITATEL = 0; // share in the common parts
    quint64 PODIL_JMENOVATEL = 0;
    std::vector<KN_Stavba_Ex> Stavby; // its building
    std::vector<KN_Parcela_Ex> Parcely;
    std::vector<KN_OchranaNem> Ochrany;
    Text<2> PLOMBA_JEDNOTKY;
};

// A building right.
struct KN_PS : PropertyNotes {
    quint64 IdKN = 0;
    QDateTime PLATNOST_DO;
    quint32 UCELY_PRAVA_STAVBY = 0;
    KN_StavbaBase SOUCASTI_STAVBA;          // there when it exists()
    std::vector<KN_StavbaBase> DalsiStavby; // further buildings of the right
    std::vector<KN_ParcelaBase> PARCELY;
    std::vector<KN_OchranaNem> Ochrany;
    Text<2> PLOMBA_PRAVA_STAVBY;

    // "PS k 1201/5,  souč. stavba Lhota, č.p. 88, LV 1520 k.ú. Lhota"
    QString FormatText() const;
    // "PS k 1201/5,  souč. č.p. 88"
    QString FormatShortText(bool withoutPrefix) const;
};
