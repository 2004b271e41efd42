#include "views/server/banksettings.h"

#include "foundation/files.h"
#include "foundation/settingsfile.h"
#include "foundation/user.h"
#include "platform/platform.h"
#include "valuation/useridentity.h"
#include "views/server/banklogo.h"
#include "views/valuation/bankfiles.h"
#include "views/valuation/personrows.h"

namespace {

enum Control { Enable = 2308, Identifier = 1097, NamesValuer = 2290, Explanation = 1300, FromBank = 1385 };

} // namespace

// ---- what both have

BankSettingsDialog::BankSettingsDialog(const QString &title, QWidget *parent)
    : SettingsDialog(title, g_BankyCfg.path, parent)
{
}

void BankSettingsDialog::addExplanation(quint64 ICO, const QString &heading, const QString &text)
{
    form.column(480);
    addBankLogo(form, ICO, {240, 60});
    form.info(Explanation, heading, text);
}

bool BankSettingsDialog::save()
{
    draft.changed = true; // also by what the dialog proposed
    if (!saveOwnChanges(draft, g_BankyCfg, draft.path))
        return false;
    g_BankyCfg = draft;
    return true;
}

// ---- Česká spořitelna

SetupBankCSDlg::SetupBankCSDlg(QWidget *parent)
    : BankSettingsDialog("Česká spořitelna - nastavení pro ocenění pro banku", parent)
{
    proposeValuer();
    form.record([this] { return &draft.CS; });
    form.check(Enable, "Povolit ocenění pro Českou spořitelnu", &Banka_CS_Cfg::enable).heading();
    form.label("(pouze pokud je odhadce oprávněn pracovat pro banku)");
    whileEnabled = form.range([this] {
        form.edit(Identifier, "Identifikátor odhadce u banky", &Banka_CS_Cfg::ID).font(1.2).columns(20).needed();
        form.check(NamesValuer, "Zadat odhadce (konkrétní fyzickou osobu)", &Banka_CS_Cfg::Odhadce_enable)
            .info("Zadat odhadce\r\n\r\nJen když je uživatelem programu právnická osoba a banka chce znát fyzickou "
                  "osobu, která ocenění zpracovala.")
            .setEnabled(isEditable && !g_UserIdentity.isNaturalPerson());
    });
    addExplanation(
        Banka_CS_Cfg::ICO, "Česká spořitelna - nastavení",
        "Banku je nutné povolit - jinak je zakázaná ve výběru: Ocenění pro banku ...\r\n\r\nIdentifikátor "
        "odhadce u banky je povinný údaj.\r\n\r\nPokud je uživatelem programu právnická osoba, je pro export "
        "dat potřeba vyplnit i údaje konkrétní fyzické osoby, která vystupuje jako odhadce.");
    form.wide();
    valuer = form.range([this] {
        form.group("Odhadce", 1353);
        addValuerRows(form, draft.CS.Odhadce);
    });
    finish();
}

// A firm has to name a person, who mostly has its address.
void SetupBankCSDlg::proposeValuer()
{
    if (!g_UserIdentity.isNaturalPerson() && draft.CS.Odhadce.spolecnost.isEmpty())
        draft.CS.Odhadce = g_UserIdentity;
}

void SetupBankCSDlg::OnDataChanged(int id)
{
    BankSettingsDialog::OnDataChanged(id);
    whileEnabled.setVisible(draft.CS.enable);
    valuer.setVisible(draft.CS.enable && draft.CS.Odhadce_enable && !g_UserIdentity.isNaturalPerson());
    if (id == Enable || id == NamesValuer)
        growWithForm();
}

bool SetupBankCSDlg::save()
{
    if (!draft.CS.enable || !draft.CS.ID->trimmed().isEmpty())
        return BankSettingsDialog::save();
    user::error("Identifikátor odhadce u banky je povinný údaj.", "Nastavení");
    form[Identifier].setFocus();
    return false;
}

// ---- Fio banka

SetupBankFIODlg::SetupBankFIODlg(QWidget *parent)
    : BankSettingsDialog("FIO banka - nastavení pro ocenění pro banku", parent)
{
    form.record([this] { return &draft.FIO; });
    form.check(Enable, "Povolit ocenění pro FIO banku", &Banka_FIO_Cfg::enable).heading();
    form.label("(pouze pokud je odhadce oprávněn pracovat pro banku)");
    const QString information = bankInformationPath(Banka_FIO_Cfg::ICO);
    form.button(FromBank, "Informace z banky v PDF", "viewpdf",
                [information] { platform::openWithDesktop(information); })
        .setVisible(FileExists(information));
    addExplanation(
        Banka_FIO_Cfg::ICO, "FIO banka - nastavení",
        "Banku je nutné povolit - jinak je zakázaná ve výběru: Ocenění pro banku ...\r\n\r\nOdhadce čestně prohlašuje, "
        "že:\r\n1. je osobou uvedenou na seznamu znalců vztahující se k nemovitostem vedeném příslušným soudem anebo "
        "osobou s certifikátem vystaveným jednou z následujících institucí :\r\n a) Vysoké učení technické v Brně, "
        "Ústav soudního inženýrství,\r\n b) Bankovní institut vysoká škola, a.s., IČ 618 58 307,\r\n c) Společnost pro "
        "certifikaci odhadců majetku, o.p.s., IČ 257 71 582, či\r\n d) Vysoká škola ekonomická v Praze, Certifikační "
        "ústav VŠE Praha, IČ 613 84 399;\r\n2. má povolení k provozování příslušné podnikatelské činnosti;\r\n3. bude "
        "Banku vždy informovat o své případné podjatosti ve vztahu k oceňované nemovitosti, k jejímu vlastníku, "
        "resp.nabyvateli, či ke klientovi Banky;\r\n4. neprovozuje realitní ani jinou činnost ve vztahu k "
        "nemovitostem, u nichž vyhotovil nebo vyhotovuje Výstup\r\n5. má uzavřeno pojištění(resp.je pojištěn) "
        "příslušných profesních rizik s příslušnou pojišťovnou a zavazuje se příslušnou pojistku předložit Bance na "
        "její vyžádání.\r\n");
    finish();
}
