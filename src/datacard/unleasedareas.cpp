#include "datacard/unleasedareas.h"

#include "datacard/arealayout.h"
#include "foundation/rounding.h"

namespace {

using Unleased = DKarta_VynosNepronajate;

// Sums of decimal fractions are a hair off, and a lease of all rooms must still fit them.
double withoutNoise(double area)
{
    return roundHalfUp(area, 0.0001);
}

auto liesWith(const AreaRow &row)
{
    return [&row](const AreaRow &other) {
        return other.umisteni_ID == row.umisteni_ID && ofCategory(row.kategorie, row.podkategorie)(other);
    };
}

Unleased unleasedOf(const DKarta_Vymera_Item &room)
{
    Unleased row{static_cast<const AreaRow &>(room)};
    row.nazev = room.nazev;
    row.K1 = room.K1;
    row.K2 = room.K2;
    row.K3 = room.K3;
    return row;
}

// True when rooms with different coefficients were added up; the row has those of the first.
bool addRooms(std::vector<Unleased> &rows, const DKarta_Vymery &areas, UnleasedFill way)
{
    bool mixed = false;
    for (const DKarta_Vymera_Item &room : areas.Vymery) {
        Unleased row = unleasedOf(room);
        if (way == UnleasedFill::ByCategory)
            row.umisteni_ID = 0;
        const auto sum = way == UnleasedFill::RowByRow ? rows.end() : std::ranges::find_if(rows, liesWith(row));
        if (sum == rows.end()) {
            rows.push_back(std::move(row));
            continue;
        }
        sum->vymera = withoutNoise(sum->vymera + row.vymera);
        sum->ks += row.ks;
        sum->nazev = {};
        mixed |= sum->K1 != row.K1 || sum->K2 != row.K2 || sum->K3 != row.K3;
    }
    return mixed;
}

void addLandParts(std::vector<Unleased> &rows, DKarta_PorovnavaciP &land)
{
    for (const DKarta_PorovnavaciP_Item *part : land.allParts()) {
        const quint32 pieces = part->druh && part->kategorie_jednotka == AreaUnit::Pieces ? part->ks : 0;
        if (part->vymera == 0 && pieces == 0)
            continue;
        Unleased &row = rows.emplace_back();
        row.setCategory(part->kategorie());
        row.vymera = part->vymera;
        row.ks = pieces;
    }
}

// Land that isn't divided into parts is one row, whatever categories its leases have.
void addRestOfParcel(DKartaParcela &parcel)
{
    double rest = parcel.parcelaKN.VYMERA_PARCELY;
    for (const DKarta_VynosPronajate &lease : parcel.Vynosova.Pronajate)
        rest = withoutNoise(rest - lease.vymera);
    if (rest <= 0)
        return;
    Unleased &row = parcel.Vynosova.Nepronajate.emplace_back();
    row.setCategory(*ownCategoryOf(parcel));
    row.vymera = rest;
}

// A row of each category.
template <class... Lists> std::vector<AreaRow> categoriesOf(const Lists &...lists)
{
    std::vector<AreaRow> categories;
    const auto add = [&categories](const AreaRow &row) {
        if (std::ranges::none_of(categories, ofCategory(row.kategorie, row.podkategorie)))
            categories.push_back(row);
    };
    (std::ranges::for_each(lists, add), ...);
    return categories;
}

// How much the lists have of a category.
template <class... Lists> double quantityOf(const AreaRow &category, const Lists &...lists)
{
    double sum = 0;
    const auto add = [&sum, isAlike = ofCategory(category.kategorie, category.podkategorie)](const AreaRow &row) {
        sum += isAlike(row) ? row.quantity() : 0;
    };
    (std::ranges::for_each(lists, add), ...);
    return withoutNoise(sum);
}

bool lacksSize(const AreaRow &lease)
{
    return lease.vymera == 0 && lease.ks == 0;
}

// Only the first row of its storey and category is tried. Where pieces are priced, their area is a side matter. A row
// of which nothing is left goes.
bool subtract(std::vector<Unleased> &rows, const AreaRow &lease)
{
    const auto row = std::ranges::find_if(rows, liesWith(lease));
    if (row == rows.end() || withoutNoise(row->quantity() - lease.quantity()) < 0)
        return false;
    row->vymera = std::max(0.0, withoutNoise(row->vymera - lease.vymera));
    row->ks -= std::min(row->ks, lease.ks);
    if (lease.quantity() != 0 && row->quantity() == 0)
        rows.erase(row);
    return true;
}

} // namespace

MenuList unleasedFillMenu(const DKartaBase &card)
{
    const auto item = [](UnleasedFill way, const char *text) { return MenuEntry::item(qint64(way), text); };
    if (card.GetKind() == CardKind::Parcel)
        return {item(UnleasedFill::Land, "Doplnit plochu")};
    return {item(UnleasedFill::ByCategory, "Doplnit plochy - sumarizace podle kategorie"),
            item(UnleasedFill::ByCategoryAndStorey, "Doplnit plochy - sumarizace podle kategorie a podlaží"),
            item(UnleasedFill::RowByRow, "Doplnit plochy - podrobně s popisem a koeficienty")};
}

QString UnleasedFillReport::text() const
{
    QStringList paragraphs;
    if (mixedCoefficients)
        paragraphs += "Upozornění: Při sumarizaci ploch došlo k sečtení ploch s různou hodnotou koeficientu.";
    if (allLeased)
        paragraphs += "Všechny plochy jsou pronajaté, žádná nepronajatá nezbyla.";
    if (notSubtracted > 0)
        paragraphs += QString("Pronajaté plochy se nepodařilo odečíst (počet řádků: %1).\r\nČleněním neodpovídají "
                              "dispozici při vybrané sumarizaci.")
                          .arg(notSubtracted);
    if (withoutSize > 0)
        paragraphs += QString("Pronajaté plochy bez výměry nelze odečíst (počet řádků: %1).\r\nOvěřte, zda nezůstaly i "
                              "mezi nepronajatými.")
                          .arg(withoutSize);
    return paragraphs.join("\r\n\r\n");
}

UnleasedFillReport fillUnleased(DKartaBase &card, UnleasedFill way)
{
    UnleasedFillReport report;
    DKarta_Vynosova &income = *card.GetVynosova();
    std::vector<Unleased> &rows = income.Nepronajate;
    std::vector<AreaRow> leases(income.Pronajate.begin(), income.Pronajate.end());
    rows.clear();
    income.takenOver.clear();
    if (const DKarta_Vymery *areas = card.GetVymery()) {
        report.mixedCoefficients = addRooms(rows, *areas, way);
        for (const AreaRow &category : categoriesOf(areas->Vymery))
            income.takenOver.push_back(
                {category.kategorie, category.podkategorie, quantityOf(category, areas->Vymery)});
        income.K1 |= areas->K1;
        income.K2 |= areas->K2;
        income.K3 |= areas->K3;
    } else if (card.CenyRekap.UsesPorovnavaci(card.DK_Typ)) {
        addLandParts(rows, card.as<DKartaParcela>()->PorovnavaciP);
    } else {
        addRestOfParcel(*card.as<DKartaParcela>());
        report.withoutSize = rows.empty() ? 0 : int(std::ranges::count_if(leases, lacksSize));
        return report;
    }
    if (way == UnleasedFill::ByCategory) // as its rows
        for (AreaRow &lease : leases)
            lease.umisteni_ID = 0;
    const bool hasAreas = !rows.empty();
    for (const AreaRow &lease : leases)
        report.notSubtracted += !lacksSize(lease) && !subtract(rows, lease);
    report.withoutSize = int(std::ranges::count_if(leases, [&rows](const AreaRow &lease) {
        return lacksSize(lease) && std::ranges::any_of(rows, liesWith(lease));
    }));
    report.allLeased = hasAreas && rows.empty();
    return report;
}

void followParcelArea(DKartaParcela &parcel, quint32 formerArea)
{
    std::vector<Unleased> &rows = parcel.Vynosova.Nepronajate;
    if (formerArea != 0 && rows.size() == 1 && rows.front().vymera == formerArea)
        rows.front().vymera = parcel.parcelaKN.VYMERA_PARCELY;
}

std::vector<OutdatedArea> outdatedAreas(const DKartaBase &card)
{
    constexpr double shownArea = 0.1; // who corrects a leased or unleased area sees and types tenths
    const DKarta_Vymery *areas = card.GetVymery();
    if (!areas || card.GetVynosova()->takenOver.empty())
        return {};
    const DKarta_Vynosova &income = *card.GetVynosova();
    std::vector<OutdatedArea> outdated;
    for (const AreaRow &category : categoriesOf(areas->Vymery, income.Pronajate, income.Nepronajate)) {
        const auto taken =
            std::ranges::find_if(income.takenOver, ofCategory(category.kategorie, category.podkategorie));
        const double before = taken != income.takenOver.end() ? taken->quantity : 0;
        const double measured = quantityOf(category, areas->Vymery);
        const double counted = quantityOf(category, income.Pronajate, income.Nepronajate);
        const bool isLetInPart = counted <= std::min(before, measured) - shownArea;
        if (measured != before && std::abs(measured - counted) >= shownArea && !isLetInPart)
            outdated.push_back({category, measured, counted});
    }
    return outdated;
}
