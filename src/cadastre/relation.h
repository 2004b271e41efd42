// Legal relations of an ownership sheet, the deeds they rest on, notices and acquisition titles.
#pragma once

#include "cadastre/person.h"
#include "cadastre/references.h"
#include "foundation/propertykey.h"

// A proceeding of the cadastral office.
struct KN_Rizeni {
    Text<4> typriz_kod;
    quint32 poradove_cislo = 0;
    quint32 rok = 0;
    quint32 prares_kod = 0; // workplace

    // "V-435/2010-306"
    QString label() const;
    bool operator==(const KN_Rizeni &) const = default;
};

struct KN_JPV_Listina {
    quint64 LISTIN_ID = 0;
    Text<100> tlist; // kind of deed
    Text<2000> dalsi_udaje;
    Text<100> por_cis_zhot;
    Text<2000> popis;
    Text<200> vystav_txt;
    Text<200> prav_moc_txt;
    Text<200> podani_txt;
    Text<200> vykonatelnost_txt;
    Text<200> podani_z_txt;
    Text<200> zplatneni_txt;
    Text<200> prares_nazev; // workplace that archives it
    KN_Rizeni IDENT_RIZENI;

    bool inStore = false;        // its file lies in the valuation's deed folder
    bool hasPriceRecord = false; // a recorded sale of its proceeding is known

    // Appends the deed's description.
    void FormatText(QString &text) const;
};

// Whom and what a relation is in favour of, or burdens.
struct KN_JPV_Strana {
    std::vector<KN_OsobaBase> Osoby;
    std::vector<KN_ParcelaBase> Parcely;
    std::vector<KN_Stavba_JPV> Stavby;
    std::vector<KN_JednotkaJPV> Jednotky;
    std::vector<KN_PSBase> PravaStavby;

    // Its persons, then its properties, each kind from a new line on.
    QString FormatText(bool withBuildingRights = true) const;
};

struct KN_JPV {
    quint64 HJPV_ID = 0;
    quint64 NADRIZ_HJPV_ID = 0; // superior relation, 0 none
    quint32 TYP_PRAVNIHO_VZTAHU = 0;
    Text<4001> POPIS_PRAVNIHO_VZTAHU;
    QDateTime PORADI_K; // fixes the relation's rank
    Text<256> text_o_prednostnim_poradi;
    std::vector<KN_JPV_Listina> JPV_LISTINY;
    KN_JPV_Strana Opravneni;
    KN_JPV_Strana Povinni;

    // Worked out while a valuation is open.
    quint32 category = 0;
    bool concernsOwners = false;  // the valued owners
    bool concernsSubject = false; // the valuation subject

    // Whether the two rest on other deeds or name other persons or properties.
    bool DiffersFrom(const KN_JPV &other) const;
    bool ListinyDiffer(const KN_JPV &other) const;
};

// A pending proceeding and the properties that it concerns.
struct KN_Upozorneni_Rizeni {
    QDateTime DATUM_PODANI;
    KN_Rizeni IDENT_RIZENI;
    std::vector<KN_ParcelaBase> Parcely;
    std::vector<KN_StavbaBase> Stavby;
    std::vector<KN_JednotkaJPV> Jednotky;
    std::vector<KN_PSBase> PravaStavby;
};

// Whether a side of a relation, or a proceeding, names the property.
bool namesProperty(const KN_JPV_Strana &side, PropertyKind kind, quint64 IdKN);
bool namesProperty(const KN_Upozorneni_Rizeni &proceeding, PropertyKind kind, quint64 IdKN);

struct KN_Upozorneni {
    Text<100> NAZEV;
    std::vector<KN_Upozorneni_Rizeni> SEZNAM_RIZENI;

    bool concernsSubject = false;
};

// An acquisition title.
struct KN_Nabyvaci {
    KN_JPV_Listina Listina;
    std::vector<KN_OsobaBase> NT_PRO; // who acquired by it

    bool concernsOwners = false;
};
