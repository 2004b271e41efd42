#include "wsdp/deedorder.h"

#include "foundation/user.h"
#include "wsdp/login.h"
#include "wsdp/search.h"

static constexpr const char *caption = "Objednávka listin";

int FindListinyByRizeni(const KN_Rizeni &rizeni)
{
    int added = 0;
    for (const WSDP_LIST_Item &deed : findDeeds(rizeni))
        added += wsdpOrderLists().deeds.add(deed);
    return added;
}

static bool goOnToOrder(int added, const KN_Rizeni &rizeni)
{
    const QString news = added == 0   ? "Listina už je v seznamu listin k objednání"
                         : added == 1 ? "Listina byla přidána do seznamu listin k objednání"
                                      : QString("Do seznamu listin k objednání bylo přidáno %1 listin.\r\n"
                                                "Pod kódem řízení %2 jich bylo nalezeno více.")
                                            .arg(added)
                                            .arg(rizeni.label());
    return user::confirmCautiously(news + "\r\n(ČÚZK KN - Objednat data - Listiny).\r\n\r\nPřejít k objednávce ?",
                                   caption, user::Icon::Information);
}

bool offerDeedForOrder(const KN_JPV_Listina &deed)
{
    const KN_Rizeni &rizeni = deed.IDENT_RIZENI;
    QString description;
    deed.FormatText(description);
    const QString heading = rizeni.label() + ' ' + description + "\r\n\r\n";

    if (!g_WsdpLogin.isLoggedIn()) {
        user::error(heading + "Pro objednávku listin se přihlaste k webovým službám dálkového přístupu KN.", caption);
        return false;
    }
    if (!user::confirm(heading + "Zařadit listinu do objednávky ?", caption))
        return false;
    if (deed.LISTIN_ID)
        return goOnToOrder(wsdpOrderLists().deeds.add({deed.LISTIN_ID, rizeni, description}), rizeni);
    const int added = FindListinyByRizeni(rizeni);
    const bool isListed = std::ranges::count(wsdpOrderLists().deeds.items, rizeni, &WSDP_LIST_Item::rizeni);
    return isListed && goOnToOrder(added, rizeni); // otherwise none was found
}
