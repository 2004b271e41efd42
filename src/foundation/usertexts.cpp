#include "foundation/usertexts.h"

std::span<const Field> UserTextData::fields()
{
    static constexpr Field table[] = {
        field<&UserTextData::texts>("Texty", {.item = "Text"}),
        inMemory<&UserTextData::changed>(),
    };
    return table;
}
