// What is written, converted or sent speaks of what is valued, and the user may just be choosing that.
#pragma once

#include "foundation/notices.h"

namespace Notice {
inline constexpr NoticeOf<> SubjectNeeded; // whoever lets him choose ends that, and tells everybody
}

// Before any output of the valuation begins: takes over what is typed, ends that choice, and leaves the day of a removed
// sheet. False when an input was refused.
[[nodiscard]] bool settleValuation();
