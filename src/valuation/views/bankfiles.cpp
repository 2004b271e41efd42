#include "valuation/views/bankfiles.h"

#include "foundation/folders.h"

static QString eightDigits(quint64 ICO)
{
    return QString("%1").arg(ICO, 8, 10, QChar('0'));
}

QString bankLogoPath(quint64 ICO)
{
    return programData("Grafika/" + eightDigits(ICO) + ".png");
}

QString bankInformationPath(quint64 ICO)
{
    return programData("Dokumenty/" + eightDigits(ICO) + "/Informace.pdf");
}
