#include "server/bank/sections.h"

using bank::addUnlessZero, bank::amount;

namespace {

struct Rent {
    QString name;
    double ofSquareMetre, monthly, yearly;
};

void writeRent(XmlNode value, const AreaRow &row, const Rent &rent)
{
    XmlNode node = bank::childOf(value, "Vynosy").add("Vynos");
    node.add("Nazev", rent.name);
    node.add("Podlazi", FormatPodlaziKod(row.umisteni_ID));
    node.add("Plocha", amount(row.vymera));
    node.add("Najem", amount(rent.ofSquareMetre * 12));
    node.add("MesicniNajem", amount(rent.monthly));
    node.add("RocniNajem", amount(rent.yearly));
}

void writeRents(XmlNode value, const DKarta_Vynosova &income, double rateOfEUR)
{
    for (const DKarta_VynosPronajate &row : income.Pronajate) {
        // The document names no currency, and all its other amounts are crowns.
        const double rate = row.mena_kod == DKarta_VynosNajemce::EUR ? rateOfEUR : 1;
        writeRent(value, row, {row.kategorie_txt, row.najem_m2_mesic * rate, row.najem_mesic * rate, row.najem_rok});
    }
    for (const DKarta_VynosNepronajate &row : income.Nepronajate) {
        const QString name = row.nazev.isEmpty() ? *row.kategorie_txt : *row.kategorie_txt + " - " + *row.nazev;
        const double rent = row.ob_najem_m2_mesic;
        writeRent(value, row, {name, rent, rent * row.quantity(), row.najem_rok});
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
    const DKarta_Ceny &sums = source.currentSums;
    const std::vector<const DKartaBase *> cards = incomeCards(source);
    XmlNode value = document.add("VynosovaHodnota").add("StavajiciStav").add("VH");
    value.add("FCIndex", "0");
    for (const DKartaBase *card : cards)
        writeRents(value, *card->GetVynosova(), card->KursEUR);

    value.add("HrubyVynosCelkem", amount(sums.VynosovaPrijem));
    value.add("DosahovaneProcentoPronajmutiProstor", amount(sums.occupancy()));
    value.add("UpravenyVynosCelkem", amount(sums.VynosovaHrubyVynos));
    writeExpenses(value, sums);
    value.add("CistyVynos", amount(sums.VynosovaHrubyVynos - sums.VynosovaNaklady));
    value.add("MiraKapitalizace", amount(rateOfCapitalisation(source, cards)));
    if (const auto *income = source.mainPart<DKarta_Vynosova>())
        value.add("Popis", income->komentar);
    value.add("VynosovaHodnota", amount(sums.VynosovaHodnota));
}
