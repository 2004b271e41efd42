#include "server/bank/sections.h"

using bank::addUnlessZero, bank::amount, bank::crowns;

namespace {

struct Rent {
    QString name;
    double ofSquareMetre, monthly, yearly;
};

// The rents are those of the valued share, their unit prices those of the whole.
void writeRent(XmlNode value, const AreaRow &row, const Rent &rent, const DKarta_Ceny &share)
{
    XmlNode node = bank::childOf(value, "Vynosy").add("Vynos");
    node.add("Nazev", rent.name);
    node.add("Podlazi", FormatPodlaziKod(row.umisteni_ID));
    node.add("Plocha", amount(row.vymera));
    node.add("Najem", amount(rent.ofSquareMetre * 12));
    node.add("MesicniNajem", amount(share.withShare(rent.monthly)));
    node.add("RocniNajem", amount(share.withShare(rent.yearly)));
}

void writeRents(XmlNode value, const DKartaBase &card)
{
    const DKarta_Vynosova &income = *card.GetVynosova();
    for (const DKarta_VynosPronajate &row : income.Pronajate) {
        // The document names no currency, and all its other amounts are crowns.
        const double rate = row.mena_kod == DKarta_VynosNajemce::EUR ? card.KursEUR : 1;
        writeRent(value, row, {row.kategorie_txt, row.najem_m2_mesic * rate, row.najem_mesic * rate, row.najem_rok},
                  card.CenyRekap);
    }
    for (const DKarta_VynosNepronajate &row : income.Nepronajate) {
        const QString name = row.nazev.isEmpty() ? *row.kategorie_txt : *row.kategorie_txt + " - " + *row.nazev;
        const double rent = row.ob_najem_m2_mesic;
        writeRent(value, row, {name, rent, rent * row.quantity(), row.najem_rok}, card.CenyRekap);
    }
}

// The cards that bring income.
std::vector<const DKartaBase *> incomeCards(const BankSource &source)
{
    std::vector<const DKartaBase *> cards;
    source.forEachCard([&cards](const DKartaBase &card, const auto &) {
        if (card.GetVynosova() && card.UsesVynosova())
            cards.push_back(&card);
    });
    return cards;
}

// In per cent: that of the main property, or the first one there is.
double rateOfCapitalisation(const BankSource &source, const std::vector<const DKartaBase *> &cards)
{
    const auto *mainIncome = source.mainPart<DKarta_Vynosova>();
    double rate = mainIncome ? mainIncome->kapitalizace : 0;
    for (const DKartaBase *card : cards)
        if (rate == 0)
            rate = card->GetVynosova()->kapitalizace;
    return rate;
}

// The income value is that of the valued shares, and so is all that it is worked out from.
DKarta_Ceny incomeOfShares(const BankSource &source)
{
    using C = DKarta_Ceny;
    DKarta_Ceny sum;
    for (const DKartaBase *card : source.valuedCards())
        if (const DKarta_Ceny &ceny = card->CenyRekap; ceny.uses(Method::Income, card->DK_Typ))
            for (const auto member :
                 {&C::VynosovaPrijem, &C::VynosovaHrubyVynos, &C::VynosovaZtratyNeobsazenost, &C::VynosovaNaklady,
                  &C::Vydaje_Udrzba, &C::Vydaje_Sprava, &C::Vydaje_Pojisteni, &C::Vydaje_Dan, &C::Vydaje_Investice})
                sum.*member += ceny.withShare(ceny.*member);
    return sum;
}

void writeExpenses(XmlNode value, const DKarta_Ceny &sums)
{
    value.add("NakladyNaUdrzbu", amount(sums.Vydaje_Udrzba));
    addUnlessZero(value, "NakladyNaSpravu", sums.Vydaje_Sprava, amount);
    addUnlessZero(value, "Pojisteni", sums.Vydaje_Pojisteni, amount);
    addUnlessZero(value, "DanZNemovitosti", sums.Vydaje_Dan, amount);
    addUnlessZero(value, "OstatniNaklady", sums.Vydaje_Investice, amount);
    value.add("NakladyCelkem", amount(sums.VynosovaNaklady));
}

} // namespace

void writeIncomeValue(XmlNode document, const BankSource &source)
{
    const DKarta_Ceny sums = incomeOfShares(source);
    const std::vector<const DKartaBase *> cards = incomeCards(source);
    XmlNode value = document.add("VynosovaHodnota").add("StavajiciStav").add("VH");
    value.add("FCIndex", "0");
    for (const DKartaBase *card : cards)
        writeRents(value, *card);

    value.add("HrubyVynosCelkem", amount(sums.VynosovaPrijem));
    value.add("DosahovaneProcentoPronajmutiProstor", amount(sums.occupancy()));
    value.add("UpravenyVynosCelkem", amount(sums.VynosovaHrubyVynos));
    writeExpenses(value, sums);
    value.add("CistyVynos", amount(sums.VynosovaHrubyVynos - sums.VynosovaNaklady));
    value.add("MiraKapitalizace", amount(rateOfCapitalisation(source, cards)));
    if (const auto *income = source.mainPart<DKarta_Vynosova>())
        value.add("Popis", income->komentar);
    value.add("VynosovaHodnota", crowns(source.current.income));
}
