// The documents that a valuation was made from and those that are appended to it.
#pragma once

#include "foundation/record.h"

#include <ranges>

// What all listed documents have in common: whether they are used, and their PDF.
struct ListedDocument {
    bool podklady = false; // listed among the sources
    bool prilohy = false;  // appended
    Text<256> filename;
    quint32 filename_LV = 0;
    quint32 file_pages = 0;
    quint64 file_size = 0;
};

// An ownership sheet; its file lies in the valuation's folder "LV".
struct PodkladyLV1 : ListedDocument {
    static constexpr const char *element = "PodkladLV";
    static std::span<const Field> fields();

    quint32 KATUZE_KOD = 0;
    quint32 CISLO_TEL = 0;
    Text<20> platnost; // "31.01.2026 12:30:05"
};

// A deed; its file lies in the folder "LISTINY".
struct ListinyLV1 : ListedDocument {
    static constexpr const char *element = "ListinaLV";
    static std::span<const Field> fields();

    quint64 ID = 0;
    quint32 KATUZE_KOD = 0;
    quint32 CISLO_TEL = 0;
    Text<50> Rizeni;
    Text<400> Nazev;
    bool hasLeft = false; // with its sheet; it keeps its ticks for the day the sheet comes back
};

// Any other document; its file lies in the folder "PODKLADY".
struct PodkladyDalsi1 : ListedDocument {
    static constexpr const char *element = "DalsiPodklad";
    static std::span<const Field> fields();

    Text<400> Nazev;
    Text<200> vyhotoveny; // by whom
    Text<20> datum;
};

struct Podklady {
    static constexpr const char *element = "Podklady";
    static std::span<const Field> fields();

    DateDMY prevzato_dne;
    std::vector<PodkladyLV1> LVSeznam;
    std::vector<ListinyLV1> ListinySeznam; // also those of sheets that have left the valuation; see deeds()
    std::vector<PodkladyDalsi1> Dalsi;
    bool verejne_enable = false; // print the text on public documents
    Text<8000> verejne;
    bool pravni_enable = false; // print the text on legal documents
    Text<8000> pravni;
    quint64 prilohy_date = 0; // when the choice of appended documents last changed, in seconds since 1970

    bool changed = false;

    // Those that are shown, printed and appended.
    auto deeds() const
    {
        return ListinySeznam | std::views::filter([](const ListinyLV1 &deed) { return !deed.hasLeft; });
    }

    void afterRead(XmlNode);
};
