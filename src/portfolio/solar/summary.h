// What the panels of a building would deliver and cost.
#pragma once

#include "portfolio/solar/solarrecord.h"

struct PM_Solar;

// One roof with its panels.
struct Solar_InfoStrecha {
    quint32 panels = 0; // that aren't switched off
    quint32 roofType = 0;
    double area = 0; // m²
    quint32 azimuth = 0;
    QString orientation;      // "S", "SV", "V" ...
    int orientationClass = 0; // 2 to 7
    double factor = 1;        // kWh a year from each Wp
};

struct SolarVypocet {
    // A battery and what the state adds to it.
    struct Battery {
        double capacity = 0; // kWh
        int subsidy = 0;     // Kč
    };

    quint32 panels = 0;     // that aren't switched off, also those on no roof
    quint32 panelWidth = 0; // mm
    quint32 panelHeight = 0;
    quint32 panelPower = 0; // W
    double power = 0;       // kWp
    int regionClass = 0;    // 1 to 7, 0 where the municipality isn't known
    double regionFactor = 0;
    std::vector<Solar_InfoStrecha> roofs; // that have panels
    qint64 yield = 0;                     // kWh a year

    // Only family houses are subsidised.
    int panelSubsidy = 0; // Kč
    Battery batteryFrom, batteryTo;

    qint64 price = 0;                        // of the installation in Kč
    quint32 fixedPrice = 0, pricePerKWp = 0; // what it is made of
    QString priceDescription;
};

// What the state adds, in crowns for watts of panels and watt-hours of batteries.
namespace subsidy {
constexpr int leastPower = 2'000, mostPower = 10'000, crownsForEach = 10;
constexpr int panelBase = 40'000, batteryBase = 20'000, ceiling = 205'000;
} // namespace subsidy

// The line of the roof with that index.
Solar_InfoStrecha ComputeInfoStrecha(const Solar_Nem &record, int roof);

// The whole summary of a record whose panels are assigned. The building's use is a code of ZPVYBU_Table.
SolarVypocet ComputeVypocet(const Solar_Nem &record, const PM_Solar &settings, quint32 use);
