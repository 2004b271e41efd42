// What lists of valued properties say while they are empty.
#pragma once

#include <QString>

inline QString emptySubjectText(const QString &reason = "Ocenění nemá žádné oceňované nemovitosti.")
{
    return reason
           + "\n\nPřidejte list nebo přehled vlastnictví (Ocenění - Listy vlastnictví), nebo vyberte předmět z "
             "načtených LV.";
}
