// The purposes for which a public authority may ask the cadastre. The office's list is fetched at each login and kept
// in the user's own folder for the times without one.
#pragma once

#include "foundation/record.h"

class CUZK_WSDP;

struct WsdpPurpose {
    static constexpr const char *element = "ucel";
    static std::span<const Field> fields();

    quint32 kod = 0;
    QString nazev;
};

// What a choice of purposes offers: an empty entry with the code 0, then the office's. A stored code that isn't among
// them comes last, so that showing it doesn't lose it.
std::vector<WsdpPurpose> wsdpPurposes(quint32 storedCode = 0);

// Replaces the kept list by the office's present one; it stays as it is when none comes.
void fetchWsdpPurposes(CUZK_WSDP &client);
