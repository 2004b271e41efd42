#include "portfolio/solar/flags.h"

quint64 solarBuildingOf(const NemPointer &property)
{
    struct {
        quint64 operator()(const KN_Parcela_Ex *parcel) const
        {
            return parcel->hasBuildingPart ? parcel->SOUCASTI_STAVBA.IdKN : 0;
        }
        quint64 operator()(const KN_Stavba_Ex *building) const { return building->IdKN; }
        quint64 operator()(const KN_PS *right) const { return right->SOUCASTI_STAVBA.IdKN; }
        quint64 operator()(const void *) const { return 0; }
    } building;
    return std::visit(building, property);
}

void LoadSolarFlags(const LoadedSheets &, const QString &) {}
