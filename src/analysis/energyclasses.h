// What a comparable's energy certificate can say.
#pragma once

#include "foundation/codetable.h"

constexpr IdText PenbClassTable[] = {
    {0, ""},
    {1, "A Mimořádně úsporná"},
    {2, "B Velmi úsporná"},
    {3, "C Úsporná"},
    {4, "D Méně úsporná"},
    {5, "E Nehospodárná"},
    {6, "F Velmi nehospodárná"},
    {7, "G Mimořádně nehospodárná"},
};

// The decrees under which certificates were issued, from the oldest on.
constexpr IdText PenbDecreeTable[] = {
    {0, ""}, {2, "č. 148/2007 Sb."}, {3, "č. 78/2013 Sb."}, {4, "č. 264/2020 Sb."}, {5, "č. 222/2024 Sb."},
};
