// The energy performance certificate of a building or a unit, and what else banks ask about its use of energy.
#pragma once

#include "foundation/codetable.h"
#include "foundation/record.h"

// What is chosen from a list is kept as its code and its text; 0 is nothing chosen.
struct DKarta_PENB {
    static constexpr const char *element = "PENB";
    static std::span<const Field> fields();

    static const CodeTable VyhlaskaTable, DuvodNezajisteniPENBTable, TypSvitidelTable, VymenaVyplniOtvoruTable,
        ZdrojTeplaTUVTable, SolarniEnergieProTUVTable, StariInstalaceSTSTable, RozsahPouzitiRVTable,
        VyuzitiProdukceFotovoltaikyTable, ZpusobVetraniNemovitostiTable;
    static const CodeTable TridaTable;              // of both classes
    static const CodeTable ZatepleniTable;          // of walls, roof and floor
    static constexpr quint32 noCertificate = 1;     // in VyhlaskaKod; higher codes name the decree
    static constexpr quint32 firstWithOneClass = 4; // since 2020 a certificate has no class by all delivered energy
    static constexpr quint32 solarThermal = 2;      // in SolarniEnergieProTUV
    static constexpr quint32 heatRecovery = 1;      // in ZpusobVetraniNemovitosti

    // ---- the certificate
    quint32 VyhlaskaKod = 0;
    quint32 NeobnovitelnaKod = 0; // class by primary energy from non-renewable sources
    quint32 CelkovaKod = 0;       // class by all delivered energy
    quint32 DuvodNezajisteniPENB = 0;
    Text<40> Vyhlaska;
    Text<50> Neobnovitelna, Celkova;
    Text<80> DuvodNezajisteniPENB_txt; // no file holds it
    Text<200> DuvodNezajisteniPENB_Komentar;
    DateDMY DatumPorizeniEPC;
    Text<80> ZpracovatelEPC;
    double CelkovaDodanaEnergie = 0; // these three in kWh for a m² and a year
    double NeobnovitelnaPrimarniEnergie = 0;
    double ReferencniPrimarniEnergie = 0;
    double EnergetickyVztaznaPlocha = 0;
    double VykonKombinovanychZdroju = 0; // kWh

    // ---- lights, insulation and windows
    quint32 TypSvitidel = 0, DZObvodovychSten = 0, DZStrechy = 0, DZPodlahy = 0, VymenaVyplniOtvoru = 0;
    Text<50> TypSvitidel_txt, DZObvodovychSten_txt, DZStrechy_txt, DZPodlahy_txt, VymenaVyplniOtvoru_txt;

    // ---- hot water
    quint32 ZdrojTeplaTUV = 0, SolarniEnergieProTUV = 0, StariInstalaceSTS = 0;
    quint32 PocetPaneluSTS = 0;
    Text<50> ZdrojTeplaTUV_txt, SolarniEnergieProTUV_txt, StariInstalaceSTS_txt;
    bool RekuperaceProTUV = false;

    // ---- equipment
    bool Klimatizace = false;
    bool VenkovniStiniciTechnika = false;
    bool NadstandardniSpotrebice = false;
    bool SpotrebiceNaZemniPlyn = false;
    bool Fotovoltaika = false;
    double VykonFotovoltaiky = 0; // kWp
    quint32 VyuzitiProdukceFotovoltaiky = 0, ZpusobVetraniNemovitosti = 0, RozsahPouzitiRV = 0;
    Text<50> VyuzitiProdukceFotovoltaiky_txt, ZpusobVetraniNemovitosti_txt, RozsahPouzitiRV_txt;

    bool hasCertificate() const { return VyhlaskaKod > noCertificate; }
    bool hasOneClass() const { return VyhlaskaKod >= firstWithOneClass; }

    void afterRead(XmlNode node);
};
