#include "portfolio/solar/summary.h"

#include "portfolio/solar/regions.h"
#include "valuation/methodology.h"

#include <algorithm>

// Money is worked out from whole watts: 4.1 kWp as a real number is a little less, and would lose a crown.
static constexpr quint64 kilo = 1000;

// ---- roofs

namespace {
struct Orientation {
    const char *name;
    int orientationClass;
    double factor; // of a sloped roof
};
} // namespace

static constexpr double northernFactor = 0.658132671957672;
static constexpr double flatFactor = 1.026675628;

// Eight sectors of 45°, the first one around the north.
static constexpr Orientation orientations[] = {
    {"S", 2, northernFactor},   {"SV", 2, northernFactor},   {"V", 3, 0.849640277777778}, {"JV", 4, 0.99011378968254},
    {"J", 5, 1.06510674603175}, {"JZ", 6, 1.03677146164021}, {"Z", 7, 0.908757705026455}, {"SZ", 2, northernFactor},
};

static const Orientation &orientationOf(quint32 azimuth)
{
    const auto sector = std::size_t((azimuth + 22.5) / 45);
    return orientations[sector < std::size(orientations) ? sector : 0];
}

Solar_InfoStrecha ComputeInfoStrecha(const Solar_Nem &record, int roof)
{
    const Solar_Strecha &surface = record.Strechy[std::size_t(roof)];
    const Orientation &orientation = orientationOf(surface.AZIMUTH);
    const auto counts = [roof](const Solar_Panel &panel) { return panel.roof == roof && !panel.switchedOff; };
    return {
        .panels = quint32(std::ranges::count_if(record.Panely, counts)),
        .roofType = surface.TYP_STRECHY,
        .area = surface.PLOCHA_STRECHY,
        .azimuth = surface.AZIMUTH,
        .orientation = orientation.name,
        .orientationClass = orientation.orientationClass,
        .factor = surface.TYP_STRECHY == Solar_Strecha::Sloped ? orientation.factor : flatFactor,
    };
}

static void computeYield(SolarVypocet &summary, const Solar_Nem &record)
{
    const SolarRegion region = solarRegionOf(record.Obec);
    summary.regionClass = region.regionClass;
    summary.regionFactor = region.factor;

    double yield = 0;
    for (int roof = 0; roof < std::ssize(record.Strechy); ++roof) {
        const Solar_InfoStrecha line = ComputeInfoStrecha(record, roof);
        if (line.panels == 0)
            continue;
        summary.roofs.push_back(line);
        yield += double(quint64(summary.panelPower) * line.panels) * line.factor;
    }
    summary.yield = qint64(yield * region.factor);
}

// ---- money

static void computeSubsidies(SolarVypocet &summary, quint64 watts)
{
    using namespace subsidy;
    if (watts < leastPower)
        return;
    const int eligible = int(std::min<quint64>(watts, mostPower));
    summary.panelSubsidy = panelBase + (eligible - leastPower) * crownsForEach;

    const auto battery = [&](int wattHours) {
        return SolarVypocet::Battery{double(wattHours) / kilo,
                                     std::min(batteryBase + wattHours * crownsForEach, ceiling - summary.panelSubsidy)};
    };
    summary.batteryFrom = battery(eligible);
    summary.batteryTo = battery(std::min(2 * eligible, mostPower));
}

static void computePrice(SolarVypocet &summary, const PM_Solar &settings, quint64 watts)
{
    const auto priceBy = [&](quint32 fixed, quint32 perKWp, const QString &description) {
        summary.fixedPrice = fixed;
        summary.pricePerKWp = perKWp;
        summary.price = qint64(fixed + perKWp * watts / kilo);
        summary.priceDescription = description;
    };
    if (watts <= 10 * kilo)
        priceBy(settings.realizace_kc_fix, settings.realizace_kc, settings.realizace_txt);
    else if (settings.kWpX != 0 && watts >= settings.kWpX * kilo)
        priceBy(settings.realizaceX_kc_fix, settings.realizaceX_kc, settings.realizaceX_txt);
    else
        priceBy(settings.realizace10_kc_fix, settings.realizace10_kc, settings.realizace10_txt);
}

SolarVypocet ComputeVypocet(const Solar_Nem &record, const PM_Solar &settings, quint32 use)
{
    constexpr quint32 familyHouse = 7;

    SolarVypocet summary;
    summary.panels = quint32(std::ranges::count(record.Panely, false, &Solar_Panel::switchedOff));
    summary.panelWidth = settings.rozmer_x;
    summary.panelHeight = settings.rozmer_y;
    summary.panelPower = settings.nominal_Wp;
    const quint64 watts = quint64(summary.panels) * summary.panelPower;
    summary.power = double(watts) / kilo;

    computeYield(summary, record);
    if (use == familyHouse)
        computeSubsidies(summary, watts);
    computePrice(summary, settings, watts);
    return summary;
}
