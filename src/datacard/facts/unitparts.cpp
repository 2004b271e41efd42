#include "datacard/facts/unitparts.h"

#include "foundation/rounding.h"

std::span<const Field> DKarta_Jednotka_Popis::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_Jednotka_Popis::Popis>("Popis"),
        field<&DKarta_Jednotka_Popis::podlaziKod>("podlaziKod"),
        field<&DKarta_Jednotka_Popis::dum_np>("dum_np"),
        field<&DKarta_Jednotka_Popis::byt_velikostKod>("byt_velikostKod"),
        field<&DKarta_Jednotka_Popis::byt_velikost>("byt_velikost"),
        field<&DKarta_Jednotka_Popis::vytah>("vytah"),
        field<&DKarta_Jednotka_Popis::okna_s>("okna_s"),
        field<&DKarta_Jednotka_Popis::okna_j>("okna_j"),
        field<&DKarta_Jednotka_Popis::okna_v>("okna_v"),
        field<&DKarta_Jednotka_Popis::okna_z>("okna_z"),
        field<&DKarta_Jednotka_Popis::okna_sz>("okna_sz"),
        field<&DKarta_Jednotka_Popis::okna_sv>("okna_sv"),
        field<&DKarta_Jednotka_Popis::okna_jz>("okna_jz"),
        field<&DKarta_Jednotka_Popis::okna_jv>("okna_jv"),
    };
    return table;
}

std::span<const Field> DKarta_Jedn_Stani::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_Jedn_Stani::used>("used"),
        field<&DKarta_Jedn_Stani::stani>("stani"),
        field<&DKarta_Jedn_Stani::cena>("cena"),
        field<&DKarta_Jedn_Stani::zajisteni>("zajisteni"),
        field<&DKarta_Jedn_Stani::nemovitost>("nemovitost"),
        field<&DKarta_Jedn_Stani::nem_IdKN>("nem_IdKN"),
        field<&DKarta_Jedn_Stani::popis>("popis"),
        field<&DKarta_Jedn_Stani::dokument>("dokument"),
    };
    return table;
}

std::span<const Field> DKarta_Predzahradka::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_Predzahradka::used>("used"),           field<&DKarta_Predzahradka::vymera>("vymera"),
        field<&DKarta_Predzahradka::cena_m2>("cena_m2"),     field<&DKarta_Predzahradka::cena>("cena"),
        field<&DKarta_Predzahradka::zajisteni>("zajisteni"), field<&DKarta_Predzahradka::nemovitost>("nemovitost"),
        field<&DKarta_Predzahradka::nem_IdKN>("nem_IdKN"),   field<&DKarta_Predzahradka::popis>("popis"),
        field<&DKarta_Predzahradka::dokument>("dokument"),
    };
    return table;
}

std::span<const Field> DKarta_Jedn_Prislusenstvi::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_Jedn_Prislusenstvi::Stani_vnitrni>("Stani_vnitrni"),
        field<&DKarta_Jedn_Prislusenstvi::Stani_venkovni>("Stani_venkovni"),
        field<&DKarta_Jedn_Prislusenstvi::Predzahradka>("Predzahradka"),
    };
    return table;
}

void DKarta_Predzahradka::Calculate()
{
    cena = roundHalfUp(vymera * cena_m2);
}

static constexpr IdText sizes[] = {
    {0, ""},        {21, "1 + 0"}, {11, "1 + kk"}, {1, "1 + 1"}, {12, "2 + kk"}, {2, "2 + 1"},
    {13, "3 + kk"}, {3, "3 + 1"},  {14, "4 + kk"}, {4, "4 + 1"}, {15, "5 + kk"}, {5, "5 + 1"},
    {16, "6 + kk"}, {6, "6 + 1"},  {17, "7 + kk"}, {7, "7 + 1"}, {99, "Jiná"},
};
const CodeTable DKarta_Jednotka_Popis::byt_velikostTable = sizes;

static constexpr IdText titlesOfUse[] = {
    {0, ""},        {1, "Prohlášení vlastníka: výhradní právo užívání části společných prostor"},
    {2, "Smlouva"}, {3, "Projekt"},
    {99, "jiné"},
};
const CodeTable DKarta_Jedn_Prislusenstvi::zajisteniTable = titlesOfUse;
