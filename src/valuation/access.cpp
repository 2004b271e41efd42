#include "valuation/access.h"

#include "cadastre/registers/territorytables.h"

#include <algorithm>
#include <atomic>

std::span<const Field> PristupParcela::fields()
{
    static constexpr Field table[] = {
        inherits<PristupParcela, CUZK_RUIAN_Parcela>(),
        field<&PristupParcela::is_riziko>("is_riziko"),
        field<&PristupParcela::vlastnik>("vlastnik"),
        field<&PristupParcela::vecne_bremeno>("vecne_bremeno"),
        field<&PristupParcela::verdict>("riziko_rucne", {.optional = true}),
        field<&PristupParcela::judgedEasement>("riziko_rucne_vb", {.optional = true}),
        field<&PristupParcela::valued>("v_predmetu", {.optional = true}),
        inMemory<&PristupParcela::locked>(),
        inMemory<&PristupParcela::publicOwner>(),
    };
    return table;
}

std::span<const Field> Pristup::fields()
{
    static constexpr Field table[] = {
        field<&Pristup::nazev>("nazev"),
        field<&Pristup::KU1>("KU1"),
        field<&Pristup::KU2>("KU2"),
        field<&Pristup::Parcely>("Parcely"),
        field<&Pristup::zpevnena>("zpevnena"),
        field<&Pristup::povrch>("povrch"),
        field<&Pristup::zavady_kod>("zavady_kod"),
        field<&Pristup::zavady_txt>("zavady_txt"),
        field<&Pristup::zavada>("zavada"),
        field<&Pristup::komentar>("komentar"),
        field<&Pristup::is_riziko>("is_riziko"),
        field<&Pristup::r_text>("r_text"),
        field<&Pristup::is_podminka>("is_podminka"),
        field<&Pristup::p_text>("p_text"),
        field<&Pristup::hadCondition>("podminka_drive"),
        field<&Pristup::map1>("map1"),
        field<&Pristup::map2>("map2"),
        field<&Pristup::auto_box>("auto_box"),
        field<&Pristup::is_user_box>("is_user_box"),
        field<&Pristup::user_box>("user_box"),
        inMemory<&Pristup::id>(),
    };
    return table;
}

std::span<const Field> Pristupy::fields()
{
    static constexpr Field table[] = {
        field<&Pristupy::list>("Pristupy"),
        inMemory<&Pristupy::changed>(),
    };
    return table;
}

QString Pristup::FormatCaption(quint32 number) const
{
    QStringList territories;
    for (const quint32 ku : {KU1, KU2})
        if (ku != 0)
            territories += KU_Table.name(ku);
    return (number != 0 ? QString("(%1) ").arg(number) : QString()) + nazev
           + (territories.isEmpty() ? QString() : " (" + territories.join(", ") + ')');
}

bool Pristup::UpdateRiskFlag()
{
    const bool risk = std::any_of(Parcely.begin(), Parcely.end(), [](const PristupParcela &parcel) {
        return parcel.is_riziko == PristupParcela::IsRisk;
    });
    const bool hasCondition = is_podminka || hadCondition;
    const bool changed = risk != (is_riziko != 0) || (is_podminka != 0) != (risk && hasCondition);
    is_riziko = risk;
    is_podminka = risk && hasCondition;
    hadCondition = !risk && hasCondition;
    return changed;
}

quint64 Pristup::newId()
{
    static std::atomic<quint64> last = 0;
    return ++last;
}

Pristup *Pristupy::find(quint64 id)
{
    const quint32 number = numberOf(id);
    return number ? &list[number - 1] : nullptr;
}

quint32 Pristupy::numberOf(quint64 id) const
{
    const auto route = std::ranges::find(list, id, &Pristup::id);
    return route == list.end() ? 0 : quint32(route - list.begin()) + 1;
}

// ---- code tables

static constexpr IdText surfaces[] = {
    {0, ""},          {1, "štěrkový"}, {2, "betonové silniční panely"},
    {3, "asfaltový"}, {4, "betonový"}, {5, "zámková dlažba"},
    {6, "dlažba"},
};
const CodeTable Pristup::povrchTable = surfaces;

static constexpr IdText states[] = {{0, ""}, {1, "nevykazuje"}, {2, "vykazuje"}};
const CodeTable Pristup::zavadyTable = states;

static constexpr IdText defects[] = {
    {0, ""},
    {1, "omezený příjezd"},
    {2, "omezený průjezd"},
    {3, "ztížené podmínky v zimním období"},
    {4, "příjezd přes vodní tok"},
};
const CodeTable Pristup::zavadaTable = defects;

static constexpr IdText mainMaps[] = {
    {99, "-- bez mapy--"},
    {0, "bez podkladu (jen hranice a popis parcel)"},
    {1, "OSM mapa"},
    {2, "ČÚZK základní mapa"},
};
const CodeTable Pristup::map1Table = mainMaps;

static constexpr IdText detailMaps[] = {{99, "-- bez mapy--"}, {3, "ORTOFOTO mapa"}};
const CodeTable Pristup::map2Table = detailMaps;
