#include "datacard/areas/storeys.h"

#include <algorithm>

QString FormatPodlaziKod(quint32 code)
{
    const QString number = QString::number(storeyNumber(code));
    switch (storeyKind(code)) {
    case StoreyKind::Foundations: return "základy";
    case StoreyKind::Underground: return number + ".PP";
    case StoreyKind::AboveGround: return number + ".NP";
    case StoreyKind::Attic: return number + ".podkroví";
    case StoreyKind::Roof: return "zastřešení";
    default: return {};
    }
}

qint32 storeyCount(quint32 from, quint32 to)
{
    if (!to)
        return from ? 1 : 0;
    if (!mayFormRange(from) || !mayFormRange(to))
        return invalidStoreyRange;
    const auto first = qint32(storeyNumber(from)), last = qint32(storeyNumber(to));
    return storeyKind(from) == storeyKind(to) ? std::abs(first - last) + 1 : first + last;
}

QString storeyCountText(qint32 count)
{
    if (count == invalidStoreyRange)
        return "chyba";
    return count ? QString::number(count) + 'x' : QString();
}

bool rangeCovers(quint32 from, quint32 to, quint32 storey)
{
    if (!to)
        return from == storey;
    if (!mayFormRange(from) || !mayFormRange(to))
        return false;
    if (storeyKind(from) == storeyKind(to))
        return std::min(from, to) <= storey && storey <= std::max(from, to);
    const auto liesBeforeEnd = [storey](quint32 end) { return storeyKind(storey) == storeyKind(end) && storey <= end; };
    return liesBeforeEnd(from) || liesBeforeEnd(to);
}

std::vector<ComboPodlaziItem> storeyChoices(quint32 underground, quint32 aboveGround, quint32 attics,
                                            bool withFoundations, bool withRoof)
{
    std::vector<ComboPodlaziItem> choices;
    const auto add = [&choices](StoreyKind kind, quint32 number = 0) {
        choices.push_back({storeyCode(kind, number), FormatPodlaziKod(storeyCode(kind, number))});
    };
    // A damaged file may name more storeys than a code can.
    const auto limited = [](quint32 count) { return std::min(count, storeyNumber(~0u)); };
    if (withFoundations)
        add(StoreyKind::Foundations);
    for (quint32 number = limited(underground); number > 0; --number)
        add(StoreyKind::Underground, number);
    for (quint32 number = 1; number <= limited(aboveGround); ++number)
        add(StoreyKind::AboveGround, number);
    for (quint32 number = 1; number <= limited(attics); ++number)
        add(StoreyKind::Attic, number);
    if (withRoof)
        add(StoreyKind::Roof);
    return choices;
}
