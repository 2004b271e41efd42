#include "views/datacard/finalmethod.h"

#include "foundation/user.h"
#include "toolkit/forms/formitem.h"
#include "toolkit/forms/menu.h"

namespace {

struct MethodLook {
    const char *name; // in the sentences about it
    const char *icon;
};
// By the methods' codes.
constexpr MethodLook methodLooks[] = {
    {"POROVNÁVACÍ", "method-comparative"}, {"VÝNOSOVOU", "method-income"}, {"NÁKLADOVOU", "method-cost"}};

QString nameOf(Method method)
{
    return methodLooks[int(method)].name;
}

QString iconOf(Method method, bool isChosen)
{
    if (method == Method::None)
        return "dialog-error";
    return methodLooks[int(method)].icon + QString(isChosen && method != Method::Cost ? "-chosen" : "");
}

Method finalMethod(DKartaBase &card, bool future, bool ignoreLocks)
{
    const FinalMethods methods = card.CenyRekap.GetFinalMethods(card.DK_Typ, ignoreLocks);
    return future ? methods.future : methods.current;
}

Method &lockOf(DKarta_Ceny &ceny, bool future)
{
    return future ? ceny.budouci_metoda_lock : ceny.soucasna_metoda_lock;
}

} // namespace

void showFinalMethod(FormItem &button, DKartaBase &card, bool future)
{
    const Method method = finalMethod(card, future, false);
    const bool isChosen = card.CenyRekap.isMethodChosen(future);
    const QString price = future ? "Budoucí cena" : "Současná cena";
    const QString text =
        method == Method::None
            ? QString(future ? "Budoucí" : "Současnou") + " cenu nelze stanovit.\n("
                  + (card.CenyRekap.Necenotvorna ? "nemovitost je označená jako necenotvorná"
                                                 : "není povolena odpovídající metoda")
                  + ')'
            : price + " se stanoví " + nameOf(method) + " metodou\n"
                  + (isChosen ? "(nastaveno ručně bez ohledu na metodiku)" : "(podle nastavení v metodice)");
    button.icon(iconOf(method, isChosen), 20).tip(price + " - použitá metoda\n\n" + text);
    button.setVisible(future ? card.CenyRekap.hasFutureState() : card.CenyRekap.hasCurrentState());
}

bool chooseFinalMethod(FormItem &button, DKartaBase &card, bool future)
{
    DKarta_Ceny &ceny = card.CenyRekap;
    if (!ceny.mayLockMethod(future)) {
        user::error("Měnit metodu pro stanovení závěrečné ceny lze pouze pro TRŽNÍ nebo LIKVIDAČNÍ hodnotu\n(viz "
                    "nastavení metodiky)",
                    "Závěrečná cena");
        return false;
    }
    ChoiceMenu menu;
    menu.heading(future ? "Budoucí stav - závěrečná cena: " : "Současný stav - závěrečná cena: ").line();
    menu.add(int(Method::None), "Podle nastavení metodiky", iconOf(finalMethod(card, future, true), false)).line();
    for (const Method method : {Method::Comparative, Method::Income})
        if (ceny.uses(method, card.DK_Typ))
            menu.add(int(method), "Použít " + nameOf(method) + " metodu (bez ohledu na metodiku)",
                     iconOf(method, true));
    const auto chosen = menu.choose(button.widget(), ChoiceMenu::Below);
    if (chosen)
        lockOf(ceny, future) = Method(*chosen);
    return chosen.has_value();
}
