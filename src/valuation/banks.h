// What banks want to know about a valuation and its valuer.
#pragma once

#include "valuation/clients.h"

// The subject of a valuation by the code list of Česká spořitelna.
struct Banka_CS {
    static constexpr const char *element = "Banka_CS";
    static std::span<const Field> fields();

    quint32 PredmetKod = 0;
    Text<64> PredmetText;

    bool changed = false;
};

struct Banka_CS_Cfg {
    static constexpr const char *element = "CS";
    static constexpr int ICO = 45244782;
    static std::span<const Field> fields();

    bool enable = false;
    Text<20> ID; // of the valuer at the bank
    quint32 Odhadce_enable = 0;
    Objednatel Odhadce; // the person who acts as the valuer
};

struct Banka_FIO_Cfg {
    static constexpr const char *element = "FIO";
    static constexpr int ICO = 61858374;
    static std::span<const Field> fields();

    bool enable = false;
};

struct Banky_Cfg {
    static constexpr const char *element = "Banky_Cfg";
    static std::span<const Field> fields();

    Banka_CS_Cfg CS;
    Banka_FIO_Cfg FIO;

    bool changed = false;
    QString path;
};

// Those of the running program.
extern Banky_Cfg g_BankyCfg;
