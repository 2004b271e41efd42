#include "cadastre/territory/ruianarea.h"

#include "cadastre/territory/ruiancache.h"

#include <algorithm>
#include <cmath>
#include <future>
#include <limits>

// ---- reading

// An outline that the file has but the record could not take.
template <class Shape> static bool isShapeDamaged(const Shape &shape, XmlNode node)
{
    Shape again;
    const char *text = node.raw("Poly");
    return isEmpty(shape) && *text && !geo::readWkt(text, again);
}

static bool readWhole(CUZK_RUIAN_Boundary &boundary, XmlNode node)
{
    ReadXml(boundary, node);
    return true;
}

static bool readWhole(CUZK_RUIAN_KU &area, XmlNode node)
{
    ReadXml(area, node);
    return !isShapeDamaged(area.Poly, node);
}

// Parcels and buildings: every one has a definition point.
template <class R> static bool readWhole(R &record, XmlNode node)
{
    record.Pos.x = std::numeric_limits<double>::quiet_NaN();
    ReadXml(record, node);
    return !std::isnan(record.Pos.x) && !isShapeDamaged(record.Poly, node);
}

template <class R> static RuianResult readList(const QString &path, const char *tag, std::vector<R> &records)
{
    XmlDocument document;
    if (const RuianResult result = loadRuianFile(document, path); result != RuianLoaded)
        return result;
    const XmlNode list = document.root().child(tag);
    records.reserve(std::size_t(list.childCount()));
    for (XmlNode node : list.children())
        if (node.is(R::element) && !readWhole(records.emplace_back(), node))
            return RuianDamaged;
    return RuianLoaded;
}

static RuianResult readOutline(const QString &path, CUZK_RUIAN_KU &area)
{
    XmlDocument document;
    const RuianResult result = loadRuianFile(document, path);
    if (result == RuianLoaded && !readWhole(area, document.root()))
        return RuianDamaged;
    return result;
}

template <class R> static auto indexOf(const std::vector<R> &records, quint64 R::*id)
{
    std::vector<std::pair<quint64, int>> index;
    index.reserve(records.size());
    for (const R &record : records)
        index.emplace_back(record.*id, int(index.size()));
    std::ranges::sort(index);
    return index;
}

RuianResult CUZK_RUIAN_Manager_KU::load(const QString &folder)
{
    const auto path = [&](RuianFile file) { return folder + '/' + ruianFileName(KOD, file); };
    auto others = std::async(std::launch::async, [&] { // which take about as long as the parcels
        return std::min({
            readOutline(path(RuianFile::Outline), ku),
            readList(path(RuianFile::Buildings), "Stavby", stavby),
            readList(path(RuianFile::Boundaries), "Boundaries", boundaries),
        });
    });
    const RuianResult ofParcels = readList(path(RuianFile::Parcels), "Parcely", parcely);
    const RuianResult result = std::min(ofParcels, others.get()); // damage is the worst
    loaded = result == RuianLoaded;
    if (!loaded)
        return result;
    enterParcels();
    parcelsById = indexOf(parcely, &CUZK_RUIAN_Parcela::Id);
    buildingsByKnId = indexOf(stavby, &CUZK_RUIAN_Stavba::IsKnId);
    return result;
}

// ---- finding

void CUZK_RUIAN_Manager_KU::enterParcels()
{
    geo::Box all;
    for (const CUZK_RUIAN_Parcela &parcel : parcely)
        extend(all, parcel.box);
    constexpr int columns = 64, rows = 64; // a few parcels a cell
    parcelGrid = BoxGrid(all, columns, rows);
    for (std::size_t i = 0; i < parcely.size(); ++i)
        parcelGrid.enter(parcely[i].box, int(i));
}

const CUZK_RUIAN_Parcela *CUZK_RUIAN_Manager_KU::FindParcelaAtPoint(const geo::Point &point) const
{
    for (const int number : parcelGrid.near(point)) {
        const CUZK_RUIAN_Parcela &parcel = parcely[std::size_t(number)];
        if (within(point, parcel.box) && within(point, parcel.Poly))
            return &parcel;
    }
    return nullptr;
}

const CUZK_RUIAN_Parcela *CUZK_RUIAN_Manager_KU::findParcel(quint64 Id) const
{
    const auto found = std::ranges::lower_bound(parcelsById, std::pair(Id, 0));
    return found != parcelsById.end() && found->first == Id ? &parcely[std::size_t(found->second)] : nullptr;
}

const CUZK_RUIAN_Stavba *CUZK_RUIAN_Manager_KU::findBuilding(quint64 Id) const
{
    const auto found = std::ranges::find(stavby, Id, &CUZK_RUIAN_Stavba::Id);
    return found == stavby.end() ? nullptr : &*found;
}

std::vector<const CUZK_RUIAN_Stavba *> CUZK_RUIAN_Manager_KU::FindOnParcel(quint64 IsKnId) const
{
    std::vector<const CUZK_RUIAN_Stavba *> found;
    for (auto place = std::ranges::lower_bound(buildingsByKnId, std::pair(IsKnId, 0));
         place != buildingsByKnId.end() && place->first == IsKnId; ++place)
        found.push_back(&stavby[std::size_t(place->second)]);
    return found;
}

const CUZK_RUIAN_Stavba *CUZK_RUIAN_Manager_KU::FindStavbaOnParcel(quint64 IsKnId, quint32 houseNumber) const
{
    const auto buildings = FindOnParcel(IsKnId);
    for (const CUZK_RUIAN_Stavba *building : buildings)
        if (houseNumber != 0 && std::count(building->CislaDomovni.begin(), building->CislaDomovni.end(), houseNumber))
            return building;
    return buildings.empty() ? nullptr : buildings.front();
}

static void addObject(CUZK_RUIAN_Stavba &whole, const CUZK_RUIAN_Stavba &object)
{
    for (const quint32 number : object.CislaDomovni)
        if (whole.CislaDomovni.size() < whole.maxHouseNumbers)
            whole.CislaDomovni.push_back(number);
    whole.Poly.insert(whole.Poly.end(), object.Poly.begin(), object.Poly.end());
    whole.hasCurves |= object.hasCurves;
    extend(whole.box, object.box);
    whole.Podlazi = std::max(whole.Podlazi, object.Podlazi);
    whole.Bytu += object.Bytu;
    // A sum that lacks one of its terms would pass for the whole.
    for (const auto figure : {&CUZK_RUIAN_Stavba::ObProstor, &CUZK_RUIAN_Stavba::PPlocha})
        whole.*figure = whole.*figure && object.*figure ? whole.*figure + object.*figure : 0;
}

CUZK_RUIAN_Stavba CUZK_RUIAN_Manager_KU::wholeBuilding(quint64 IsKnId) const
{
    const auto objects = FindOnParcel(IsKnId);
    CUZK_RUIAN_Stavba whole = objects.empty() ? CUZK_RUIAN_Stavba() : *objects.front();
    if (objects.size() < 2)
        return whole;
    quint32 builtUpArea = whole.builtUpArea();
    bool isRecorded = whole.ZPlocha != 0;
    for (const CUZK_RUIAN_Stavba *object : std::span(objects).subspan(1)) {
        addObject(whole, *object);
        builtUpArea += object->builtUpArea();
        isRecorded |= object->ZPlocha != 0;
    }
    whole.ZPlocha = isRecorded ? builtUpArea : 0; // otherwise the outlines tell it
    whole.AMKod = whole.CO = 0;                   // of one entrance
    whole.COP = {};
    return whole;
}
