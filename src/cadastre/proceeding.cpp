#include "cadastre/proceeding.h"

QString proceedingOf(const KN_JPV_Listina &deed)
{
    return deed.IDENT_RIZENI.poradove_cislo ? deed.IDENT_RIZENI.label() : QString();
}

QString proceedingOf(const KN_JPV &relation)
{
    return relation.JPV_LISTINY.empty() ? QString() : proceedingOf(relation.JPV_LISTINY.front());
}
