#include "views/datacard/conditiontab.h"

namespace {

using State = DKarta_TechStav;

enum Control { EstimatedYear = 1007, Date = 1194, DefectsText = 3971, DefectsMenu = 9001 };

constexpr int yearWidth = 6;

// The controls that tell of the past reconstructions of a building or a unit, and their fields.
struct Reconstructions {
    int headingId, firstRadioId, yearId, firstCheckId;
    const char *ofWhat;
    State::Reconstruction State::*extent;
    quint32 State::*year, State::*works;
    CodeTable bits; // of the works
};

constexpr Reconstructions ofBuilding = {
    1240, 1251, 1236, 1261, "stavby", &State::Rekonstrukce, &State::Rek_rok, &State::Rek_flag, State::buildingWorks};
constexpr Reconstructions ofUnit = {
    1241, 1254, 1204, 1265, "jednotky", &State::Rekonstrukce2, &State::Rek2_rok, &State::Rek2_flag, State::unitWorks};

void addReconstructions(Form &form, const Reconstructions &of, const QString &heading)
{
    form.group(heading, of.headingId);
    form.radio(of.firstRadioId, "bez rekonstrukce", of.extent, State::NoReconstruction);
    form.radio(of.firstRadioId + 1, "dílčí rekonstrukce", of.extent, State::Partial).beside();
    form.radio(of.firstRadioId + 2, "celková rekonstrukce", of.extent, State::Complete).beside();
    form.edit(of.yearId, "rok", of.year)
        .blankZero()
        .columns(yearWidth)
        .tip(QString("Rok dílčí nebo celkové rekonstrukce %1\r\n(podle toho co je vybrané)").arg(of.ofWhat))
        .beside();
    int id = of.firstCheckId;
    for (const IdText &work : of.bits) {
        FormItem &box = form.checkBit(id++, work.text, of.works, work.id);
        if (box.id() != of.firstCheckId)
            box.beside();
    }
}

void showReconstructions(Form &form, const Reconstructions &of, const State &state)
{
    const int lastCheckId = of.firstCheckId + int(of.bits.size()) - 1;
    form[of.yearId].setEnabled(state.*of.extent != State::NoReconstruction);
    form.between(of.firstCheckId, lastCheckId).setEnabled(state.*of.extent == State::Partial);
}

} // namespace

View_DKarta_TechStav::View_DKarta_TechStav(const CardKey &key, QWidget *parent)
    : CardTab(key, parent)
{
    bindPart<State>();
    form.wide(900);
    addState();
    addDefects();
    addReconstructions(form, ofBuilding, isUnit() ? "Minulé rekonstrukce stavby" : "Minulé rekonstrukce");
    if (isUnit())
        addReconstructions(form, ofUnit, "Minulé rekonstrukce jednotky");
    addHelp(1300, "Technický stav nemovitosti",
            "Datum dokončení stavby:\r\n\r\n  Pokud je datum v RUIAN, tak se převezme.\r\n  Jinak lze vyplnit přesné "
            "datum (pokud je známo) nebo rok odhadem.\r\n  (u roku odhadem se počítá 1.1 zadaného roku)\r\n\r\nStáří "
            "se počítá z data ke kterému je zpracováno ocenění.\r\nToto datum (na kartě Ocenění) tak musí být "
            "vyplněno.\r\n\r\nOpotřebení odhadem %.\r\n  Slouží pro výpočet věcné hodnoty (nákladová metoda).");
}

void View_DKarta_TechStav::addState()
{
    form.group("Technický stav");
    form.combo(3941, isUnit() ? "Technický stav stavby" : "Technický stav nemovitosti", &State::StavKod, &State::Stav,
               State::StavTable)
        .needed();
    if (isUnit())
        form.combo(3942, "Technický stav jednotky", &State::StavKod2, &State::Stav2, State::StavTable).needed();
    form.label("Dokončení stavby");
    form.radio(1018, "datum:", &State::odhadem, false).beside();
    form.radio(1019, "odhadem rok", &State::odhadem, true).beside();
    form.edit(Date, {}, &State::Dokonceni).named("Datum dokončení stavby").beside();
    form.edit(EstimatedYear, {}, &State::Dokonceni_odhad)
        .named("Rok dokončení stavby")
        .blankZero()
        .columns(yearWidth)
        .beside();
    form.computed(3991, "Stáří roků", &State::stari).columns(yearWidth);
    form.edit(3951, "Opotřebení odhadem %", &State::opotrebeni)
        .max(100)
        .blankZero()
        .alignRight()
        .columns(yearWidth)
        .beside();
    noAge =
        &form.warning("Není zadané datum ke kterému je zpracováno ocenění (karta Ocenění)", "Nelze spočítat stáří !");
}

void View_DKarta_TechStav::addDefects()
{
    static constexpr IdText usualDefects[] = {{0, "vlhkost zdiva"},
                                              {1, "poškozená střešní krytina"},
                                              {2, "porucha krovů"},
                                              {3, "trhliny ve zdivu"},
                                              {4, "trhliny ve stropech"}};
    const QString label = QString("viditelné technické nedostatky stavby") + (isUnit() ? " nebo jednotky" : "");
    form.combo(3961, label, &State::NedostatkyKod, &State::Nedostatky, State::NedostatkyTable).needed();
    form.longText(DefectsText, {}, &State::nedostatky_popis)
        .named("Popis nedostatků")
        .lines(2)
        .userTexts(DefectsMenu, "techstav_nedostatky", UserTextPlace::AppendAfterComma, usualDefects);
}

void View_DKarta_TechStav::showCard()
{
    const State &state = condition();
    form[Date].setVisible(!state.odhadem);
    form[EstimatedYear].setVisible(state.odhadem);
    noAge->setVisible(!card().ke_dni.isSet());
    form.between(DefectsText, DefectsMenu).setEnabled(state.hasDefects());
    showReconstructions(form, ofBuilding, state);
    if (isUnit())
        showReconstructions(form, ofUnit, state);
}
