// What a report is about. It is kept in order records, so it holds nobody's birth number.
#pragma once

#include "cadastre/relation.h"

// The numbers stand in order records.
enum class WsdpKind : quint32 { Other = 0, Sheet = 1, SheetPdf = 2, Overview = 3, Prices = 4, Deed = 5 };

struct WsdpSubject {
    static constexpr const char *element = "Subject";
    static std::span<const Field> fields();

    WsdpKind kind = WsdpKind::Other;
    quint64 id = 0;       // of the sheet, the person or the deed; a sheet may be known by its number alone
    quint32 KU_Kod = 0;   // of a sheet or of prices
    quint32 LV_Cislo = 0; // 0 when the sheet is known by its id alone
    quint32 rok = 0, mesicOd = 0, mesicDo = 0;
    KN_Rizeni rizeni; // of a deed
    QString name;     // the person's, the deed's, or that of the property by which a sheet was found
    DateDMY datumK;   // not set: the present state

    // Whether buying both would pay for something twice.
    bool overlaps(const WsdpSubject &other) const;
    // "LV 352 k.ú. Jáma (PDF) k 1.3.2020"
    QString FormatText() const;
};
