#include "cadastre/registers/places.h"

std::optional<TerritoryPlace> placeOfTerritory(quint32 KU)
{
    const KuRow *territory = KU_Table.find(KU);
    const MunicipalityRow *municipality = territory ? OBEC_Table.find(territory->obec) : nullptr;
    const DistrictRow *district = municipality ? OKRES_Table.find(municipality->okres) : nullptr;
    if (!district)
        return {};
    return TerritoryPlace{territory, municipality, district};
}

template <class Row, class Test> static std::vector<const Row *> rowsThat(const TerritoryTable<Row> &table, Test passes)
{
    std::vector<const Row *> found;
    for (const Row &row : table.rows())
        if (passes(row))
            found.push_back(&row);
    return found;
}

std::vector<const KuRow *> territoriesOf(const MunicipalityRow &municipality)
{
    return rowsThat(KU_Table, [&](const KuRow &territory) { return territory.obec == municipality.kod; });
}

std::vector<const MunicipalityPartRow *> partsOf(const MunicipalityRow &municipality)
{
    return rowsThat(CASTOBCE_Table, [&](const MunicipalityPartRow &part) { return part.obec == municipality.kod; });
}

template <class Row> std::vector<const Row *> searchPlaces(const TerritoryTable<Row> &table, const QString &typed)
{
    constexpr int shortestPiece = 3;
    const QString text = typed.trimmed();
    if (const quint32 code = text.toUInt())
        return rowsThat(table, [&](const Row &row) { return row.kod == code; });
    return rowsThat(table, [&](const Row &row) {
        const QString name = row.nazev;
        return (text.size() >= shortestPiece || text.size() == name.size()) && name.contains(text, Qt::CaseInsensitive);
    });
}

template std::vector<const MunicipalityRow *> searchPlaces(const TerritoryTable<MunicipalityRow> &, const QString &);
template std::vector<const KuRow *> searchPlaces(const TerritoryTable<KuRow> &, const QString &);
template std::vector<const MunicipalityPartRow *> searchPlaces(const TerritoryTable<MunicipalityPartRow> &,
                                                               const QString &);

QString nameWithCode(const QString &name, quint32 code)
{
    return name + "  [" + QString::number(code) + ']';
}
