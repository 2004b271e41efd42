// People and companies on an ownership sheet.
#pragma once

#include "foundation/record.h"

struct KN_Adresa {
    quint64 adresni_misto = 0; // 0: there is no address
    Text<49> nazev_ulice;
    quint32 cp_ce = 0; // 1 číslo popisné, 2 číslo evidenční
    quint32 cislo_domovni = 0;
    Text<5> cislo_orientacni;
    Text<49> cast_obce;
    Text<49> obec;
    Text<49> mestska_cast;
    Text<49> mestsky_obvod;
    quint32 psc = 0;
    Text<101> stat;
};

// "Nádražní 12/3, Lhota, 39601 Humpolec"
QString FormatOsobaAddress(const KN_Adresa &address);

// One of a married couple.
struct KN_Manzel {
    quint64 id = 0;
    Text<101> prijmeni;
    Text<101> jmeno;
    Text<36> pred; // titles
    Text<11> za;
    quint32 rc6 = 0;
    Text<5> rc7;
};

struct KN_OsobaBase {
    quint64 id = 0;
    quint32 char_os = 0; // kind: 2 natural person, 11 legal person, 1 married couple ...
    Text<256> nazev;
    quint32 ico = 0;
    quint32 ico_doplnek = 0;
    Text<101> prijmeni;
    Text<101> jmeno;
    Text<36> titul_pred;
    Text<11> titul_za;
    quint32 rc6 = 0; // birth number: its first six digits and the rest
    Text<5> rc7;
    KN_Manzel bsm1, bsm2;
    KN_Adresa adresa[2]; // the second one of the second spouse

    bool isCouple() const { return bsm1.id != 0; }

    enum Identification { NoIds, CompanyId, AllIds }; // AllIds: also birth numbers
    QString FormatText(Identification ids, bool withAddress) const;
};

// A sheet lists those who manage a property beside those who own it, both with their shares: half of a house can belong
// to the state, and the same half to the office that manages it. Whoever counts owners or adds up shares asks owns().
struct KN_Vlastnik : KN_OsobaBase {
    static constexpr quint32 VlastnickePravo = 30;

    quint32 TYP_VZTAHU = 0;
    quint64 citatel = 0; // share, both 0 when none is given
    quint64 jmenovatel = 0;

    // Whether the person owns: a person, a fund, or whoever owns the property that this one belongs to. All others only
    // manage what one of the sheet's owners has.
    bool owns() const;
};

// Appends each person on a line of its own and returns how many there were. Neighbours that are the same person
// count as one.
int FormatJpvOsoby(const std::vector<KN_OsobaBase> &people, QString &text);
