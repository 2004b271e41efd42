// Files of the program about the banks that it knows, by the bank's company number.
#pragma once

#include <QString>

QString bankLogoPath(quint64 ICO);
// What the bank wants valuers to know.
QString bankInformationPath(quint64 ICO);
