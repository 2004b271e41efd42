#include "analysis/comparable.h"

#include "cadastre/registers/territorytables.h"
#include "foundation/geo/projections.h"

#include <cmath>

// ---- prices

using U = PorovnavaciUpr;
const std::array<Coefficient, 7> coefficients = {{
    {"Redukce pramene ceny", &U::K1, &U::K1_popis},
    {"Lokalita", &U::K2, &U::K2_popis},
    {"Velikost objektu", &U::K3, &U::K3_popis},
    {"Provedení a vybavení", &U::K4, &U::K4_popis},
    {"Celkový stav", &U::K5, &U::K5_popis},
    {"Vliv pozemku", &U::K6, &U::K6_popis},
    {"Úvaha zpracovatele ocenění", &U::K7, &U::K7_popis},
}};

void AnalyzaItem::ComputeAdjusted()
{
    if (db.vyber_cena == EnteredPrice::Total)
        db.cena_m2 = db.vymera != 0 ? db.cena / db.vymera : 0;
    else if (db.vyber_cena == EnteredPrice::PerUnit && db.vymera != 0)
        db.cena = db.vymera * db.cena_m2;

    upr.KC = 1;
    for (const Coefficient &coefficient : coefficients)
        if (coefficient.counts(upr))
            upr.KC *= upr.*coefficient.value;
    upr.cena_m2 = upr.KC * db.cena_m2;
}

const Coefficient *AnalyzaItem::emptiedCoefficient() const
{
    const auto isEmptied = [this](const Coefficient &each) { return each.counts(upr) && upr.*each.value == 0; };
    const auto found = std::ranges::find_if(coefficients, isEmptied);
    return found == coefficients.end() ? nullptr : &*found;
}

bool AnalyzaItem::hasEstimatedArea() const
{
    const KN_CenovyUdaj_Nemovitost *unit = hasPriceRecord() ? cu.mainProperty() : nullptr;
    return unit && unit->PlochaJednotky != 0 && unit->PlochaJednotky == db.vymera && !db.vymera_zadana;
}

// ---- categories

void setCategory(PorovnavaciDB &db, const Kategorie &kategorie)
{
    db.kategorie_druh = kategorie.code;
    db.kategorie_vyuziti = kategorie.subcode;
    db.kategorie_jednotka = quint8(kategorie.unit);
    db.kategorie_txt = kategorie.text;
}

void changeCategory(PorovnavaciDB &db, const Kategorie &kategorie)
{
    if (quint8(kategorie.unit) != db.kategorie_jednotka && db.vymera != 0) {
        db.vymera = kategorie.unit == AreaUnit::Pieces ? 1 : 0;
        db.vyber_cena = EnteredPrice::Total; // which stays
    }
    setCategory(db, kategorie);
}

bool isLandCategory(quint32 code)
{
    return code != category::None && (code < category::Residential || code >= category::ResidentialPlot);
}

quint32 categoryOrder(quint32 code)
{
    constexpr quint32 behindBuiltIn = 1000;
    return code != category::None && code <= category::SimplifiedRegister ? code + behindBuiltIn : code;
}

// ---- where it lies

static bool hasPosition(const PorovnavaciDB &db)
{
    return db.POS_lat != 0 && db.POS_lon != 0;
}

// Portals may give no more than the street or the village.
static bool standsForArea(const PorovnavaciDB &db)
{
    return db.BOX_lb_lat != 0;
}

QString FormatLocation(const PorovnavaciDB &db, bool withPosition)
{
    const MunicipalityRow *municipality = OBEC_Table.find(db.obec_kod);
    const DistrictRow *district = municipality ? OKRES_Table.find(municipality->okres) : nullptr;
    const RegionRow *region = district ? KRAJ_Table.find(district->kraj) : nullptr;
    if (!region)
        return {};

    QStringList lines = {region->nazev, district->nazev, municipality->nazev};
    if (const QString part = CASTOBCE_Table.name(db.CastObce); !part.isEmpty() && part != lines.last())
        lines.last() += ", " + part;
    if (const KuRow *territory = KU_Table.find(db.KatuzeKod))
        lines += QString("KÚ: ") + territory->nazev;
    if (withPosition && hasPosition(db))
        lines += QString::asprintf("%sPOS: %.13f, %.13f", standsForArea(db) ? "~" : "", db.POS_lat, db.POS_lon);
    return lines.join("\r\n");
}

double gapBetween(const geo::Box &a, const geo::Box &b)
{
    return std::hypot(std::max({a.min.x - b.max.x, b.min.x - a.max.x, 0.0}),
                      std::max({a.min.y - b.max.y, b.min.y - a.max.y, 0.0}));
}

std::optional<geo::Point> positionOf(const PorovnavaciDB &db)
{
    geo::Point point;
    const bool known = hasPosition(db) && geo::g_MercatorToWgs84.inverse({db.POS_lon, db.POS_lat}, point);
    return known ? std::optional(point) : std::nullopt;
}

static Whereabouts placeOfSale(const KN_CenovyUdaj &sale, double radius)
{
    const KN_CenovyUdaj_Nemovitost *main = sale.mainProperty();
    if (!main)
        return {};
    Whereabouts place;
    for (const KN_CenovyUdaj_Nemovitost &property : sale.Nemovitosti) {
        if (std::hypot(property.DEF_X - main->DEF_X, property.DEF_Y - main->DEF_Y) > radius)
            ++place.leftOut;
        else
            extend(place.box, envelope(property.Poly));
    }
    if (place.box.isEmpty())
        place.box = {main->point(), main->point()};
    return place;
}

static geo::Box placeOfListing(const PorovnavaciDB &db)
{
    const auto onMap = [](double lon, double lat, geo::Point &point) {
        return geo::g_MercatorToWgs84.inverse(geo::Point{lon, lat}, point);
    };
    geo::Box box;
    if (standsForArea(db)) {
        const bool known = onMap(db.BOX_lb_lon, db.BOX_lb_lat, box.min) && onMap(db.BOX_rt_lon, db.BOX_rt_lat, box.max);
        return known ? box : geo::Box();
    }
    if (!onMap(db.POS_lon, db.POS_lat, box.min))
        return {};
    box.max = box.min;
    ExpandBox(box, std::sqrt(std::max(db.pozemek + db.vymera, 0.0)));
    return box;
}

Whereabouts AnalyzaItem::GetBox(double radius) const
{
    if (hasPriceRecord())
        return placeOfSale(cu, radius);
    return {hasPosition(db) ? placeOfListing(db) : geo::Box()};
}

std::optional<geo::Point> AnalyzaItem::position() const
{
    if (!hasPriceRecord())
        return positionOf(db);
    const KN_CenovyUdaj_Nemovitost *main = cu.mainProperty();
    return main && main->DEF_X != 0 ? std::optional(main->point()) : std::nullopt;
}
