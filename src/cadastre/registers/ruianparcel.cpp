#include "cadastre/registers/ruianparcel.h"

#include <QRegularExpression>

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

std::optional<ParcelNumber> parcelNumberFromText(const QString &text)
{
    static const QRegularExpression number(R"(^([\p{L}. :]*)(\d{1,9})(?: ?/ ?(\d{1,9}))?[,;.]?(?: .*)?$)");
    static const QRegularExpression ofBuildings(R"(^(.*[^\p{L}])?st)", QRegularExpression::CaseInsensitiveOption);
    const QRegularExpressionMatch parts = number.match(text.simplified());
    if (!parts.hasMatch())
        return {};
    return ParcelNumber{parts.captured(2).toUInt(), parts.captured(3).toUInt(),
                        ofBuildings.match(parts.captured(1)).hasMatch()};
}
