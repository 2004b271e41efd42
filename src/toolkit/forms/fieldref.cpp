#include "toolkit/forms/fieldref.h"

#include "foundation/record.h"

std::optional<std::ptrdiff_t> RecordKind::offsetOf(const RecordKind &other) const
{
    if (type == other.type || (fields && fields == other.fields))
        return 0;
    if (!fields)
        return {};
    for (const Field &field : fields())
        if (field.base)
            if (const auto within = RecordKind{.fields = field.base}.offsetOf(other))
                return field.baseOffset() + *within;
    return {};
}
