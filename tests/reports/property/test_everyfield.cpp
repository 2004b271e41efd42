// Whatever a user can enter in a card must show in its chapter.
#include "chapter_fixture.h"
#include "datacard/cardparts.h"
#include "reports/entered_fields.h"
#include "valuation/comparables.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"

namespace {

const QStringList notEntered = {
    // the card's identity, and copies of the registers, of the methodology and of the methods' results
    "^/(KU|DK_Typ|IdKN|DK_Version)$",
    "^/(KN_|Parcela/|Stavba/(?!Kanal|Plyn|Voda))",
    "^/CenyRekap/(?!SB_|.*_lock|Necenotvorna|Podil_|Komentar)",
    // results that stay as they are while their method is off
    "^/PorovnavaciP/(Stani_|porovnavaci_|Plocha/hodnota)",
    "^/Prostor/.*_cast$",
    // codes whose texts stand beside them, and what comes with a choice from a menu
    "Kod2?$",
    "/(ID|DataType|nem_IdKN|podkategorie|druh|vyuziti|mena|z_typ_kod|z_calc_flag|rozdeleni_podlazi)$",
    "Pronajate/kategorie$",
    "^/PENB/"
    "(TypSvitidel|DZ[A-Za-z]+|Vymena[A-Za-z]+|ZdrojTeplaTUV|StariInstalaceSTS|RozsahPouzitiRV|Vyuziti[A-Za-z]+)$",
    // what a parcel has no room for, and isn't valued
    "vymera_zadana$",
    // only kept
    "/(koef_mode|ob_mena_kod|do_urcita|celkem_hodnota|Vymera_JCena/hodnota)$",
};

// What the tabs of the editor work out.
void calculate(DKartaBase &card)
{
    if (auto *space = findPart<DKarta_Prostor>(card))
        space->Recalculate();
    if (auto *construction = findPart<DKarta_Provedeni>(card))
        construction->Recalculate();
    if (auto *deduction = findPart<DKarta_PozOdpocet>(card))
        deduction->Calculate();
    if (auto *accessories = findPart<DKarta_Jedn_Prislusenstvi>(card))
        accessories->Predzahradka.Calculate();
    card.SyncWithOceneni(g_Posudek);
    card.RecalculateFully(g_Posudek);
}

template <class Card> void tryAllOf(EnteredFields &fields, Card &card)
{
    fields.tryAllOf(
        card, {}, [&card] { calculate(card); },
        [&card] { return QString::fromStdString(Written(chapterOf(card)).text); });
}

} // namespace

TEST(EveryField, ShowsInTheChapter)
{
    EnteredFields fields(notEntered);
    {
        SampleValuation sample(SampleValuation::House);
        DKartaStavba &house = sample.card<DKartaStavba>();
        for (const quint32 kategorie : {category::Residential, category::OutdoorParkingPlace})
            g_Posudek.marketEvaluation->List.push_back({.kategorie_druh = kategorie, .cena_prumer = 150, .sales = 3});
        *g_Posudek.rentEvaluation = *g_Posudek.marketEvaluation;
        tryAllOf(fields, house);
        tryAllOf(fields, sample.card<DKartaStavba>(0, true));
        useEverything(house);
        house.PENB.VyhlaskaKod = 3;
        house.PENB.SolarniEnergieProTUV = DKarta_PENB::solarThermal;
        house.PENB.ZpusobVetraniNemovitosti = DKarta_PENB::heatRecovery;
        house.PENB.PocetPaneluSTS = 4;
        house.PENB.RozsahPouzitiRV_txt = "Část obytných prostorů";
        house.Vynosova.Pronajate.front().setCategory(*GetKategorie(category::ParkingPlace));
        tryAllOf(fields, house);
        house.Provedeni.rozestavenost = DKarta_Provedeni::EnteredTotals;
        tryAllOf(fields, house);

        DKartaParcela &garden = sample.card<DKartaParcela>();
        garden.PorovnavaciP.Plocha1.setCategory(*GetKategorie(category::OutdoorParkingPlace));
        garden.PorovnavaciP.Plocha1.ks = 2;
        tryAllOf(fields, garden);
    }
    {
        SampleValuation sample(SampleValuation::Flats);
        DKarta_Jedn_Prislusenstvi &accessories = sample.card<DKartaJednotka>().Prislusenstvi;
        accessories.Stani_vnitrni = accessories.Stani_venkovni;
        accessories.Predzahradka.zajisteni = 2;
        for (const std::size_t unit : {0, 36, 39})
            tryAllOf(fields, sample.card<DKartaJednotka>(unit));
    }
    {
        SampleValuation sample(SampleValuation::Farm);
        g_Posudek.metodika->budouci.Nakladova_jednotka = 1;
        tryAllOf(fields, sample.card<DKartaStavba>());
    }
    EXPECT_EQ(fields.lost(), "") << "can be entered, but the property's chapter never prints it";
    EXPECT_GT(fields.count(), 150);
}
