#include "toolkit/forms/fieldvalue.h"

#include "foundation/rounding.h"

#include <limits>

qint64 wholeNumber(const QVariant &value)
{
    if (value.typeId() != QMetaType::Double)
        return value.toLongLong();
    const double rounded = roundHalfUp(value.toDouble());
    using Limits = std::numeric_limits<qint64>;
    return rounded >= double(Limits::max())   ? Limits::max()
           : rounded <= double(Limits::min()) ? Limits::min()
                                              : qint64(rounded);
}
