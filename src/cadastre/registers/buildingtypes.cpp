#include "cadastre/registers/buildingtypes.h"

static constexpr CodeRow typy_staveb[] = {
    {1, 0, "budova s číslem popisným", "č.p.", {1, 1, 1993}, {}},
    {2, 0, "budova s číslem evidenčním", "č.e.", {1, 1, 1993}, {}},
    {3, 0, "budova bez čísla popisného nebo evidenčního", "bez čp/če", {1, 1, 1993}, {}},
    {4, 0, "rozestavěná budova", "rozestav.", {1, 1, 1993}, {}},
    {5, 0, "poschoďová garáž", "posch.gar", {1, 1, 1993}, {31, 12, 1999}},
    {6, 0, "vodní dílo", "vod.dílo", {1, 1, 2007}, {}},
    {7, 0, "budova s rozestavěnými jednotkami", "s roz.jed", {1, 8, 2015}, {}},
};
constinit const CodeList TYPBUD_Table(typy_staveb);
