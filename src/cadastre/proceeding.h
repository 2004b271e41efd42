// The proceeding in which the cadastral office entered something, as people read it: "V-435/2010-306". Empty for deeds from
// before the office numbered its proceedings. Files and stored lists are found by KN_Rizeni::label(), which never is.
#pragma once

#include "cadastre/relation.h"

QString proceedingOf(const KN_JPV_Listina &deed);
// That of its first deed.
QString proceedingOf(const KN_JPV &relation);
