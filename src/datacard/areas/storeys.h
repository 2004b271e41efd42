// Storey codes, by which rows of areas, leases and the enclosed space tell where they lie. 0 is no storey.
#pragma once

#include <QString>

#include <vector>

// Bits 16 to 19 of a code; those below hold the storey's number, which counts away from the ground.
enum class StoreyKind : quint32 {
    None = 0,
    Foundations = 0x10000,
    Underground = 0x20000,
    AboveGround = 0x30000,
    Attic = 0x40000,
    Roof = 0x50000,
};

constexpr quint32 storeyCode(StoreyKind kind, quint32 number = 0)
{
    return quint32(kind) + number;
}
constexpr StoreyKind storeyKind(quint32 code)
{
    return StoreyKind(code & 0xF0000);
}
constexpr quint32 storeyNumber(quint32 code)
{
    return code & 0xFFFF;
}
constexpr quint32 groundFloor = storeyCode(StoreyKind::AboveGround, 1);

// Only storeys below and above the ground form ranges; foundations, attics and the roof stand alone.
constexpr bool mayFormRange(quint32 code)
{
    return storeyKind(code) == StoreyKind::Underground || storeyKind(code) == StoreyKind::AboveGround;
}

// "základy", "2.PP", "1.NP", "1.podkroví", "zastřešení"; empty for any other kind.
QString FormatPodlaziKod(quint32 code);

constexpr qint32 invalidStoreyRange = -1;
// How many storeys a range holds, or invalidStoreyRange. Without an end it is a single storey.
qint32 storeyCount(quint32 from, quint32 to);
// "3x", "chyba" for an invalid range, empty for none.
QString storeyCountText(qint32 count);
// Whether the storey lies in the range, whose ends may come in either order.
bool rangeCovers(quint32 from, quint32 to, quint32 storey);

struct ComboPodlaziItem {
    quint32 code;
    QString text;
};
// The storeys of a building to choose from, from the bottom up.
std::vector<ComboPodlaziItem> storeyChoices(quint32 underground, quint32 aboveGround, quint32 attics,
                                            bool withFoundations = false, bool withRoof = false);
