// What the rows of the comparative and the income method have in common: an area of one category on one storey, its
// unit price and the three coefficients.
#pragma once

#include "datacard/areas/categories.h"
#include "foundation/record.h"

#include <algorithm>

struct AnalyzaVyhodnoceni;

// The members that begin each such row. Its own record lists them, since each has its order in the file.
struct AreaRow {
    quint32 umisteni_ID = 0; // a storey code
    quint32 kategorie = 0;
    quint32 podkategorie = 0;
    AreaUnit kategorie_jednotka = AreaUnit::SquareMetres;
    Text<70> kategorie_txt;
    double vymera = 0;
    quint32 ks = 0;

    // What the unit price is multiplied by: square metres or pieces.
    double quantity() const
    {
        if (kategorie_jednotka == AreaUnit::SquareMetres)
            return vymera;
        return kategorie_jednotka == AreaUnit::Pieces ? ks : 0;
    }
    // Takes over code, unit and text.
    void setCategory(const Kategorie &chosen)
    {
        kategorie = chosen.code;
        podkategorie = chosen.subcode;
        kategorie_jednotka = chosen.unit;
        kategorie_txt = chosen.text;
    }
};

// The price, or the monthly rent, of a square metre or a piece of one category.
struct DKarta_Vymera_Cena {
    static constexpr const char *element = "Vymera_JCena";
    static std::span<const Field> fields();

    quint32 kategorie = 0;
    quint32 podkategorie = 0;
    double jcena = 0;
    double hodnota = 0; // only kept
    PriceOrigin puvod = PriceOrigin::Entered;
};

// noteOrigin() for all prices of a method.
bool noteOrigins(std::vector<DKarta_Vymera_Cena> &prices, bool areLocked, const AnalyzaVyhodnoceni &analysis);

// The name of the first row of a table of sums.
inline const Text<70> totalRowText = "CELKEM:";

// A test for the rows, prices or sums of one category.
inline auto ofCategory(quint32 kategorie, quint32 podkategorie)
{
    return [=](const auto &item) { return item.kategorie == kategorie && item.podkategorie == podkategorie; };
}

// A value times those of a row's coefficients K1 to K3 that its method has switched on.
template <class Row, class Method> double withCoefficients(double value, const Row &row, const Method &method)
{
    return value * (method.K1 ? row.K1 : 1) * (method.K2 ? row.K2 : 1) * (method.K3 ? row.K3 : 1);
}

// Sorts rows, of which equal ones keep their order. True only when one moved.
template <class Row, class Less> bool sortRowsBy(std::vector<Row> &rows, Less less)
{
    if (std::is_sorted(rows.begin(), rows.end(), less))
        return false;
    std::stable_sort(rows.begin(), rows.end(), less);
    return true;
}
