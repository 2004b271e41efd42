#include "views/chapters/settings/expertparts.h"

#include "foundation/net/services.h"
#include "platform/webpage.h"

std::vector<PersonColumn> personColumns(const QString &activityTitle, bool editable)
{
    QStringList activities;
    for (const IdText &activity : ZP_Osoby::CinnostTable)
        activities += activity.text;
    const auto isEditable = [editable](const ZP_Osoby &) { return editable; };
    return {
        PersonColumn("Osoba", 200, &ZP_Osoby::Osoba).editIf(isEditable).needed().stretch(),
        PersonColumn("Oprávnění", 100, &ZP_Osoby::Znalec).editIf(isEditable).choices(ZP_Osoby::ZnalecTable),
        PersonColumn(activityTitle, 220, &ZP_Osoby::Cinnost)
            .editIf(isEditable)
            .suggestions(activities)
            .needed()
            .stretch(),
    };
}

void openLaw(ExpertLaw law)
{
    static constexpr const char *pages[] = {"/sb/2019/254", "/sb/2020/503", "/sb/2020/505"};
    platform::openWebPage(*services().laws + pages[int(law)]);
}
