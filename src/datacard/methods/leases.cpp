#include "datacard/methods/leases.h"

#include "foundation/rounding.h"

std::span<const Field> DKarta_VynosNajemce::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_VynosNajemce::najemce>("najemce"),
        field<&DKarta_VynosNajemce::smlouva_od>("smlouva_od"),
        field<&DKarta_VynosNajemce::do_urcita>("do_urcita"),
        field<&DKarta_VynosNajemce::smlouva_do>("smlouva_do"),
        field<&DKarta_VynosNajemce::uprava_najmu>("uprava_najmu"),
        field<&DKarta_VynosNajemce::mena_kod>("mena_kod"),
        field<&DKarta_VynosNajemce::mena>("mena"),
        field<&DKarta_VynosNajemce::indexace>("indexace"),
        field<&DKarta_VynosNajemce::index>("index"),
    };
    return table;
}

std::span<const Field> DKarta_VynosPronajate::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_VynosPronajate::umisteni_ID>("umisteni_ID"),
        field<&DKarta_VynosPronajate::kategorie>("kategorie"),
        field<&DKarta_VynosPronajate::podkategorie>("podkategorie"),
        field<&DKarta_VynosPronajate::kategorie_txt>("kategorie_txt"),
        field<&DKarta_VynosPronajate::kategorie_jednotka>("kategorie_jednotka"),
        field<&DKarta_VynosPronajate::vymera>("vymera"),
        field<&DKarta_VynosPronajate::ks>("ks"),
        field<&DKarta_VynosPronajate::najem_m2_mesic>("najem_m2_mesic"),
        field<&DKarta_VynosPronajate::najem_mesic>("najem_mesic"),
        field<&DKarta_VynosPronajate::najem_zadane>("najem_zadane"),
        field<&DKarta_VynosPronajate::ob_mena_kod>("ob_mena_kod"),
        field<&DKarta_VynosPronajate::ob_najem_m2_mesic>("ob_najem_m2_mesic"),
        field<&DKarta_VynosPronajate::najem_rok>("najem_rok"),
        field<&DKarta_VynosPronajate::komentar>("komentar"),
        inherits<DKarta_VynosPronajate, DKarta_VynosNajemce>(),
    };
    return table;
}

QString DKarta_VynosNajemce::FormatText() const
{
    QString text = *najemce + "  " + dateToText(smlouva_od) + " - " + dateToText(smlouva_do);
    if (uprava_najmu.isSet())
        text += " (úpr. " + dateToText(uprava_najmu) + ')';
    if (mena_kod != CZK)
        text += ' ' + *mena;
    if (indexace != NotIndexed)
        text += " (" + codeText(indexationSources, int(indexace)) + ')';
    return text;
}

std::span<const InflationRate> inflationRates()
{
    static constexpr InflationRate rates[] = {
        {2000, 3.9, 2.5}, {2001, 4.7, 2.1}, {2002, 1.8, 2.3},  {2003, 0.1, 2.0}, {2004, 2.8, 2.3},  {2005, 1.9, 2.3},
        {2006, 2.5, 1.9}, {2007, 2.8, 3.1}, {2008, 6.3, 1.6},  {2009, 1.0, 0.9}, {2010, 1.5, 2.2},  {2011, 1.9, 2.8},
        {2012, 3.3, 2.2}, {2013, 1.4, 0.8}, {2014, 0.4, -0.2}, {2015, 0.3, 0.3}, {2016, 0.7, 1.1},  {2017, 2.5, 1.3},
        {2018, 2.1, 1.5}, {2019, 2.8, 1.3}, {2020, 3.2, -0.3}, {2021, 3.8, 5.0}, {2022, 15.1, 9.2}, {2023, 10.7, 2.9},
        {2024, 2.4, 2.4}, {2025, 2.5, 1.9},
    };
    return rates;
}

static int indexedSince(const DKarta_VynosNajemce &contract)
{
    return contract.uprava_najmu.year ? contract.uprava_najmu.year : contract.smlouva_od.year;
}

// Both the first and the last year count in full.
std::vector<RentRise> rentRises(const DKarta_VynosNajemce &contract, int year)
{
    const int since = indexedSince(contract);
    std::vector<RentRise> rises;
    for (const InflationRate &rate : inflationRates())
        if (since && since < year && since <= rate.year && rate.year <= year)
            rises.push_back({rate.year, contract.indexace == DKarta_VynosNajemce::ByCSU ? rate.csu : rate.eurostat});
    return rises;
}

// That of the valuation's own year is only known after it.
int missingRateYear(const DKarta_VynosNajemce &contract, int year)
{
    const int since = indexedSince(contract), missing = std::max(since, inflationRates().back().year + 1);
    return contract.indexace != DKarta_VynosNajemce::NotIndexed && since && missing < year ? missing : 0;
}

// Without one of the two years there is no factor, and so no indexed rent.
static double indexationFactor(const DKarta_VynosNajemce &contract, int year)
{
    const int since = indexedSince(contract);
    if (!since || !year)
        return 0;
    if (since >= year)
        return 1;
    if (contract.indexace != DKarta_VynosNajemce::ByCSU && contract.indexace != DKarta_VynosNajemce::ByEurostat)
        return 0;
    double factor = 1;
    for (const RentRise &rise : rentRises(contract, year))
        factor *= 1 + rise.perCent / 100;
    return factor;
}

double DKarta_VynosPronajate::CalculateNajem(int year, double rateOfEUR)
{
    index = indexationFactor(*this, year);

    const double monthly = najem_zadane ? najem_mesic : quantity() * najem_m2_mesic;
    if (najem_zadane)
        najem_m2_mesic = quantity() != 0 ? roundHalfUp(monthly / quantity(), 0.01) : 0;
    else
        najem_mesic = roundHalfUp(monthly);

    const double agreed = monthly * 12 * (mena_kod == EUR ? rateOfEUR : 1) * (indexace != NotIndexed ? index : 1);
    najem_rok = roundHalfUp(ob_najem_m2_mesic != 0 ? ob_najem_m2_mesic * 12 * quantity() : agreed);
    return najem_rok;
}
