// The price recapitulation of a card: what each method gives, which of them makes the final price, and that price for
// the current and the future state. A fresh one also serves as the sum of many cards.
//
// Values are those of the whole property and unrounded. What a valuation gives for the valued share, the functions named
// ...OfShare() tell; whoever shows it applies RoundPrice().
#pragma once

#include "datacard/facts/cardtype.h"
#include "valuation/methodology.h"

#include <optional>

enum class Method : qint32 { None = -1, Comparative, Income, Cost };

struct FinalMethods {
    Method current = Method::None;
    Method future = Method::None;

    bool operator==(const FinalMethods &) const = default;
};

struct DKarta_Ceny {
    enum State : quint32 {
        CurrentState,
        FutureState, // on a card of its own
        BothStates,  // the card describes the future state, and the current value is derived from it
    };
    enum Derivation : quint32 { ByCompletion, ByCostsToComplete };
    enum ShareRule : quint32 { PlainShare, AdjustedShare };

    static constexpr const char *element = "CenyRekap";
    static std::span<const Field> fields();

    // ---- what the appraiser decides
    State SB_stav = CurrentState;
    Derivation SB_vypocet = ByCompletion;
    Method soucasna_metoda_lock = Method::None; // in place of the methodology's method, see mayLockMethod()
    Method budouci_metoda_lock = Method::None;
    bool Necenotvorna = false; // forms no price of its own; only its cost values count
    ShareRule Podil_Vypocet = PlainShare;
    double Podil_koeficient = 0; // per cent added to an adjusted share
    Text<2000> Komentar;

    // ---- what the valuation gives
    MetodikaCena soucasna, budouci;
    Text<30> K1, K2, K3;      // names of the coefficients
    bool Podil_Zadan = false; // only some owners' shares are valued
    double Podil_Hodnota = 1;
    QString Podil_Text;

    // ---- the final prices
    double Cena = 0;
    double Cena_Budouci = 0;

    // ---- the cost method
    double VecnaHodnota = 0;
    double ReprodukcniHodnota = 0;
    double VecnaVymera = 0;
    double VecnaJCena = 0;
    double VecnaOpotrebeni = 0;
    bool VecnaJednotka = false; // by m², not by m³
    bool VecnaJCena_IsPrumer = false;
    bool NakladovaParcelaJCena_IsPrumer = false;
    quint32 NakladovaParcelaVymera = 0;
    double NakladovaParcelaHodnota = 0;
    double NakladovaParcelaJCena = 0;
    double obestaveny_prostor = 0;
    double zplocha_1NP = 0;
    double Dokonceno = 100; // per cent
    double Naklady_na_dokonceni = 0;

    // ---- the comparative method
    double PorovnavaciHodnota = 0; // without the land terms and accessories below
    double PorovnavaciPlocha = 0;
    double PorovnavaciCena = 0;
    double PorovnavaciMinusPozemek = 0; // only kept
    bool PorovnavaciCena_IsPrumer = false;
    quint32 Porovnavaci_Stani_ks = 0;
    double Porovnavaci_Stani_m2 = 0;
    double Porovnavaci_ZapocitatelnaPlocha = 0;
    double Porovnavaci_Odpocet_Pozemek = 0; // negative
    double Porovnavaci_Pripocet_Pozemek = 0;
    double Jednotka_Garaze = 0;
    double Jednotka_Stani = 0;
    double Jednotka_Predzahradka = 0;

    // ---- the income method
    double VynosovaHodnota = 0;
    double VynosovaPlocha = 0;
    double VynosovaPrijem = 0;
    double VynosovaHrubyVynos = 0;
    double VynosovaZtratyNeobsazenost = 0;
    double VynosovaNaklady = 0;
    double VynosovaKapitalizace = 0;
    double VynosovaPronajato = 0; // per cent of the area
    // In memory only: the expenses by their kind.
    double Vydaje_Udrzba = 0, Vydaje_Sprava = 0, Vydaje_Pojisteni = 0, Vydaje_Dan = 0, Vydaje_Investice = 0;

    bool hasCurrentState() const { return SB_stav == CurrentState || SB_stav == BothStates; }
    bool hasFutureState() const { return SB_stav == FutureState || SB_stav == BothStates; }

    // Whether a method is available to a card of that type. The current state's choice decides for both states.
    bool uses(Method method, CardType type) const;
    bool UsesPorovnavaci(CardType type) const { return uses(Method::Comparative, type); }
    // The methods that give the final prices. Locks that no longer apply are dropped.
    FinalMethods GetFinalMethods(CardType type, bool ignoreLocks = false);
    // Whether the appraiser may choose the method of a state's price himself. A choice from before doesn't count then.
    bool mayLockMethod(bool future) const;
    // Whether he has done so.
    bool isMethodChosen(bool future) const;
    // What a method gives for the whole property, as the card describes it.
    double valueBy(Method method) const;
    // Works out both final prices; true when one changed.
    bool UpdateCena(CardType type);

    // What a unit's parking places and front garden are worth.
    double accessories() const { return Jednotka_Garaze + Jednotka_Stani + Jednotka_Predzahradka; }
    // The part of the income that isn't lost to vacancy, in whole per cent.
    double occupancy() const;
    // The comparative value with its land terms and accessories, as the card describes it.
    double comparativeValue() const;
    // Whether that is only the value of the added land, since nobody has priced the building.
    bool comparesLandAlone() const;
    // The same for one of the states, on demand of the valued share, and rounded when a rounding code is given.
    double GetPorovnavaciHodnota(bool future, bool applyShare, bool applyState,
                                 std::optional<quint32> zaokrouhlovani = {}) const;

    // Whether the current value can be derived from a value of the finished building: its completion is one, and it costs
    // no more to complete than it will be worth.
    bool fitsProgress(double value) const;
    // The land in what a method gives. It is there in full however far the construction is. Where the value itself names
    // none, it has its guide price.
    double landWithin(Method method) const;
    // Whether a current value is derived with that guide price; only a building that is part of its parcel has one.
    bool needsGuidePrice(CardType type) const;
    // What a market method gives for the current state; 0 where that can't be derived.
    double currentValueBy(Method method) const;
    // The same for the cost of the construction alone.
    double currentBuildingCost() const;

    // The part of a value that falls to the valued owners.
    double withShare(double value) const;

    // What the valued share is worth in one of the states: its final price, 0 where the property forms none, and what two
    // of the methods give. GetPorovnavaciHodnota() tells the third.
    double priceOfShare(bool future) const;
    double buildingCostOfShare(bool future) const;
    double incomeValueOfShare(bool future) const;

    // Adds the card's values for one of the states, with its share, to a sum.
    void AddToSum(CardType type, bool future, DKarta_Ceny &sum) const;
};

// A price as it is shown, by the methodology's code: 10 to 100 000 are steps, 0 chooses one by the price's size.
double RoundPrice(double value, quint32 zaokrouhlovani);
