// The order in which each kind of card works out its methods, and what of them its recapitulation takes over.
#include "datacard/cardparts.h"
#include "datacard/facts/changes.h"
#include "foundation/rounding.h"
#include "valuation/comparables.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"

namespace {

// ---- the methods

void calculateIncome(DKartaBase &card, DKarta_Vynosova &income, const AreaSums &categorySums, const CardBasis &basis)
{
    income.CalculatePronajate(card.ke_dni.year, card.KursEUR);
    for (DKarta_VynosNepronajate &row : income.Nepronajate)
        income.CalculateNepronajate(row, *basis.valuation.rentEvaluation);
    income.Calculate(categorySums, card.CenyRekap.ReprodukcniHodnota);
}

void calculateMethods(DKartaStavba &card, const CardBasis &basis)
{
    card.TechStav.UpdateStari(card.ke_dni);
    card.Nakladova.Calculate(card.Prostor, card.TechStav.opotrebeni, card.CenyRekap.VecnaJednotka,
                             basis.valuation.metodika->pripojky_proc);
    card.NakladovaP.Calculate(card.parcelaKN.VYMERA_PARCELY);
    if (card.addsLandValue())
        card.PorovnavaciP.Calculate(card.parcelaKN.VYMERA_PARCELY, card.IdKN, basis);
    card.Vymery.Calculate(*basis.valuation.marketEvaluation);
    calculateIncome(card, card.Vynosova, card.Vymery.categorySums, basis);
}

void calculateMethods(DKartaParcela &card, const CardBasis &basis)
{
    card.NakladovaP.Calculate(card.parcelaKN.VYMERA_PARCELY);
    card.PorovnavaciP.Calculate(card.parcelaKN.VYMERA_PARCELY, card.IdKN, basis);
    calculateIncome(card, card.Vynosova, {}, basis);
}

void calculateMethods(DKartaJednotka &card, const CardBasis &basis)
{
    card.TechStav.UpdateStari(card.ke_dni);
    card.Vymery.Calculate(*basis.valuation.marketEvaluation);
    card.Nakladova.Calculate(card.Vymery, card.TechStav.opotrebeni);
    calculateIncome(card, card.Vynosova, card.Vymery.categorySums, basis);
}

void calculateMethods(DKartaPS &, const CardBasis &) {}

// True when an analysis has lost a price that it gave to the card.
bool notePriceOrigins(DKartaBase &card, const PosudekData &valuation)
{
    const auto *building = card.as<DKartaStavba>();
    Changes lost;
    if (auto *areas = card.GetVymery())
        lost.note(noteOrigins(areas->Ceny, areas->Ceny_Lock, *valuation.marketEvaluation));
    if (auto *land = findPart<DKarta_PorovnavaciP>(card); land && (!building || building->addsLandValue()))
        lost.note(land->noteOrigins(*valuation.marketEvaluation));
    if (auto *income = card.GetVynosova())
        lost.note(noteOrigins(income->Ceny, income->Ceny_Lock, *valuation.rentEvaluation));
    return lost.any();
}

// ---- their results; what is simply assigned doesn't count as a change

void takeLandCost(DKarta_Ceny &ceny, const DKarta_NakladovaP &land, quint32 area, Changes &changes)
{
    changes.store(ceny.NakladovaParcelaHodnota, land.vecna_hodnota_parcela);
    changes.store(ceny.NakladovaParcelaVymera, area);
    changes.store(ceny.NakladovaParcelaJCena, land.vecna_cena_m2);
}

void takeComparison(DKarta_Ceny &ceny, const DKarta_Vymery &areas, Changes &changes)
{
    changes.store(ceny.PorovnavaciHodnota, areas.PorovnavaciHodnota);
    changes.store(ceny.PorovnavaciPlocha, areas.PorovnavaciPlocha);
    changes.store(ceny.PorovnavaciCena, areas.PorovnavaciCena);
}

void takeCompletion(DKarta_Ceny &ceny, const DKarta_Provedeni &construction, Changes &changes)
{
    if (construction.isUnfinished()) {
        changes.store(ceny.Dokonceno, construction.Dokonceno);
        changes.store(ceny.Naklady_na_dokonceni, construction.Naklady);
    } else {
        ceny.Dokonceno = 100;
        ceny.Naklady_na_dokonceni = 0;
    }
}

void takeResults(DKartaStavba &card, Changes &changes)
{
    DKarta_Ceny &ceny = card.CenyRekap;
    const double quantity = ceny.VecnaJednotka ? card.Prostor.zplocha : card.Prostor.obestaveny_prostor;
    changes.store(ceny.VecnaHodnota, card.Nakladova.vecna_hodnota);
    changes.store(ceny.ReprodukcniHodnota, card.Nakladova.reprodukcni_hodnota);
    changes.store(ceny.VecnaVymera, quantity);
    changes.store(ceny.VecnaJCena, quantity != 0 ? roundHalfUp(ceny.ReprodukcniHodnota / quantity, 0.01) : 0);
    changes.store(ceny.VecnaOpotrebeni, card.TechStav.opotrebeni);
    changes.store(ceny.VecnaJCena_IsPrumer, card.Nakladova.casti_cena);
    changes.store(ceny.obestaveny_prostor, card.Prostor.obestaveny_prostor);
    changes.store(ceny.zplocha_1NP, card.Prostor.zplocha_1NP);
    takeCompletion(ceny, card.Provedeni, changes);

    if (card.DK_Typ == CardType::BuildingOnParcel) {
        takeLandCost(ceny, card.NakladovaP, card.parcelaKN.VYMERA_PARCELY, changes);
        ceny.NakladovaParcelaJCena_IsPrumer = card.NakladovaP.isAverage();
    } else {
        ceny.NakladovaParcelaHodnota = ceny.NakladovaParcelaJCena = 0;
        ceny.NakladovaParcelaVymera = 0;
    }

    takeComparison(ceny, card.Vymery, changes);
    changes.store(ceny.Porovnavaci_Odpocet_Pozemek, card.PozOdpocet.Odpocet ? card.PozOdpocet.odpocet_hodnota : 0);
    changes.store(ceny.Porovnavaci_Pripocet_Pozemek,
                  card.addsLandValue() ? card.PorovnavaciP.porovnavaci_hodnota_parcela : 0);
    changes.store(ceny.Porovnavaci_ZapocitatelnaPlocha, card.Vymery.ZapocitatelnaPlocha);
    changes.store(ceny.Porovnavaci_Stani_ks, card.Vymery.Stani_ks);
    changes.store(ceny.Porovnavaci_Stani_m2, card.Vymery.Stani_m2);
}

void takeResults(DKartaParcela &card, Changes &changes)
{
    DKarta_Ceny &ceny = card.CenyRekap;
    ceny.VecnaJednotka = false;
    ceny.VecnaHodnota = ceny.ReprodukcniHodnota = ceny.VecnaVymera = ceny.VecnaJCena = ceny.VecnaOpotrebeni = 0;
    takeLandCost(ceny, card.NakladovaP, card.parcelaKN.VYMERA_PARCELY, changes);
    changes.store(ceny.NakladovaParcelaJCena_IsPrumer, card.NakladovaP.isAverage());

    const DKarta_PorovnavaciP &land = card.PorovnavaciP;
    constexpr double halfOfLastDecimal = 0.00005; // of the four that a file keeps
    changes.store(ceny.PorovnavaciHodnota, land.porovnavaci_hodnota_parcela);
    changes.store(ceny.PorovnavaciPlocha, card.parcelaKN.VYMERA_PARCELY);
    if (!(std::abs(ceny.PorovnavaciCena - land.porovnavaci_cena_m2) < halfOfLastDecimal))
        changes.store(ceny.PorovnavaciCena, land.porovnavaci_cena_m2);
    changes.store(ceny.PorovnavaciCena_IsPrumer, land.isAverage());
    ceny.PorovnavaciMinusPozemek = 0;
    const bool isCompared = ceny.UsesPorovnavaci(card.DK_Typ);
    changes.store(ceny.Porovnavaci_Stani_ks, isCompared ? land.Stani_ks : 0);
    changes.store(ceny.Porovnavaci_Stani_m2, isCompared ? land.Stani_m2 : 0);
}

void takeResults(DKartaJednotka &card, Changes &changes)
{
    DKarta_Ceny &ceny = card.CenyRekap;
    ceny.VecnaJednotka = true;
    changes.store(ceny.ReprodukcniHodnota, card.Nakladova.reprodukcni_hodnota);
    changes.store(ceny.VecnaHodnota, card.Nakladova.vecna_hodnota);
    changes.store(ceny.VecnaVymera, card.Nakladova.vymera);
    changes.store(ceny.VecnaJCena, card.Nakladova.cena_m2);
    changes.store(ceny.VecnaOpotrebeni, card.TechStav.opotrebeni);
    takeCompletion(ceny, card.Provedeni, changes);

    const auto priceOf = [](const auto &accessory) { return accessory.used ? double(accessory.cena) : 0; };
    takeComparison(ceny, card.Vymery, changes);
    changes.store(ceny.Jednotka_Garaze, priceOf(card.Prislusenstvi.Stani_vnitrni));
    changes.store(ceny.Jednotka_Stani, priceOf(card.Prislusenstvi.Stani_venkovni));
    changes.store(ceny.Jednotka_Predzahradka, priceOf(card.Prislusenstvi.Predzahradka));
}

void takeResults(DKartaPS &, Changes &) {}

double &expenseSum(DKarta_Ceny &ceny, QStringView name)
{
    if (name == expense::maintenance)
        return ceny.Vydaje_Udrzba;
    if (name == expense::administration)
        return ceny.Vydaje_Sprava;
    if (name == expense::insurance)
        return ceny.Vydaje_Pojisteni;
    return name == expense::propertyTax ? ceny.Vydaje_Dan : ceny.Vydaje_Investice;
}

} // namespace

bool DKartaBase::Recalculate(const CardBasis &basis)
{
    visit([&basis](auto &card) { calculateMethods(card, basis); });
    changed |= notePriceOrigins(*this, basis.valuation);
    return UpdateCeny();
}

bool DKartaBase::RecalculateFully(const CardBasis &basis)
{
    const double formerReproduction = CenyRekap.ReprodukcniHodnota;
    Changes changes;
    changes.note(Recalculate(basis));
    if (CenyRekap.ReprodukcniHodnota != formerReproduction)
        changes.note(Recalculate(basis));
    return changes.any();
}

bool DKartaBase::UpdateCeny()
{
    if (GetKind() == CardKind::BuildingRight)
        return false;
    Changes changes;
    visit([&changes](auto &card) { takeResults(card, changes); });
    changes.note(UpdateVynosCeny(*GetVynosova()));
    changes.note(CenyRekap.UpdateCena(DK_Typ));
    return changes.any();
}

bool DKartaBase::UpdateVynosCeny(const DKarta_Vynosova &income)
{
    DKarta_Ceny &ceny = CenyRekap;
    const double area = income.pronajate_m2 + income.nepronajate_m2;
    Changes changes;
    changes.store(ceny.VynosovaHodnota, income.vynosova_hodnota);
    changes.store(ceny.VynosovaPlocha, area);
    changes.store(ceny.VynosovaPrijem, income.prijem_celkem);
    changes.store(ceny.VynosovaHrubyVynos, income.prijem_hruby);
    changes.store(ceny.VynosovaZtratyNeobsazenost, income.ztraty_neobsazenost);
    changes.store(ceny.VynosovaPronajato, area != 0 ? roundHalfUp(income.pronajate_m2 / area * 100) : 0);
    changes.store(ceny.VynosovaNaklady, income.vydaje);
    changes.store(ceny.VynosovaKapitalizace, income.kapitalizace);

    ceny.Vydaje_Udrzba = ceny.Vydaje_Sprava = ceny.Vydaje_Pojisteni = ceny.Vydaje_Dan = ceny.Vydaje_Investice = 0;
    for (const DKarta_VynosVydaje &item : income.Vydaje)
        expenseSum(ceny, *item.vydaj_nazev) += item.vydaj_castka;
    return changes.any();
}
