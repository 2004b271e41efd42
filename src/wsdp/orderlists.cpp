#include "wsdp/orderlists.h"

#include "wsdp/holdings.h"
#include "wsdp/login.h"

#include <QRegularExpression>

#include <map>

std::vector<WSDP_CENY_LIST_Item> g_WsdpPreparedPrices;

QString WsdpOrderState::text() const
{
    const QString begun = !firstReport ? "" : isHad ? "XML je objednáno. PDF: " : "XML je objednáno, zbývá PDF. ";
    return (begun + message).simplified();
}

WsdpSubject WSDP_LV_Item::subject() const
{
    return {.kind = WsdpKind::Sheet, .id = lvId, .KU_Kod = KU_Kod, .LV_Cislo = LV_Cislo, .name = property};
}

WsdpSubject WSDP_PV_Item::subject() const
{
    return {.kind = WsdpKind::Overview, .id = osId, .name = name};
}

WsdpSubject WSDP_CENY_LIST_Item::subject() const
{
    return {.kind = WsdpKind::Prices, .KU_Kod = KU_Kod, .rok = rok, .mesicOd = mesicOd, .mesicDo = mesicDo};
}

WsdpSubject WSDP_LIST_Item::subject() const
{
    static const QRegularExpression birthNumber("[0-9]{6}[/ ]?[0-9]{3,4}");
    constexpr int mostRead = 60;
    const QString name = QString(popis).remove(birthNumber).simplified();
    return {.kind = WsdpKind::Deed, .id = LISTIN_ID, .rizeni = rizeni, .name = name.left(mostRead)};
}

WsdpOrderLists &wsdpOrderLists()
{
    static std::map<std::pair<QString, bool>, WsdpOrderLists> lists;
    const WsdpAccount &account = g_WsdpLogin.account();
    return lists[{account.user, account.isTrial()}];
}

// Adds each run of the item's months that the list doesn't have yet.
static void addMissingMonths(WsdpOrderList<WSDP_CENY_LIST_Item> &list, const WSDP_CENY_LIST_Item &wanted,
                             const std::function<bool(const WsdpSubject &)> &isHad = {})
{
    bool inRun = false;
    for (WSDP_CENY_LIST_Item month = wanted; month.mesicOd <= wanted.mesicDo; ++month.mesicOd) {
        month.mesicDo = month.mesicOd;
        const bool added = !(isHad && isHad(month.subject())) && list.add(month);
        if (added && inRun) {
            list.items.pop_back();
            list.items.back().mesicDo = month.mesicDo;
        }
        inRun = added;
    }
}

bool addPricePeriod(quint32 obec, quint32 KU_Kod, QDate from, QDate to)
{
    auto &list = wsdpOrderLists().prices;
    const std::size_t before = list.items.size();
    for (int year = from.year(); year <= to.year(); ++year)
        addMissingMonths(list, {obec, KU_Kod, quint32(year), quint32(year == from.year() ? from.month() : 1),
                                quint32(year == to.year() ? to.month() : 12)});
    return list.items.size() > before;
}

bool takePreparedPrices()
{
    if (!g_WsdpLogin.isLoggedIn() || g_WsdpPreparedPrices.empty())
        return false;
    const WsdpHoldings known(g_WsdpLogin.account());
    bool hasSome = false;
    for (const WSDP_CENY_LIST_Item &item : std::exchange(g_WsdpPreparedPrices, {}))
        addMissingMonths(wsdpOrderLists().prices, item, [&](const WsdpSubject &month) {
            const bool isHad = !known.whyNotOrder(month).isEmpty();
            hasSome |= isHad;
            return isHad;
        });
    return hasSome;
}
