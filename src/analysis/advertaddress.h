// Which advert of which portal the address of a page leads to.
#pragma once

#include <QString>

enum class Portal { None, Sreality, Second };

// Whose page of one advert that is, by the sites in the services file.
Portal portalOfAdvert(const QString &address);

// The number with which the address of an advert's page on Sreality ends; 0 when it has none.
quint64 srealityNumber(const QString &address);

// What an advert's address keeps, however its page was reached.
QString advertKey(const QString &address);
