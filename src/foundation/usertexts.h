// The texts that the user keeps ready for one field of the forms.
#pragma once

#include "foundation/record.h"

struct UserTextData {
    static constexpr const char *element = "UserText";
    static std::span<const Field> fields();

    std::vector<QString> texts;
    bool changed = false;
};
