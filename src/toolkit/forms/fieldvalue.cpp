#include "toolkit/forms/fieldvalue.h"

#include <cmath>

qint64 wholeNumber(const QVariant &value)
{
    if (value.typeId() != QMetaType::Double)
        return value.toLongLong();
    const double rounded = std::floor(value.toDouble() + 0.5);
    using Limits = std::numeric_limits<qint64>;
    return rounded >= double(Limits::max())   ? Limits::max()
           : rounded <= double(Limits::min()) ? Limits::min()
                                              : qint64(rounded);
}
