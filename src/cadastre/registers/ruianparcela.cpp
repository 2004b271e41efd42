#include "cadastre/registers/ruianparcela.h"

#include <cmath>
#include <tuple>

std::span<const Field> CUZK_RUIAN_Parcela::fields()
{
    using P = CUZK_RUIAN_Parcela;
    static constexpr Field table[] = {
        field<&P::Id>("Id"),     field<&P::KU>("KU"),         field<&P::DRUHC>("DRUHC"),   field<&P::CIS>("CIS"),
        field<&P::PODC>("PODC"), field<&P::DRUPOZ>("DRUPOZ"), field<&P::ZPVYPA>("ZPVYPA"), field<&P::VYM>("VYM"),
        field<&P::B_KO>("B_KO"), field<&P::B_KN>("B_KN"),     field<&P::B_MU>("B_MU"),     field<&P::Pos>("Pos"),
        field<&P::Poly>("Poly"), inMemory<&P::hasCurves>(),   inMemory<&P::box>(),
    };
    return table;
}

void CUZK_RUIAN_Parcela::afterRead(XmlNode)
{
    if (!isEmpty(Poly)) {
        box = envelope(Poly);
    } else if (Pos != geo::Point()) {
        box = {Pos, Pos};
        ExpandBox(box, std::sqrt(2.0 * VYM) / 2);
    }
}

bool CompareParcelaByNumbering(const CUZK_RUIAN_Parcela *a, const CUZK_RUIAN_Parcela *b)
{
    return std::tie(a->DRUHC, a->PODC) < std::tie(b->DRUHC, b->PODC);
}

QString parcelNumber(quint32 kindOfNumbering, quint32 stem, quint32 subdivision)
{
    return (kindOfNumbering == 1 ? "St. " : "") + QString::number(stem)
           + (subdivision ? '/' + QString::number(subdivision) : QString());
}
