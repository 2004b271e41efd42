#include "datacard/methods/recapitulation.h"

#include "datacard/facts/changes.h"
#include "foundation/rounding.h"

std::span<const Field> DKarta_Ceny::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_Ceny::SB_stav>("SB_stav"),
        field<&DKarta_Ceny::soucasna_metoda_lock>("soucasna_metoda_lock", {.isSigned = true}),
        field<&DKarta_Ceny::budouci_metoda_lock>("budouci_metoda_lock", {.isSigned = true}),
        field<&DKarta_Ceny::Necenotvorna>("Necenotvorna"),
        field<&DKarta_Ceny::Podil_Vypocet>("Podil_Vypocet"),
        field<&DKarta_Ceny::Podil_koeficient>("Podil_koeficient"),
        field<&DKarta_Ceny::Podil_Zadan>("Podil_Zadan"),
        field<&DKarta_Ceny::Podil_Hodnota>("Podil_Hodnota"),
        field<&DKarta_Ceny::Cena>("Cena", {.decimals = 2}),
        field<&DKarta_Ceny::Cena_Budouci>("Cena_Budouci", {.decimals = 2}),
        field<&DKarta_Ceny::VecnaHodnota>("VecnaHodnota", {.decimals = 2}),
        field<&DKarta_Ceny::ReprodukcniHodnota>("ReprodukcniHodnota", {.decimals = 2}),
        field<&DKarta_Ceny::VecnaVymera>("VecnaVymera"),
        field<&DKarta_Ceny::VecnaJednotka>("VecnaJednotka"),
        field<&DKarta_Ceny::VecnaJCena>("VecnaJCena"),
        field<&DKarta_Ceny::VecnaOpotrebeni>("VecnaOpotrebeni"),
        field<&DKarta_Ceny::VecnaJCena_IsPrumer>("VecnaJCena_IsPrumer"),
        field<&DKarta_Ceny::NakladovaParcelaHodnota>("NakladovaParcelaHodnota", {.decimals = 2}),
        field<&DKarta_Ceny::NakladovaParcelaVymera>("NakladovaParcelaVymera"),
        field<&DKarta_Ceny::NakladovaParcelaJCena>("NakladovaParcelaJCena"),
        field<&DKarta_Ceny::NakladovaParcelaJCena_IsPrumer>("NakladovaParcelaJCena_IsPrumer"),
        field<&DKarta_Ceny::PorovnavaciHodnota>("PorovnavaciHodnota", {.decimals = 2}),
        field<&DKarta_Ceny::PorovnavaciPlocha>("PorovnavaciPlocha"),
        field<&DKarta_Ceny::PorovnavaciCena>("PorovnavaciCena", {.decimals = 4}),
        field<&DKarta_Ceny::PorovnavaciMinusPozemek>("PorovnavaciMinusPozemek"),
        field<&DKarta_Ceny::PorovnavaciCena_IsPrumer>("PorovnavaciCena_IsPrumer"),
        field<&DKarta_Ceny::Porovnavaci_Odpocet_Pozemek>("Porovnavaci_Odpocet_Pozemek"),
        field<&DKarta_Ceny::Porovnavaci_Pripocet_Pozemek>("Porovnavaci_Pripocet_Pozemek"),
        field<&DKarta_Ceny::Porovnavaci_ZapocitatelnaPlocha>("Porovnavaci_ZapocitatelnaPlocha"),
        field<&DKarta_Ceny::Porovnavaci_Stani_ks>("Porovnavaci_Stani_ks"),
        field<&DKarta_Ceny::Porovnavaci_Stani_m2>("Porovnavaci_Stani_m2"),
        field<&DKarta_Ceny::VynosovaHodnota>("VynosovaHodnota", {.decimals = 2}),
        field<&DKarta_Ceny::VynosovaPlocha>("VynosovaPlocha"),
        field<&DKarta_Ceny::VynosovaPrijem>("VynosovaPrijem", {.decimals = 2}),
        field<&DKarta_Ceny::VynosovaHrubyVynos>("VynosovaHrubyVynos", {.decimals = 2}),
        field<&DKarta_Ceny::VynosovaZtratyNeobsazenost>("VynosovaZtratyNeobsazenost", {.decimals = 2}),
        field<&DKarta_Ceny::VynosovaNaklady>("VynosovaNaklady", {.decimals = 2}),
        field<&DKarta_Ceny::VynosovaKapitalizace>("VynosovaKapitalizace"),
        field<&DKarta_Ceny::VynosovaPronajato>("VynosovaPronajato"),
        field<&DKarta_Ceny::obestaveny_prostor>("obestaveny_prostor"),
        field<&DKarta_Ceny::zplocha_1NP>("zplocha_1NP"),
        field<&DKarta_Ceny::Jednotka_Garaze>("Jednotka_Garaze"),
        field<&DKarta_Ceny::Jednotka_Stani>("Jednotka_Stani"),
        field<&DKarta_Ceny::Jednotka_Predzahradka>("Jednotka_Predzahradka"),
        field<&DKarta_Ceny::SB_vypocet>("SB_vypocet"),
        field<&DKarta_Ceny::Dokonceno>("Dokonceno"),
        field<&DKarta_Ceny::Naklady_na_dokonceni>("Naklady_na_dokonceni"),
        field<&DKarta_Ceny::Komentar>("Komentar"),
        field<&DKarta_Ceny::K1>("K1"),
        field<&DKarta_Ceny::K2>("K2"),
        field<&DKarta_Ceny::K3>("K3"),
        field<&DKarta_Ceny::soucasna>("MetodikaCena"),
        field<&DKarta_Ceny::budouci>("MetodikaCena_Budouci"),
        inMemory<&DKarta_Ceny::Podil_Text>(),
        inMemory<&DKarta_Ceny::Vydaje_Udrzba>(),
        inMemory<&DKarta_Ceny::Vydaje_Sprava>(),
        inMemory<&DKarta_Ceny::Vydaje_Pojisteni>(),
        inMemory<&DKarta_Ceny::Vydaje_Dan>(),
        inMemory<&DKarta_Ceny::Vydaje_Investice>(),
    };
    return table;
}

// ---- the choice of the method

bool DKarta_Ceny::uses(Method method, CardType type) const
{
    const bool land = isLand(type);
    if (!land && !isBuildingOrUnit(type))
        return false;
    switch (method) {
    case Method::Cost: return soucasna.Nakladova != 0;
    case Method::Comparative: return !Necenotvorna && (land ? soucasna.Porovnavaci_poz : soucasna.Porovnavaci);
    case Method::Income: return !Necenotvorna && (land ? soucasna.Vynosova_poz : soucasna.Vynosova);
    default: return false;
    }
}

static bool isMarketMethod(Method method)
{
    return method == Method::Comparative || method == Method::Income;
}

static Method marketMethod(const MetodikaCena &choice, CardType type)
{
    if (isLand(type))
        return Method(choice.Cena_trzni_pozemky);
    if (isBuilding(type))
        return Method(choice.Cena_trzni_stavby);
    if (type == CardType::Unit)
        return Method(choice.Cena_trzni_jednotky);
    return type == CardType::BuildingRight ? Method(choice.Cena_trzni_ps) : Method::None;
}

static bool permitsLock(const MetodikaCena &choice)
{
    return choice.Cena_typ == MetodikaCena::MarketValue || choice.Cena_typ == MetodikaCena::LiquidationValue;
}

FinalMethods DKarta_Ceny::GetFinalMethods(CardType type, bool ignoreLocks)
{
    const auto choose = [&](const MetodikaCena &choice, Method &lock) {
        if (choice.Cena_typ > MetodikaCena::LiquidationValue)
            return Method::None;
        if (choice.Cena_typ == MetodikaCena::CostValue) {
            lock = Method::None;
            return uses(Method::Cost, type) ? Method::Cost : Method::None;
        }
        if (isMarketMethod(lock) && !uses(lock, type))
            lock = Method::None;
        const bool isLocked = isMarketMethod(lock) && !ignoreLocks && permitsLock(choice);
        const Method method = isLocked ? lock : marketMethod(choice, type);
        return isMarketMethod(method) && uses(method, type) ? method : Method::None;
    };
    return {hasCurrentState() ? choose(soucasna, soucasna_metoda_lock) : Method::None,
            choose(budouci, budouci_metoda_lock)};
}

bool DKarta_Ceny::mayLockMethod(bool future) const
{
    return permitsLock(future ? budouci : soucasna);
}

bool DKarta_Ceny::isMethodChosen(bool future) const
{
    return mayLockMethod(future) && (future ? budouci_metoda_lock : soucasna_metoda_lock) != Method::None;
}

// ---- the values

double DKarta_Ceny::occupancy() const
{
    if (VynosovaZtratyNeobsazenost == 0 || VynosovaPrijem == 0)
        return 100;
    return roundHalfUp((VynosovaPrijem - VynosovaZtratyNeobsazenost) / VynosovaPrijem * 100);
}

double DKarta_Ceny::valueBy(Method method) const
{
    switch (method) {
    case Method::Comparative: return comparativeValue();
    case Method::Income: return VynosovaHodnota;
    case Method::Cost: return NakladovaParcelaHodnota + VecnaHodnota;
    default: return 0;
    }
}

bool DKarta_Ceny::UpdateCena(CardType type)
{
    const auto [current, future] = GetFinalMethods(type);
    Changes changes;
    // The cost value of an unfinished building is not reduced.
    changes.store(Cena, isMarketMethod(current) ? currentValueBy(current) : valueBy(current));
    changes.store(Cena_Budouci, valueBy(future));
    return changes.any();
}

double DKarta_Ceny::comparativeValue() const
{
    return PorovnavaciHodnota + Porovnavaci_Odpocet_Pozemek + Porovnavaci_Pripocet_Pozemek + Jednotka_Garaze
           + Jednotka_Stani + Jednotka_Predzahradka;
}

bool DKarta_Ceny::comparesLandAlone() const
{
    return Porovnavaci_Pripocet_Pozemek != 0 && comparativeValue() == Porovnavaci_Pripocet_Pozemek;
}

double DKarta_Ceny::GetPorovnavaciHodnota(bool future, bool applyShare, bool applyState,
                                          std::optional<quint32> zaokrouhlovani) const
{
    double value = applyState && !future ? currentValueBy(Method::Comparative) : comparativeValue();
    if (applyShare)
        value = withShare(value);
    return zaokrouhlovani ? RoundPrice(value, *zaokrouhlovani) : value;
}

// ---- the current state of an unfinished building

bool DKarta_Ceny::fitsProgress(double value) const
{
    if (SB_stav == FutureState)
        return false;
    if (SB_stav == BothStates && SB_vypocet == ByCompletion)
        return Dokonceno >= 0 && Dokonceno <= 100;
    if (SB_stav == BothStates && SB_vypocet == ByCostsToComplete)
        return Naklady_na_dokonceni == 0 || Naklady_na_dokonceni <= value;
    return true;
}

static double deriveCurrentValue(const DKarta_Ceny &ceny, double value, double land)
{
    if (value == 0 || !ceny.fitsProgress(value))
        return 0; // also where the land alone has a guide price
    if (ceny.SB_stav == DKarta_Ceny::BothStates && ceny.SB_vypocet == DKarta_Ceny::ByCompletion)
        return land + (value - land) * ceny.Dokonceno / 100;
    if (ceny.SB_stav == DKarta_Ceny::BothStates && ceny.SB_vypocet == DKarta_Ceny::ByCostsToComplete)
        return value - ceny.Naklady_na_dokonceni;
    return value;
}

static bool namesLand(const DKarta_Ceny &ceny, Method method)
{
    return method == Method::Comparative && ceny.Porovnavaci_Pripocet_Pozemek != 0;
}

double DKarta_Ceny::landWithin(Method method) const
{
    return namesLand(*this, method) ? Porovnavaci_Pripocet_Pozemek : NakladovaParcelaHodnota;
}

bool DKarta_Ceny::needsGuidePrice(CardType type) const
{
    const auto lacksLand = [&](Method method) {
        return uses(method, type) && valueBy(method) != 0 && !namesLand(*this, method);
    };
    return type == CardType::BuildingOnParcel && SB_stav == BothStates && SB_vypocet == ByCompletion
           && (lacksLand(Method::Comparative) || lacksLand(Method::Income));
}

double DKarta_Ceny::currentValueBy(Method method) const
{
    return deriveCurrentValue(*this, valueBy(method), landWithin(method));
}

double DKarta_Ceny::currentBuildingCost() const
{
    return deriveCurrentValue(*this, VecnaHodnota, 0);
}

// ---- the valued share

double DKarta_Ceny::withShare(double value) const
{
    if (Podil_Zadan && Podil_Vypocet == PlainShare)
        return value * Podil_Hodnota;
    if (Podil_Zadan && Podil_Vypocet == AdjustedShare)
        return value * Podil_Hodnota * (Podil_koeficient / 100 + 1);
    return value;
}

double DKarta_Ceny::priceOfShare(bool future) const
{
    const bool hasState = hasCurrentState() || (future && hasFutureState());
    return Necenotvorna || !hasState ? 0 : withShare(future ? Cena_Budouci : Cena);
}

double DKarta_Ceny::buildingCostOfShare(bool future) const
{
    return withShare(future ? VecnaHodnota : currentBuildingCost());
}

double DKarta_Ceny::incomeValueOfShare(bool future) const
{
    return withShare(future ? VynosovaHodnota : currentValueBy(Method::Income));
}

void DKarta_Ceny::AddToSum(CardType type, bool future, DKarta_Ceny &sum) const
{
    using C = DKarta_Ceny;
    const auto addAsTheyAre = [&](auto... members) { ((sum.*members += this->*members), ...); };

    sum.Cena += priceOfShare(future);
    if (uses(Method::Cost, type) && isBuildingOrUnit(type)) {
        sum.VecnaHodnota += buildingCostOfShare(future);
        sum.ReprodukcniHodnota += withShare(ReprodukcniHodnota);
        addAsTheyAre(&C::VecnaVymera);
    }
    if (uses(Method::Cost, type) && includesLand(type))
        sum.NakladovaParcelaHodnota += withShare(NakladovaParcelaHodnota);
    if (uses(Method::Comparative, type)) {
        sum.PorovnavaciHodnota += GetPorovnavaciHodnota(future, true, true);
        addAsTheyAre(&C::PorovnavaciPlocha);
    }
    if (uses(Method::Income, type)) {
        sum.VynosovaHodnota += incomeValueOfShare(future);
        addAsTheyAre(&C::VynosovaPrijem, &C::VynosovaHrubyVynos, &C::VynosovaZtratyNeobsazenost, &C::VynosovaNaklady,
                     &C::VynosovaPlocha);
        addAsTheyAre(&C::Vydaje_Udrzba, &C::Vydaje_Sprava, &C::Vydaje_Pojisteni, &C::Vydaje_Dan, &C::Vydaje_Investice);
    }
    addAsTheyAre(&C::zplocha_1NP, &C::obestaveny_prostor, &C::Porovnavaci_ZapocitatelnaPlocha, &C::Porovnavaci_Stani_ks,
                 &C::Porovnavaci_Stani_m2);
}

// ---- rounding

// The largest step that the price holds two hundred times.
static double automaticStep(double value)
{
    for (const double step : {10'000, 1'000, 100, 10})
        if (value >= 200 * step)
            return step;
    return 1;
}

double RoundPrice(double value, quint32 zaokrouhlovani)
{
    switch (zaokrouhlovani) {
    case 0: return roundHalfUp(value, automaticStep(value));
    case 10:
    case 100:
    case 1'000:
    case 10'000:
    case 100'000: return roundHalfUp(value, zaokrouhlovani);
    default: return roundHalfUp(value);
    }
}
