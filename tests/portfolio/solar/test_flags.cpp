#include "foundation/files.h"
#include "foundation/job.h"
#include "portfolio/solar/flags.h"
#include "portfolio/solar/solarrecord.h"
#include "support/matchers.h"

#include <QTemporaryDir>

TEST(SolarFlags, AreThoseOfTheBuildingThatAPropertyIsOrHas)
{
    const QTemporaryDir folder;
    for (const quint64 id : {1, 2, 3}) {
        Solar_Nem record{.solar_check = true, .solar_nevhodne = id == 2, .path = solarFilePath(folder.path(), id)};
        record.changed = true;
        SaveSolarNem(record);
    }
    writeFileSafely(solarFilePath(folder.path(), 4), "<Jiny/>");

    LoadedSheets sheets;
    LV_Item &sheet = *sheets.items.emplace_back(std::make_unique<LV_Item>(sheets.list));
    sheet.Parcely.resize(2);
    sheet.Parcely[0].hasBuildingPart = true;
    sheet.Parcely[0].SOUCASTI_STAVBA.IdKN = 1;
    sheet.Parcely[1].IdKN = 3; // no building
    for (const quint64 id : {2, 4, 5})
        sheet.Stavby.emplace_back().IdKN = id;
    sheet.PravaStavby.emplace_back().SOUCASTI_STAVBA.IdKN = 3;
    Progress2 job;
    LoadSolarFlags(sheets, folder.path(), &job);

    QStringList noted;
    sheet.forEachProperty([&](PropertyKind, const auto &property) {
        noted += property.hasSolarData ? QString("%1%2").arg(property.solarReviewed).arg(property.solarUnsuitable)
                                       : QString();
    });
    EXPECT_EQ(noted, QStringList({"10", "", "11", "", "", "10"}));
    EXPECT_THAT(job.log(), mentions("5 staveb z toho 3 obsahuje"));
}
