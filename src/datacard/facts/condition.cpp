#include "datacard/facts/condition.h"

#include "datacard/facts/changes.h"

#include <algorithm>

std::span<const Field> DKarta_TechStav::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_TechStav::StavKod>("StavKod"),
        field<&DKarta_TechStav::Stav>("Stav"),
        field<&DKarta_TechStav::odhadem>("odhadem"),
        field<&DKarta_TechStav::Dokonceni>("Dokonceni"),
        field<&DKarta_TechStav::Dokonceni_odhad>("Dokonceni_odhad"),
        field<&DKarta_TechStav::stari>("stari"),
        field<&DKarta_TechStav::opotrebeni>("opotrebeni"),
        field<&DKarta_TechStav::NedostatkyKod>("NedostatkyKod"),
        field<&DKarta_TechStav::Nedostatky>("Nedostatky"),
        field<&DKarta_TechStav::nedostatky_popis>("nedostatky_popis"),
        field<&DKarta_TechStav::StavKod2>("StavKod2"),
        field<&DKarta_TechStav::Stav2>("Stav2"),
        field<&DKarta_TechStav::Rekonstrukce>("Rekonstrukce"),
        field<&DKarta_TechStav::Rek_rok>("Rek_rok"),
        field<&DKarta_TechStav::Rek_flag>("Rek_flag"),
        field<&DKarta_TechStav::Rekonstrukce2>("Rekonstrukce2"),
        field<&DKarta_TechStav::Rek2_rok>("Rek2_rok"),
        field<&DKarta_TechStav::Rek2_flag>("Rek2_flag"),
    };
    return table;
}

static constexpr IdText states[] = {
    {0, ""},
    {1, "novostavba (do 5 let stáří)"},
    {2, "výborně udržovaná"},
    {3, "dobře udržovaná"},
    {4, "neudržovaná - k částečné rekonstrukci"},
    {5, "k celkové rekonstrukci"},
};
const CodeTable DKarta_TechStav::StavTable = states;

static constexpr IdText defects[] = {{0, ""}, {1, "nevykazuje"}, {2, "vykazuje"}};
const CodeTable DKarta_TechStav::NedostatkyTable = defects;

bool DKarta_TechStav::UpdateStari(const DateDMY &ke_dni)
{
    constexpr double daysOfYear = 365.25;
    quint32 age = 0;
    if (!odhadem)
        age = quint32(std::max(DaysBetween(Dokonceni, ke_dni), 0.0) / daysOfYear);
    else if (Dokonceni_odhad && ke_dni.year >= Dokonceni_odhad)
        age = ke_dni.year - Dokonceni_odhad;
    return Changes().store(stari, age);
}
