// An advert of a listing portal on its way to become a comparable, and what the readers of adverts have in common.
#pragma once

#include "analysis/comparable.h"

#include <QStringList>

class QJsonValue;

struct Listing {
    static constexpr int mostPictures = 5;

    PorovnavaciDB db;
    QStringList pictures;      // their addresses; the first is that of the main one, and may be empty
    bool isIncomplete = false; // its page lacks what every page of that portal used to have
    bool isShare = false;      // its price pays for a part of what it tells of
};

// The cadastre's kinds of land that are advertised; each is a category too.
namespace landKind {
enum : quint32 { Arable = 2, Garden = 5, Orchard = 6, Grassland = 7, Forest = 10, Water = 11, Other = 14 };
}

// One that knows nothing but its page and that it was taken today.
Listing listingAt(const QString &address);

// The category with its text and unit. What is counted in pieces is one, unless a share of it is offered.
void setCategory(Listing &listing, const Kategorie &kategorie);
void setCategory(Listing &listing, quint32 code);
// Land that has no other area is priced by its own.
void takeLandAsArea(Listing &listing);
// An advert of a share has the price of the share and the area of the whole. It gives no unit price: name and
// description tell what is known. Call it when the area has been read; its name may tell a share where the portal doesn't.
void tellShare(Listing &listing);
// Finds territory and municipality by the position, when there is one and the register's outlines are loaded.
void LocateByPosition(Listing &listing);

// ---- pieces of adverts

// The number that a text begins with, however its digits are grouped; 0 when it begins with anything else.
double leadingNumber(const QString &text);
// Portals write numbers with and without quotation marks.
double numberOf(const QJsonValue &value);

// The first entry whose text the given one begins with.
int codeOfBeginning(CodeTable table, const QString &text, int missing = 0);

// One of the letters A to G.
bool IsEnergyClassLetter(const QString &text);
// "C Úsporná" for the letter C; empty for what is no such letter.
QString energyClassText(const QString &letter);
// The oldest decree on energy certificates that the text names; empty when it names none.
QString FindPenbDecree(const QString &text);
