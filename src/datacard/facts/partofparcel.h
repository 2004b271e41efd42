// The area of a part of a parcel that is priced by itself.
#pragma once

#include <QtGlobal>

#include <algorithm>

// Cuts an area to the room that there is, but never silently: what was entered is kept beside it for as long as it
// doesn't fit, to be shown in red, and comes back with the room. Whoever enters another area sets `entered` to 0.
inline void fitInto(quint32 room, quint32 &area, quint32 &entered)
{
    const quint32 wanted = std::max(area, entered);
    area = std::min(wanted, room);
    entered = area < wanted ? wanted : 0;
}
