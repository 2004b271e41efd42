#include "analysis/overview/signs.h"

#include <QStringList>

QString wordsOf(OverviewSign sign)
{
    using enum OverviewSign;
    switch (sign) {
    case None: break;
    case Land: return "pozemek";
    case OldRegister: return "zjednodušená evidence";
    case Building: return "stavba";
    case StandingBuilding: return "stojí na něm stavba";
    case BuildingOfRight: return "stavba z práva stavby";
    case UnrecordedBuilding: return "stavba nezapsaná v KN";
    case Unit: return "jednotka";
    case BuildingRight: return "právo stavby";
    case OnMap: return "souhlasí";
    case NotOnMap: return "nelze zobrazit";
    case Differs: return "LV a RUIAN se liší";
    case PointOnly: return "jen definiční bod";
    case Seal: return "plomba";
    case BankPledge: return "zástavní právo banky";
    case OtherPledge: return "zástavní právo jiného věřitele";
    case Execution: return "exekuce, insolvence apod.";
    case OtherRestriction: return "ostatní omezení";
    case RightsUnknown: return "nejsou známa";
    case FloodUnknown: return "nelze zjistit";
    case NoFlood: return "bez rizika";
    case FloodQ100: return "Q100";
    case FloodQ20: return "Q20";
    case FloodQ5: return "Q5";
    case Share: return "cena oceňovaného podílu";
    case Average: return "průměr";
    case NotPriceForming: return "necenotvorná";
    }
    return {};
}

QString wordsOf(const OverviewMarks &marks)
{
    static constexpr const char *parts[] = {"", "pozemek: ", "stavba: "};
    if (marks.size() == 2 && marks[0].sign == marks[1].sign)
        return wordsOf(marks[0].sign);
    QStringList words;
    for (const OverviewMark &mark : marks)
        if (mark.sign != OverviewSign::None)
            words += parts[mark.part] + wordsOf(mark.sign);
    return words.join(", ");
}
