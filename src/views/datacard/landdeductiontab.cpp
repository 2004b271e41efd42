#include "views/datacard/landdeductiontab.h"

namespace {

enum Control { Price = 1057, Area = 1243, Value = 1244 };

} // namespace

View_DKarta_Poz_Odpocet::View_DKarta_Poz_Odpocet(const CardKey &key, QWidget *parent)
    : CardTab(key, parent)
{
    using Deduction = DKarta_PozOdpocet;
    constexpr int width = 14;
    bindPart<Deduction>();
    form.wide(900);
    form.group("Odpočet hodnoty pozemku (od porovnávací metody)", 1245);
    form.check(1246, "odečíst pozemek", &Deduction::Odpocet);
    form.edit(Area, "Výměra", &Deduction::vymera).blankZero().unit("m2").columns(width);
    form.edit(Price, "cena /m2", &Deduction::cena_m2).blankZero().unit("Kč").columns(width);
    form.computed(Value, "Hodnota pozemku k odečtení", &Deduction::odpocet_hodnota).blankZero().unit("Kč");
    addHelp(1300, "Odpočet pozemku",
            "Záložka se nabídne pokud stavba stojí (i jen z části) na pozemku, který není součástí "
            "ocenění.\r\n\r\nKteré pozemky nejsou předmětem je vidět na záložce Informace.\r\n\r\nZda odečtení ceny "
            "pozemku použít a s jakou výměrou a cenou je na odhadci.\r\n\r\nTato hodnota pozemku se odečte od "
            "porovnávací hodnoty nemovitosti.\r\n\r\nNákladová hodnota není tímto odečtem ovlivněna.\r\n(Pozemek je "
            "dostatečně zohledněn v nákladové ceně pozemku.)\r\n\r\nPokud se dělá i výnosová metoda, tak musí odhadce "
            "s chybějícím pozemkem vypořádat přímo v ní.\r\n(např. v rámci výdajů)\r\n\r\n");
}

// A deduction that is switched off keeps its value, which then doesn't count.
void View_DKarta_Poz_Odpocet::calculate()
{
    if (deduction().Odpocet)
        deduction().Calculate();
}

void View_DKarta_Poz_Odpocet::showCard()
{
    form.between(Area, Value).setEnabled(deduction().Odpocet);
    for (const Control input : {Area, Price})
        form[input].needed(deduction().Odpocet ? "Vyplňte" : "");
}
