// Who works with the program, a firm or a person: reports and messages name him as their author.
#pragma once

#include "valuation/clients.h"

// Whom to turn to in a firm.
struct ContactPerson {
    static constexpr const char *element = "Kontakt";
    static std::span<const Field> fields();

    Text<50> jmeno;
    Text<60> prijmeni;
    Text<20> titulPredJmenem;
    Text<30> titulZaJmenem;
};

struct UserIdentity : Objednatel {
    static constexpr const char *element = "Zpracovatel";
    static std::span<const Field> fields();

    ContactPerson kontakt;

    bool changed = false;
    QString path;

    bool isNaturalPerson() const { return pravni_osoba; }
};

// That of the running program.
extern UserIdentity g_UserIdentity;
