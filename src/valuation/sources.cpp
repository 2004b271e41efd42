#include "valuation/sources.h"

std::span<const Field> PodkladyLV1::fields()
{
    static constexpr Field table[] = {
        field<&PodkladyLV1::KATUZE_KOD>("KATUZE_KOD"),   field<&PodkladyLV1::CISLO_TEL>("CISLO_TEL"),
        field<&PodkladyLV1::podklady>("podklady"),       field<&PodkladyLV1::prilohy>("prilohy"),
        field<&PodkladyLV1::platnost>("platnost"),       field<&PodkladyLV1::filename>("filename", {.fileName = true}),
        field<&PodkladyLV1::filename_LV>("filename_LV"), field<&PodkladyLV1::file_pages>("file_pages"),
        field<&PodkladyLV1::file_size>("file_size"),
    };
    return table;
}

std::span<const Field> ListinyLV1::fields()
{
    static constexpr Field table[] = {
        field<&ListinyLV1::ID>("ID"),
        field<&ListinyLV1::KATUZE_KOD>("KATUZE_KOD"),
        field<&ListinyLV1::CISLO_TEL>("CISLO_TEL"),
        field<&ListinyLV1::Rizeni>("Rizeni"),
        field<&ListinyLV1::Nazev>("Nazev"),
        field<&ListinyLV1::podklady>("podklady"),
        field<&ListinyLV1::prilohy>("prilohy"),
        field<&ListinyLV1::filename>("filename", {.fileName = true}),
        field<&ListinyLV1::filename_LV>("filename_LV"),
        field<&ListinyLV1::file_pages>("file_pages"),
        field<&ListinyLV1::file_size>("file_size"),
        field<&ListinyLV1::hasLeft>("hasLeft", {.optional = true}),
    };
    return table;
}

std::span<const Field> PodkladyDalsi1::fields()
{
    static constexpr Field table[] = {
        field<&PodkladyDalsi1::Nazev>("Nazev"),
        field<&PodkladyDalsi1::podklady>("podklady"),
        field<&PodkladyDalsi1::prilohy>("prilohy"),
        field<&PodkladyDalsi1::vyhotoveny>("vyhotoveny"),
        field<&PodkladyDalsi1::datum>("datum"),
        field<&PodkladyDalsi1::filename>("filename", {.fileName = true}),
        field<&PodkladyDalsi1::filename_LV>("filename_LV"),
        field<&PodkladyDalsi1::file_pages>("file_pages"),
        field<&PodkladyDalsi1::file_size>("file_size"),
    };
    return table;
}

std::span<const Field> Podklady::fields()
{
    static constexpr Field table[] = {
        field<&Podklady::prevzato_dne>("prevzato_dne"),     field<&Podklady::LVSeznam>("LVSeznam"),
        field<&Podklady::ListinySeznam>("ListinySeznam"),   field<&Podklady::Dalsi>("Dalsi"),
        field<&Podklady::verejne_enable>("verejne_enable"), field<&Podklady::verejne>("verejne"),
        field<&Podklady::pravni_enable>("pravni_enable"),   field<&Podklady::pravni>("pravni"),
        field<&Podklady::prilohy_date>("prilohy_date"),     inMemory<&Podklady::changed>(),
    };
    return table;
}

void Podklady::afterRead(XmlNode)
{
    // Files of earlier versions have no such time.
    if (prilohy_date == 0) {
        prilohy_date = quint64(QDateTime::currentSecsSinceEpoch());
        changed = true;
    }
}
