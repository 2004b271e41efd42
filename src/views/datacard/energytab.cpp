#include "views/datacard/energytab.h"

#include "foundation/folders.h"
#include "toolkit/forms/picturebox.h"

namespace {

using Energy = DKarta_PENB;

enum Control { RecoveryExtent = 1061, Picture = 1193, TotalClass = 1363 };

constexpr int figureWidth = 10, listWidth = 36;

FormItem &addFigure(Form &form, int id, const QString &label, const FieldRef &field)
{
    return form.edit(id, label, field).blankZero().alignRight().columns(figureWidth);
}

FormItem &addList(Form &form, int id, const QString &label, const FieldRef &code, const FieldRef &text, CodeTable table)
{
    return form.combo(id, label, code, text, table).columns(listWidth);
}

} // namespace

View_DKarta_PENB::View_DKarta_PENB(const CardKey &key, QWidget *parent)
    : CardTab(key, parent)
{
    constexpr QSize sketch(240, 320);
    bindPart<Energy>();
    addCertificate();
    form.column(sketch.width());
    form.add(Picture, {}, new PictureBox).named("Obrázek průkazu").widget()->setFixedSize(sketch);
    form.wide();
    addBuildingFacts();
    form.column();
    addEquipment();
    addHelp(1300, "PENB", "Podrobné údaje z průkazu jsou vyžadovány bankami.");
    addHelp(1301, "ESG",
            "Údaje vychází z metodiky ESG České spořitelny\r\n\r\nPovinnost vyplnění závisí na metodice jednotlivých "
            "bank.");
}

void View_DKarta_PENB::addCertificate()
{
    form.group("Průkaz energetické náročnosti budovy (PENB)");
    addList(form, 2618, "PENB je k dispozici", &Energy::VyhlaskaKod, &Energy::Vyhlaska, Energy::VyhlaskaTable).needed();
    certificate = form.range([&] {
        form.edit(1361, "ze dne", &Energy::DatumPorizeniEPC);
        form.edit(1202, "Zpracovatel PENB", &Energy::ZpracovatelEPC).columns(listWidth);
        addList(form, 1360, "Klasifikační třída\n(Primární energie z neobnovitelných zdrojů)",
                &Energy::NeobnovitelnaKod, &Energy::Neobnovitelna, Energy::TridaTable)
            .font(1, 600)
            .needed();
        addList(form, TotalClass, "Klasifikační třída\n(Celková dodaná energie)", &Energy::CelkovaKod, &Energy::Celkova,
                Energy::TridaTable)
            .font(1, 600)
            .needed();
        addFigure(form, 1205, "Primární energie z neobnovitelných zdrojů\n[kWh/(m2*rok)]",
                  &Energy::NeobnovitelnaPrimarniEnergie);
        addFigure(form, 1203, "Celková dodaná energie\n[kWh/(m2*rok)]", &Energy::CelkovaDodanaEnergie);
        addFigure(form, 1204, "Celková energetická\nvztažná plocha [m2]", &Energy::EnergetickyVztaznaPlocha);
        addFigure(form, 1206, "Referenční primární energie\nz neobnovitelných zdrojů [kWh/(m2*rok)]",
                  &Energy::ReferencniPrimarniEnergie);
    });
    excuse = form.range([&] {
        form.combo(1362, "Důvod nezajištění PENB", &Energy::DuvodNezajisteniPENB, &Energy::DuvodNezajisteniPENB_txt,
                   Energy::DuvodNezajisteniPENBTable);
        form.longText(1084, "Komentář:", &Energy::DuvodNezajisteniPENB_Komentar).lines(2);
    });
    addFigure(form, 1207, "Výkon kombinovaných zdrojů\npro vytápění / chlazení [kWh]",
              &Energy::VykonKombinovanychZdroju);
}

void View_DKarta_PENB::addBuildingFacts()
{
    form.group("ESG - osvětlení, zateplení a ohřev vody");
    addList(form, 1053, "Převažující typ svítidel", &Energy::TypSvitidel, &Energy::TypSvitidel_txt,
            Energy::TypSvitidelTable);
    addList(form, 1055, "Dodatečné zateplení obvodových stěn", &Energy::DZObvodovychSten, &Energy::DZObvodovychSten_txt,
            Energy::ZatepleniTable);
    addList(form, 1056, "Dodatečné zateplení střechy", &Energy::DZStrechy, &Energy::DZStrechy_txt,
            Energy::ZatepleniTable);
    addList(form, 1057, "Dodatečné zateplení podlahy", &Energy::DZPodlahy, &Energy::DZPodlahy_txt,
            Energy::ZatepleniTable);
    addList(form, 1058, "Proběhla výměna výplní otvorů", &Energy::VymenaVyplniOtvoru, &Energy::VymenaVyplniOtvoru_txt,
            Energy::VymenaVyplniOtvoruTable);
    addList(form, 1059, "Zdroj tepla pro ohřev TUV", &Energy::ZdrojTeplaTUV, &Energy::ZdrojTeplaTUV_txt,
            Energy::ZdrojTeplaTUVTable);
    addList(form, 1060, "Využití solární energie pro ohřev TUV", &Energy::SolarniEnergieProTUV,
            &Energy::SolarniEnergieProTUV_txt, Energy::SolarniEnergieProTUVTable);
    solarSystem = form.range([&] {
        addFigure(form, 1365, "Počet panelů\ntermického systému", &Energy::PocetPaneluSTS);
        addList(form, 1062, "Stáří instalace solárně termického systému", &Energy::StariInstalaceSTS,
                &Energy::StariInstalaceSTS_txt, Energy::StariInstalaceSTSTable);
    });
}

void View_DKarta_PENB::addEquipment()
{
    form.group("ESG - vybavení a větrání");
    form.check(1002, "Klimatizace", &Energy::Klimatizace);
    form.check(1003, "Venkovní stínicí technika", &Energy::VenkovniStiniciTechnika);
    form.check(1004, "Nadstandardní spotřebiče (např. sauna / bazén)", &Energy::NadstandardniSpotrebice);
    form.check(1005, "Spotřebiče na zemní plyn (např. sporák)", &Energy::SpotrebiceNaZemniPlyn);
    form.check(1008, "Fotovoltaika", &Energy::Fotovoltaika);
    photovoltaics = form.range([&] {
        addList(form, 1063, "Využití produkce fotovoltaiky", &Energy::VyuzitiProdukceFotovoltaiky,
                &Energy::VyuzitiProdukceFotovoltaiky_txt, Energy::VyuzitiProdukceFotovoltaikyTable);
        addFigure(form, 1009, "Výkon stávající fotovoltaiky", &Energy::VykonFotovoltaiky).unit("kWp");
    });
    form.check(1010, "Rekuperace pro ohřev TUV", &Energy::RekuperaceProTUV);
    addList(form, 1006, "Způsob větrání nemovitosti", &Energy::ZpusobVetraniNemovitosti,
            &Energy::ZpusobVetraniNemovitosti_txt, Energy::ZpusobVetraniNemovitostiTable);
    addList(form, RecoveryExtent, "Rozsah nuceného větrání s rekuperací", &Energy::RozsahPouzitiRV,
            &Energy::RozsahPouzitiRV_txt, Energy::RozsahPouzitiRVTable);
}

void View_DKarta_PENB::showCard()
{
    const Energy &energy = part<Energy>();
    const bool hasCertificate = energy.hasCertificate(), hasOneClass = energy.hasOneClass();
    if (hasCertificate != form[Picture].isVisible()) // it would show both classes for a moment
        certificate.setVisible(hasCertificate);
    form[TotalClass].setVisible(hasCertificate && !hasOneClass);
    form[Picture].setVisible(hasCertificate);
    excuse.setVisible(energy.VyhlaskaKod == Energy::noCertificate);

    const QString file = hasOneClass ? "Grafika/PENB_264_2020.svg" : "Grafika/PENB_78_2013.svg";
    if (hasCertificate && std::exchange(picture, file) != file)
        form[Picture].widget<PictureBox>()->LoadImageFile(programData(file));

    solarSystem.setVisible(energy.SolarniEnergieProTUV == Energy::solarThermal);
    photovoltaics.setVisible(energy.Fotovoltaika);
    form[RecoveryExtent].setVisible(energy.ZpusobVetraniNemovitosti == Energy::heatRecovery);
}
