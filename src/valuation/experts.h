// Experts: the program's own settings for experts' opinions, and who worked on the one of a valuation.
#pragma once

#include "foundation/codetable.h"
#include "valuation/clients.h"

struct ZP_Osoby {
    static constexpr const char *element = "ZP_Osoby";
    static std::span<const Field> fields();

    static const CodeTable ZnalecTable;
    // Offered, any other text is allowed.
    static const CodeTable CinnostTable;

    Text<80> Osoba;
    quint32 Znalec = 0;
    Text<80> Cinnost;
    Text<80> Podpis; // file of the scanned signature in the user's folder
};

// The expert: a subject of the company register of whom neither company nor tax number are kept.
struct ZP_Znalec : AresSubjekt {
    static std::span<const Field> fields();
};

struct UserIdentity;

struct ZP_Cfg {
    enum Capacity : quint32 { SingleExpert, Office, Institute }; // codes of opravneni

    static constexpr const char *element = "ZP_CFG";
    static std::span<const Field> fields();

    static const CodeTable opravneniTable;

    bool enable = false;
    quint32 opravneni = 0;
    bool ZnaleckyDenik = true; // the expert keeps a diary of his own
    ZP_Znalec Znalec;
    std::vector<ZP_Osoby> Osoby;

    bool changed = false;
    QString path;

    // A firm can't be a single expert, so the settings name the person who is.
    bool namesExpert(const UserIdentity &user) const;
    // Whether the scan beside that name is his: a valuation may come from another account, where the same file name
    // belongs to somebody else.
    bool hasSignatureOf(const ZP_Osoby &person) const;
    // The expert himself and his diary stay.
    void Reset();
};

// Those of the running program.
extern ZP_Cfg g_ZPCfg;

struct ZP_Zpracovatele {
    static constexpr const char *element = "ZP_Zpracovatele";
    static std::span<const Field> fields();

    std::vector<ZP_Osoby> Osoby;
    Text<1000> Konzultanti;
    Text<300> Odmena;

    bool changed = false;
};
