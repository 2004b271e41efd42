#include "datacard/facts/energy.h"

std::span<const Field> DKarta_PENB::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_PENB::VyhlaskaKod>("VyhlaskaKod"),
        field<&DKarta_PENB::Vyhlaska>("Vyhlaska"),
        field<&DKarta_PENB::NeobnovitelnaKod>("NeobnovitelnaKod"),
        field<&DKarta_PENB::Neobnovitelna>("Neobnovitelna"),
        field<&DKarta_PENB::CelkovaKod>("CelkovaKod"),
        field<&DKarta_PENB::Celkova>("Celkova"),
        field<&DKarta_PENB::DuvodNezajisteniPENB>("DuvodNezajisteniPENB"),
        field<&DKarta_PENB::DuvodNezajisteniPENB_Komentar>("DuvodNezajisteniPENB_Komentar"),
        field<&DKarta_PENB::DatumPorizeniEPC>("DatumPorizeniEPC"),
        field<&DKarta_PENB::ZpracovatelEPC>("ZpracovatelEPC"),
        field<&DKarta_PENB::CelkovaDodanaEnergie>("CelkovaDodanaEnergie"),
        field<&DKarta_PENB::NeobnovitelnaPrimarniEnergie>("NeobnovitelnaPrimarniEnergie"),
        field<&DKarta_PENB::EnergetickyVztaznaPlocha>("EnergetickyVztaznaPlocha"),
        field<&DKarta_PENB::ReferencniPrimarniEnergie>("ReferencniPrimarniEnergie"),
        field<&DKarta_PENB::VykonKombinovanychZdroju>("VykonKombinovanychZdroju"),
        field<&DKarta_PENB::TypSvitidel>("TypSvitidel"),
        field<&DKarta_PENB::TypSvitidel_txt>("TypSvitidel_txt"),
        field<&DKarta_PENB::DZObvodovychSten>("DZObvodovychSten"),
        field<&DKarta_PENB::DZObvodovychSten_txt>("DZObvodovychSten_txt"),
        field<&DKarta_PENB::DZStrechy>("DZStrechy"),
        field<&DKarta_PENB::DZStrechy_txt>("DZStrechy_txt"),
        field<&DKarta_PENB::DZPodlahy>("DZPodlahy"),
        field<&DKarta_PENB::DZPodlahy_txt>("DZPodlahy_txt"),
        field<&DKarta_PENB::VymenaVyplniOtvoru>("VymenaVyplniOtvoru"),
        field<&DKarta_PENB::VymenaVyplniOtvoru_txt>("VymenaVyplniOtvoru_txt"),
        field<&DKarta_PENB::ZdrojTeplaTUV>("ZdrojTeplaTUV"),
        field<&DKarta_PENB::ZdrojTeplaTUV_txt>("ZdrojTeplaTUV_txt"),
        field<&DKarta_PENB::SolarniEnergieProTUV>("SolarniEnergieProTUV"),
        field<&DKarta_PENB::SolarniEnergieProTUV_txt>("SolarniEnergieProTUV_txt"),
        field<&DKarta_PENB::PocetPaneluSTS>("PocetPaneluSTS"),
        field<&DKarta_PENB::StariInstalaceSTS>("StariInstalaceSTS"),
        field<&DKarta_PENB::StariInstalaceSTS_txt>("StariInstalaceSTS_txt"),
        field<&DKarta_PENB::Klimatizace>("Klimatizace"),
        field<&DKarta_PENB::VenkovniStiniciTechnika>("VenkovniStiniciTechnika"),
        field<&DKarta_PENB::NadstandardniSpotrebice>("NadstandardniSpotrebice"),
        field<&DKarta_PENB::SpotrebiceNaZemniPlyn>("SpotrebiceNaZemniPlyn"),
        field<&DKarta_PENB::RozsahPouzitiRV>("RozsahPouzitiRV"),
        field<&DKarta_PENB::RozsahPouzitiRV_txt>("RozsahPouzitiRV_txt"),
        field<&DKarta_PENB::Fotovoltaika>("Fotovoltaika"),
        field<&DKarta_PENB::VyuzitiProdukceFotovoltaiky>("VyuzitiProdukceFotovoltaiky"),
        field<&DKarta_PENB::VyuzitiProdukceFotovoltaiky_txt>("VyuzitiProdukceFotovoltaiky_txt"),
        field<&DKarta_PENB::VykonFotovoltaiky>("VykonFotovoltaiky"),
        field<&DKarta_PENB::RekuperaceProTUV>("RekuperaceProTUV"),
        field<&DKarta_PENB::ZpusobVetraniNemovitosti>("ZpusobVetraniNemovitosti"),
        field<&DKarta_PENB::ZpusobVetraniNemovitosti_txt>("ZpusobVetraniNemovitosti_txt"),
        inMemory<&DKarta_PENB::DuvodNezajisteniPENB_txt>(),
    };
    return table;
}

void DKarta_PENB::afterRead(XmlNode)
{
    DuvodNezajisteniPENB_txt = codeText(DuvodNezajisteniPENBTable, int(DuvodNezajisteniPENB));
}

static constexpr IdText decrees[] = {
    {0, ""},
    {1, "Ne"},
    {3, "Ano dle vyhlášky 78/2013 Sb."},
    {4, "Ano dle vyhlášky 264/2020 Sb."},
    {5, "Ano dle vyhlášky 222/2024 Sb."},
};
const CodeTable DKarta_PENB::VyhlaskaTable = decrees;

static constexpr IdText classes[] = {
    {0, ""},
    {1, "A - Mimořádně úsporná"},
    {2, "B - Velmi úsporná"},
    {3, "C - Úsporná"},
    {4, "D - Méně úsporná"},
    {5, "E - Nehospodárná"},
    {6, "F - Velmi nehospodárná"},
    {7, "G - Mimořádně nehospodárná"},
};
const CodeTable DKarta_PENB::TridaTable = classes;

static constexpr IdText reasons[] = {
    {0, ""},
    {5, "PENB je ve výrobě u ener. specialisty"},
    {6, "PENB bude zpracován po dokončení stavby/stavebních úprav"},
    {7, "PENB je pro klienta příliš drahý"},
    {8, "klient považuje PENB za nadbytečný dokument/nedoložil"},
    {9, "SVJ/správcovská společnost odmítá poskytnout klientovi PENB"},
};
const CodeTable DKarta_PENB::DuvodNezajisteniPENBTable = reasons;

static constexpr IdText lights[] = {
    {0, ""},        {1, "Bez podrobností"},    {2, "Klasické žárovky"},
    {3, "Zářivky"}, {4, "Běžná LED svítidla"}, {5, "Úsporná LED svítidla"},
};
const CodeTable DKarta_PENB::TypSvitidelTable = lights;

static constexpr IdText insulations[] = {
    {0, ""},
    {1, "Původní konstrukce"},
    {2, "Zateplení do r. 2013"},
    {3, "Zateplení od r. 2014"},
};
const CodeTable DKarta_PENB::ZatepleniTable = insulations;

static constexpr IdText windows[] = {
    {0, ""},
    {1, "Původní výplně otvorů"},
    {2, "Okna s izolačním dvojsklem"},
    {3, "Okna s izolačním trojsklem"},
};
const CodeTable DKarta_PENB::VymenaVyplniOtvoruTable = windows;

static constexpr IdText heatSources[] = {
    {0, ""},
    {1, "Zdroj tepla pro vytápění"},
    {2, "Elektrický ohřívač (bojler)"},
    {3, "Plynový ohřívač"},
    {4, "Elektrické tepelné čerpadlo vzduch / voda"},
    {5, "Elektrické tepelné čerpadlo země / voda"},
};
const CodeTable DKarta_PENB::ZdrojTeplaTUVTable = heatSources;

static constexpr IdText solarHeating[] = {
    {0, ""},
    {1, "Ne"},
    {2, "Ano, solární termický ohřev"},
    {3, "Ano, přímé využití produkce fotovoltaiky"},
};
const CodeTable DKarta_PENB::SolarniEnergieProTUVTable = solarHeating;

static constexpr IdText solarAges[] = {
    {0, ""},
    {1, "Instalace do r. 2017"},
    {2, "Instalace v období 2018 - 2021"},
    {3, "Instalace od r. 2022"},
};
const CodeTable DKarta_PENB::StariInstalaceSTSTable = solarAges;

static constexpr IdText recoveryExtents[] = {{0, ""}, {1, "Všechny obytné prostory"}, {2, "Část obytných prostorů"}};
const CodeTable DKarta_PENB::RozsahPouzitiRVTable = recoveryExtents;

static constexpr IdText photovoltaicUses[] = {
    {0, ""},
    {1, "Pouze ohřev teplé vody"},
    {2, "Spotřebiče + akumulace přebytků do teplé vody"},
    {3, "Pouze spotřebiče (systém bez baterie)"},
    {4, "Pouze spotřebiče (systém s baterií)"},
};
const CodeTable DKarta_PENB::VyuzitiProdukceFotovoltaikyTable = photovoltaicUses;

static constexpr IdText ventilations[] = {
    {0, ""},
    {3, "Přirozené větrání"},
    {1, "Nucené větrání s rekuperací"},
    {2, "Nucené odtahové větrání (trvalé)"},
};
const CodeTable DKarta_PENB::ZpusobVetraniNemovitostiTable = ventilations;
