// What the panels of the building on the solar view would deliver and cost.

#include "foundation/codetable.h"
#include "foundation/number.h"
#include "portfolio/solar/summary.h"
#include "views/inspector/blocks.h"
#include "views/inspector/pages.h"

static QString crowns(qint64 amount)
{
    return FormatGroupedInt64(amount) + "  Kč";
}

static QString roofText(const Solar_InfoStrecha &roof)
{
    static constexpr IdText shapes[] = {{Solar_Strecha::Sloped, "šikmá"}, {2, "plochá"}, {3, "plochá"}};
    QString text = codeText(shapes, int(roof.roofType));
    if (!text.isEmpty())
        text += QString(" orient. %1°  (%2)").arg(roof.azimuth).arg(roof.orientation);
    return text + QString("  (%1 m2)").arg(roof.area, 0, 'f', 0);
}

static void addBattery(PropertyGroup &group, const QString &name, const SolarVypocet::Battery &battery)
{
    addKnown(group, name, battery.subsidy, crowns(battery.subsidy) + QString("   (%1  kWh)").arg(battery.capacity));
}

void ShowSolar(PropertyList &list, const SolarVypocet &summary)
{
    PropertyGroup group = list.group(solarCaption);
    group.add("Počet panelů", QString::number(summary.panels)).bold();
    group.add("Panel",
              QString::asprintf("%u Wp  -  %u x %u mm", summary.panelPower, summary.panelWidth, summary.panelHeight));
    group.add("Výkon celkem", QString("%1 kWp").arg(summary.power)).bold();
    group.add("Výroba za rok", QString("%1 kWh/rok").arg(summary.yield)).bold();
    for (const Solar_InfoStrecha &roof : summary.roofs)
        group.add("Střecha", roofText(roof));
    if (summary.price) {
        group.add("Cena realizace", crowns(summary.price));
        group.add("Popis realizace", summary.priceDescription);
    }
    addKnown(group, "Dotace panely", summary.panelSubsidy, crowns(summary.panelSubsidy));
    addBattery(group, "Dotace baterie od", summary.batteryFrom);
    addBattery(group, "Dotace baterie do", summary.batteryTo);
}
