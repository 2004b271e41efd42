#include "views/wsdp/wsdpdialog.h"

#include "toolkit/forms/repeatguard.h"
#include "toolkit/grid/grid.h"
#include "valuation/head.h"
#include "valuation/open/openvaluation.h"
#include "wsdp/login.h"

#include <QPushButton>
#include <QScreen>

static WsdpDate termsOfValuation()
{
    if (!g_Posudek.isOpen())
        return {};
    const PosudekHead &head = *g_Posudek.head;
    const bool hasDay = head.ke_dni.isSet() && !head.hasDayOfExtract; // a newer sheet is wanted by now
    return {hasDay, hasDay ? head.ke_dni : DateDMY::today(), head.WSDP_UcelKod, *head.CisloJednaci};
}

WsdpDialog::WsdpDialog(const QString &title, QWidget *parent)
    : MyDialog(parent)
    , terms(termsOfValuation())
{
    setWindowTitle(title);
    const WsdpAccount &account = g_WsdpLogin.account();
    lowerLabel((account.isTrial() ? "NA ZKOUŠKU:  " : "Účet:  ") + account.name()).tip(account.FormatText());
}

void WsdpDialog::finish()
{
    cancelButton(2, "Zavřít");
    ignoreRepeats(*this);
    setSavesNothing();
    form.DataToControls();
}

void WsdpDialog::takeTermsOf(const WsdpDialog &before)
{
    terms = before.terms;
    form.DataToControls();
}

std::function<void()> WsdpDialog::alone(std::function<void()> work)
{
    return [this, work = std::move(work)] {
        if (std::exchange(isWorking, true))
            return;
        work();
        isWorking = false;
        if (!g_WsdpLogin.isLoggedIn())
            reject();
    };
}

void WsdpDialog::done(int result)
{
    if (!isWorking || result == Accepted)
        MyDialog::done(result);
}

// ---- controls

void WsdpDialog::addPicker(WSDP_ObecKU_Dlg_Part::Mode mode)
{
    picker = new WSDP_ObecKU_Dlg_Part(mode);
    picker->setRoomForRows(4);
    form.add(Picker, {}, picker).fill();
    placeRequest = mode == WSDP_ObecKU_Dlg_Part::Territories ? "Vyberte katastrální území." : "Vyberte část obce.";
    connect(picker, &WSDP_ObecKU_Dlg_Part::chosen, this, [this] { note({}); });
}

Grid *WsdpDialog::addGrid(int id, const QString &name, int rows)
{
    // On a low screen, such as a notebook's at 200 %, long lists would hide what stands below them.
    constexpr int lowScreen = 600;
    const bool isLow = screen()->availableSize().height() < lowScreen;
    auto *grid = new Grid;
    grid->setRoomForRows(isLow ? rows * 2 / 3 : rows);
    grid->setMultiSelection(true);
    form.add(id, {}, grid).named(name).fill();
    return grid;
}

FormItem &WsdpDialog::addEnterButton(int id, const QString &text, const QString &icon, std::function<void()> work)
{
    const auto press = alone([this, work = std::move(work)] {
        note({});
        work();
    });
    FormItem &button = form.button(id, text, icon, press);
    button.widget<QPushButton>()->setDefault(true);
    form.label(Note, {}).beside().fill();
    return button;
}

void WsdpDialog::addValidity(const QString &remark)
{
    pastDayRemark = remark;
    form.check(AtDate, "Stav ke dni", &terms.isSet);
    form.edit(Date, {}, &terms.date).beside();
    form.warning(DateNote, remark).beside().fill();
}

// ---- what is entered

void WsdpDialog::note(const QString &text)
{
    form[Note].setText(text);
}

bool WsdpDialog::has(bool entered, int control, const QString &request)
{
    if (!entered) {
        note(request);
        form[control].setFocus();
    }
    return entered;
}

bool WsdpDialog::hasPlace()
{
    if (picker->place())
        return true;
    note(placeRequest);
    picker->focusNextStep();
    return false;
}

void WsdpDialog::OnDataChanged(int id)
{
    if (id)
        note({});
    if (!pastDayRemark)
        return;
    form[Date].setEnabled(terms.isSet);
    form[DateNote].setVisible(terms.isSet);
    form[DateNote].setText(
        terms.datumK().isSet() ? *pastDayRemark : "Použije se aktuální stav: historie sahá od 5.9.2001 do včerejška.");
}
