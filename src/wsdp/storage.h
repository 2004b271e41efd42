// The folders below KN that hold what was ordered. The trial service has its own, so that its falsified data never pass
// for real ones.
#pragma once

#include "wsdp/subject.h"

struct WsdpStorage {
    bool trial = false;

    // "…/KN/LV_NA_ZKOUSKU"; that of the kind Other also holds the order records. Empty while KN isn't known.
    QString folder(WsdpKind kind) const;
    // Creates the folder and tries to write into it. The problem for people, empty when there is none.
    QString prepare(WsdpKind kind) const;
};
