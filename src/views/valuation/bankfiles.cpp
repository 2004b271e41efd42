#include "views/valuation/bankfiles.h"

#include "foundation/folders.h"
#include "foundation/number.h"

QString bankLogoPath(quint64 ICO)
{
    return programData("Grafika/" + FormatICO(ICO) + ".png");
}

QString bankInformationPath(quint64 ICO)
{
    return programData("Dokumenty/" + FormatICO(ICO) + "/Informace.pdf");
}
