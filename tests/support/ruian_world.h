// An invented country: cadastral areas with common borders, and in each of them parcels in rows with buildings on some.
// It is written the way the program's data server offers it.
#pragma once

#include "cadastre/territory/ruianarea.h"

struct RuianWorld {
    static constexpr quint32 firstCode = 600016;

    int areas = 12;
    int parcelRows = 5; // of as many parcels each
    int buildings = 10;
    bool packed = false;

    // The outline of an area, and all its records.
    CUZK_RUIAN_KU area(int number) const;
    CUZK_RUIAN_Manager_KU records(int number) const;

    void writeIndex(const QString &folder) const;
    void writeIndex(const QString &folder, const std::vector<CUZK_RUIAN_KU> &outlines) const;
    void writeArea(const QString &folder, int number) const;
    // The same with records that a test has changed.
    void writeArea(const QString &folder, const CUZK_RUIAN_Manager_KU &all) const;
};
