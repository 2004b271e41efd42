#include "server/bank/energy.h"

#include "server/bank/values.h"

namespace bank {

// The bank's own words for the codes of the cards.
static constexpr IdText lights[] = {
    {1, "lightRef"}, {2, "lightClassicBulb"}, {3, "lightStrip"}, {4, "lightCommonLED"}, {5, "lightEffectiveLED"}};
static constexpr IdText insulations[] = {{1, "wallOriginal"}, {2, "wallInsulPeriod0"}, {3, "wallInsulPeriod1"}};
static constexpr IdText openings[] = {{1, "openingsOriginal"}, {2, "openingsDoubleG"}, {3, "openingsTripleG"}};
static constexpr IdText waterHeaters[] = {
    {1, "heatingSource"}, {2, "elWaterHeater"}, {3, "gasWaterHeater"}, {4, "elHP - AW"}, {5, "elHP - GW"}};
static constexpr IdText solarWater[] = {{1, "DHWNoSolar"}, {2, "DHWSTS"}, {3, "DHWPV"}};
static constexpr IdText solarAges[] = {{1, "STSAge0"}, {2, "STSAge1"}, {3, "STSAge2"}};
static constexpr IdText recoveryExtents[] = {{1, "complete"}, {2, "partial"}};
static constexpr IdText photovoltaicUses[] = {
    {1, "PVDHW"}, {2, "PVEquipmentDHW"}, {3, "PVEquipment"}, {4, "PVEquipmentBattery"}};
static constexpr IdText ventilations[] = {{1, "mechVentHeatRecovery"}, {2, "mechVentExtractOnly"}, {3, "natVent"}};

static void addChoice(XmlNode node, const char *tag, CodeTable words, quint32 code)
{
    if (code != 0)
        node.add(tag, codeText(words, int(code)));
}

static void writeReasonForNone(XmlNode node, const DKarta_PENB &energy)
{
    node.add("EnergetickyPrukazStavby", "0");
    addUnlessZero(node, "DuvodNezajisteniPENB", energy.DuvodNezajisteniPENB);
    if (!energy.DuvodNezajisteniPENB_Komentar.isEmpty())
        node.add("KomentarDuvodNezajisteniPENB", energy.DuvodNezajisteniPENB_Komentar);
}

void writeCertificate(XmlNode node, const DKarta_PENB &energy)
{
    if (energy.VyhlaskaKod == DKarta_PENB::noCertificate)
        writeReasonForNone(node, energy);
    if (!energy.hasCertificate())
        return;
    node.add("EnergetickyPrukazStavby", QString::number(energy.NeobnovitelnaKod));
    node.add("DatumPorizeniEPC", date(energy.DatumPorizeniEPC));
    node.add("PredpisEPC", QString::number(energy.VyhlaskaKod - 1));
    node.add("ZpracovatelEPC", energy.ZpracovatelEPC);
    addUnlessZero(node, "CelkovaDodanaEnergie", energy.CelkovaDodanaEnergie, measure);
    addUnlessZero(node, "NeobnovitelnaPrimarniEnergie", energy.NeobnovitelnaPrimarniEnergie, measure);
    addUnlessZero(node, "EnergetickyVztaznaPlocha", energy.EnergetickyVztaznaPlocha, measure);
    addUnlessZero(node, "ReferencniPrimarniEnergie", energy.ReferencniPrimarniEnergie, measure);
    addUnlessZero(node, "VykonKombinovanychZdroju", energy.VykonKombinovanychZdroju, measure);
}

static void writeHotWater(XmlNode node, const DKarta_PENB &energy)
{
    addChoice(node, "ZdrojTeplaTUV", waterHeaters, energy.ZdrojTeplaTUV);
    addChoice(node, "SolarniEnergieProTUV", solarWater, energy.SolarniEnergieProTUV);
    if (energy.SolarniEnergieProTUV == DKarta_PENB::solarThermal) {
        addUnlessZero(node, "PocetPaneluSTS", energy.PocetPaneluSTS);
        addChoice(node, "StariInstalaceSTS", solarAges, energy.StariInstalaceSTS);
    }
}

static void writeEquipment(XmlNode node, const DKarta_PENB &energy)
{
    addUnlessZero(node, "Klimatizace", energy.Klimatizace);
    addUnlessZero(node, "VenkovniStiniciTechnika", energy.VenkovniStiniciTechnika);
    if (energy.ZpusobVetraniNemovitosti == DKarta_PENB::heatRecovery) {
        node.add("RizeneVetrani", "1");
        addChoice(node, "RozsahPouzitiRV", recoveryExtents, energy.RozsahPouzitiRV);
    }
    if (energy.Fotovoltaika) {
        node.add("Fotovoltaika", "1");
        addChoice(node, "VyuzitiProdukceFotovoltaiky", photovoltaicUses, energy.VyuzitiProdukceFotovoltaiky);
        addUnlessZero(node, "VykonFotovoltaiky", energy.VykonFotovoltaiky, amount);
    }
    addUnlessZero(node, "NadstandardniSpotrebice", energy.NadstandardniSpotrebice);
    addUnlessZero(node, "SpotrebiceNaZemniPlyn", energy.SpotrebiceNaZemniPlyn);
    addUnlessZero(node, "RekuperaceProTUV", energy.RekuperaceProTUV);
    addChoice(node, "ZpusobVetraniNemovitosti", ventilations, energy.ZpusobVetraniNemovitosti);
}

void writeEnergyOfBuilding(XmlNode building, const char *tag, const DKarta_PENB &energy)
{
    if (energy.VyhlaskaKod == 0)
        return;
    XmlNode node = building.add(tag);
    writeCertificate(node, energy);
    addChoice(node, "TypSvitidel", lights, energy.TypSvitidel);
    addChoice(node, "DZObvodovychSten", insulations, energy.DZObvodovychSten);
    addChoice(node, "DZStrechy", insulations, energy.DZStrechy);
    addChoice(node, "DZPodlahy", insulations, energy.DZPodlahy);
    addChoice(node, "VymenaVyplniOtvoru", openings, energy.VymenaVyplniOtvoru);
    writeHotWater(node, energy);
    writeEquipment(node, energy);
}

} // namespace bank
