#include "views/valuation/headview.h"

#include "foundation/files.h"
#include "foundation/notices.h"
#include "foundation/number.h"
#include "foundation/user.h"
#include "platform/platform.h"
#include "toolkit/forms/menu.h"
#include "toolkit/forms/picturebox.h"
#include "valuation/open/openvaluation.h"
#include "views/valuation/bankfiles.h"
#include "views/valuation/registerlookup.h"

#include <QAbstractButton>
#include <QLabel>
#include <QUrl>

static constexpr quint32 otherPurpose = 100, insolvency = 10;
static constexpr int readableEmail = 190;
static constexpr quint64 otherBank = 1; // which only its name tells

static PosudekHead &head()
{
    return g_Posudek.head;
}

// The controls of the client and of the payer.
struct View_PosudekHead::PersonIds {
    Objednatel PosudekHead::*person;
    int ICO, DIC, spolecnost, jmeno, prijmeni, titulPredJmenem, titulZaJmenem;
    int nazevUlice, typCisloDomovni, cisloDomovni, cisloOrientacni, cisloOrientacniPismeno;
    int nazevCastiObce, nazevMestskehoObvodu, nazevObce, psc, nazevStatu, telefon, email;
    int search, mail;

    Objednatel &record() const { return head().*person; }
};

// ---- the form

View_PosudekHead::View_PosudekHead(QWidget *parent)
    : MyFormView(parent)
{
    // clang-format off
    static constexpr PersonIds client = {
        &PosudekHead::objednatel,
        1011, 1231, 1226, 1227, 1228, 1500, 1501,
        1026, 1053, 1147, 1198, 1199,
        1065, 1395, 1042, 1229, 1189, 1985, 1986,
        1062, 1346};
    static constexpr PersonIds payer = {
        &PosudekHead::platce,
        1240, 1241, 1232, 1237, 1238, 1344, 1345,
        1027, 1054, 1148, 1200, 1203,
        1394, 1068, 1043, 1239, 1190, 1987, 1988,
        1063, 1347};
    // clang-format on
    setWindowTitle("Ocenění");
    form.record([] { return &head(); });
    addBasics();
    form.group("Objednatel");
    addPerson(client);
    form.column();
    form.record([] { return &head(); });
    addAddress();
    addExpertOpinion();
    addBank();
    form.group("Plátce", 1384);
    form.check(2422, "Plátce je shodný s objednatelem", &PosudekHead::shodny_platce);
    addPerson(payer);
    refresh();
}

void View_PosudekHead::addBasics()
{
    form.add(1144, {}, new QLabel).font(1.4, 600).fill();
    form.button(1169, "Kontrolní tisk", "application-msword", [] {}).beside().setEnabled(false);
    form.edit(1058, "Název", &PosudekHead::Nazev_dlouhy).heading().prompt("Vyplňte název ...");

    form.wide();
    form.group("Základní informace");
    form.combo(2289, "Druh", &PosudekHead::Odhad_Zp, PosudekHead::Odhad_ZpTable).font(1.2, 600);
    form.combo(1612, "Účel", &PosudekHead::UcelKod, &PosudekHead::Ucel, PosudekHead::UcelTable).prompt("Vyberte účel");
    form.edit(1615, "Jiný účel", &PosudekHead::UcelJiny).fill();
    form.edit(1202, "Předmět", &PosudekHead::PredmetText)
        .columns(20)
        .fill()
        .info("Předmět ocenění (kategorie)\r\n\r\nNastavuje se většinou automaticky podle využití vybrané hlavní "
              "nemovitosti.\r\n(s možností ruční změny)\r\n\r\nPro areál je nutné nastavit předmět ručně.");
    form.button(1167, "Vybrat", {}, [this] { chooseSubject(); }).beside();
    form.edit(1195, "Zpracováno ke dni", &PosudekHead::ke_dni)
        .info("Zpracováno ke dni - datum ke kterému je ocenění platné v současném stavu\r\n\r\nPokud se zde zadá "
              "datum, tak se toto datum nabízí při objednávání LV.\r\n\r\nNezadané datum se automaticky doplní při "
              "vložení prvního LV do ocenění.");
    form.edit(1179, "Vypracováno dne", &PosudekHead::zpracovano);
    form.combo(1191, "Vyhotovení", &PosudekHead::Vyhotoveni_tisk, ComboItems::numbers(0, 9));
    form.check(1002, "elektronicky", &PosudekHead::Vyhotoveni_el).beside();
}

void View_PosudekHead::addAddress()
{
    form.group("Adresa hlavní nemovitosti", 1373)
        .tip("Adresa hlavní nemovitosti\r\n\r\nNastavuje se automaticky podle vybrané hlavní nemovitosti.\r\n(Seznam "
             "nemovitostí - další - Vybrat jako hlavní nemovitost)");
    for (const int id : {1242, 1243}) {
        auto *text = new QLabel;
        text->setTextFormat(Qt::PlainText);
        text->setTextInteractionFlags(Qt::TextSelectableByMouse);
        text->setContentsMargins(0, 0, look::wideSpacing, 0);
        form.add(id, {}, text);
    }
    form[1243].beside();
}

void View_PosudekHead::addPerson(const PersonIds &ids)
{
    static const QStringList before = {"Bc.",   "BcA.",  "DiS.",  "doc.",  "dr.h.c.", "DSc.",  "Ing.",  "Ing.arch.",
                                       "JUDr.", "MDDr.", "MgA.",  "Mgr.",  "MUDr.",   "MVDr.", "Ph.D.", "PharmDr.",
                                       "PhDr.", "prof.", "RNDr.", "Th.D.", "ThDr.",   "ThLic."};
    static const QStringList after = {"Ph.D.", "MBA", "DiS.", "CSc.", "DrSc."};
    static constexpr IdText numberKinds[] = {{1, "č.p."}, {2, "č.e."}};

    form.record([ids] { return &ids.record(); });
    form.edit(ids.ICO, "IČO", &Objednatel::ICO).blankZero().columns(10);
    form.edit(ids.DIC, "DIČ", &Objednatel::DIC).columns(12).beside();
    form.button(ids.search, "Hledat v ARES", "edit-find", [this, ids] { lookUp(ids); })
        .beside()
        .tip("Hledá v ARES firmy nebo OSVČ\r\n\r\nPokud je zadané IČO, hledá podle něj a rovnou vyplní "
             "údaje.\r\n\r\nJinak hledá podle 'společnost' (i část názvu) nebo 'příjmení jméno'.\r\nNalezené výsledky "
             "dá vybrat v menu.\r\nZobrazí jen prvních 20 výsledků\r\n(pokud se hledaná firma nevešla do prvních 20 "
             "výsledků tak zadejte název přesněji)");
    form.edit(ids.spolecnost, "Společnost", &Objednatel::spolecnost).fill();
    form.edit(ids.jmeno, "Jméno", &Objednatel::jmeno).columns(14).fill();
    form.edit(ids.prijmeni, "Příjmení", &Objednatel::prijmeni).columns(14).fill().beside();
    form.combo(ids.titulPredJmenem, "Titul před", &Objednatel::titulPredJmenem, before).editable().columns(5);
    form.combo(ids.titulZaJmenem, "za jménem", &Objednatel::titulZaJmenem, after).editable().columns(5).beside();
    form.edit(ids.nazevUlice, "Ulice", &Objednatel::nazevUlice).fill();
    form.combo(ids.typCisloDomovni, "Číslo", &Objednatel::typCisloDomovni, numberKinds);
    form.edit(ids.cisloDomovni, {}, &Objednatel::cisloDomovni).blankZero().columns(5).beside();
    form.edit(ids.cisloOrientacni, "/", &Objednatel::cisloOrientacni).blankZero().columns(4).beside();
    form.edit(ids.cisloOrientacniPismeno, {}, &Objednatel::cisloOrientacniPismeno).columns(2).beside();
    form.edit(ids.nazevCastiObce, "Část obce", &Objednatel::nazevCastiObce).columns(14).fill();
    form.edit(ids.nazevMestskehoObvodu, "Městský obvod", &Objednatel::nazevMestskehoObvodu).columns(14).fill().beside();
    form.edit(ids.nazevObce, "Obec", &Objednatel::nazevObce).columns(14).fill();
    form.edit(ids.psc, "PSČ", &Objednatel::psc).blankZero().columns(6).beside();
    form.combo(ids.nazevStatu, "Stát", &Objednatel::nazevStatu, QStringList{"Česká republika", "Slovenská republika"})
        .editable();
    form.edit(ids.telefon, "Telefon", &Objednatel::telefon).columns(16);
    form.edit(ids.email, "E-mail", &Objednatel::email).fill().beside().widget()->setMinimumWidth(readableEmail);
    form.button(ids.mail, {}, "mail-send", [this, ids] { writeMail(ids); })
        .beside()
        .tip("Otevře emailového klienta s vyplněnou adresou.\r\n\r\n(funguje s MS Outlook nebo pokud je v systému "
             "nastavena správně asociace pro mailto:)");
}

void View_PosudekHead::addExpertOpinion()
{
    form.group("Znalecký posudek", 1174);
    form.edit(1173, "Evidenční číslo", &PosudekHead::ZP_EV).fill();
    form.combo(1080, "Obor", &PosudekHead::ZP_Obor1, PosudekHead::ZP_OborTable).editable().fill();
    form.combo(1081, "Další obor", &PosudekHead::ZP_Obor2, PosudekHead::ZP_OborTable).editable().fill();
    form.check(1214, "Doložka podle § 127a občanského soudního řádu", &PosudekHead::Dolozka_127_ors);
    form.edit(1079, "Číslo jednací zadavatele", &PosudekHead::CisloJednaci)
        .fill()
        .info("Číslo jednací zadavatele znaleckého posudku\r\n\r\npokud je zadavatelem orgán veřejné moci a pokud jej "
              "zadavatel znalci sdělil\r\n\r\nUvede se na titulní stranu.\r\n\r\nPokud se objednávají data přes "
              "bezúplatný účet WSDP (orgány veřejné moci), tak jde o povinný údaj.");
    form.combo(1613, "Účel k číslu jednacímu", &PosudekHead::WSDP_UcelKod)
        .keepUnknown()
        .info("Účel k jednacímu číslu zadavatele znaleckého posudku\r\n\r\npokud je zadavatelem orgán veřejné moci a "
              "pokud jej zadavatel znalci sdělil\r\n\r\nPokud se objednávají data přes bezúplatný účet WSDP (orgány "
              "veřejné moci), tak jde o povinný údaj.")
        .setEnabled(false); // the codes come with the client of the cadastre's web service
}

void View_PosudekHead::addBank()
{
    form.group("Banka", 1175);
    form.check(1204, "Ocenění pro banku", &PosudekHead::banka_pro)
        .info("Ocenění pro banku\r\n\r\nDostupnost výběru některých bank může být závislá na Úvod - Nastavení "
              "bank\r\n(kde je nutné banku povolit a připadně vyplnit i další údaje)");
    form.edit(1205, "Banka", &PosudekHead::banka).font(1.2, 600).columns(18).fill();
    form.button(1654, "Vybrat", {}, [this] { chooseBank(); }).beside();
    bankLogo = new PictureBox;
    bankLogo->setFixedSize(120, 36);
    form.add(1206, " ", bankLogo);
    form.add(1207, " ", new QLabel).beside();
    form.button(1385, "Informace banky", "viewpdf", [this] { platform::openWithDesktop(bankInformation); }).beside();
    form.edit(1377, "Objednávka ze dne", &PosudekHead::banka_objednavka_dne);
    form.edit(2184, "Číslo objednávky", &PosudekHead::banka_ID).columns(16).fill().beside();
    form.combo(1376, "Účel úvěru", &PosudekHead::banka_ucel_kod, &PosudekHead::banka_ucel_txt,
               PosudekHead::BankaUcelTable);
    form.edit(2209, "Poradce", &PosudekHead::banka_poradce).fill();
    form.edit(1989, "Telefon", &PosudekHead::banka_poradce_telefon).columns(16);
    form.edit(1990, "E-mail", &PosudekHead::banka_poradce_email)
        .fill()
        .beside()
        .widget()
        ->setMinimumWidth(readableEmail);
}

// ---- what is shown

void View_PosudekHead::refresh()
{
    form[1144].setText(g_Posudek.displayName);
    form[1242].setText(head().adresa.FormatAddress());
    form[1243].setText(head().adresa.FormatDetails(true));
    form.DataToControls();
}

void View_PosudekHead::OnActivateView(bool active)
{
    if (!active)
        g_Posudek.SaveHead();
    else if (head().changed)
        refresh();
}

void View_PosudekHead::OnDataChanged(int id)
{
    if (id)
        head().changed = true;
    switch (id) {
    case 2289: refuseExpertOpinion(); break;
    case 1612: prepareInsolvency(); break;
    case 1195: passOnValuationDate(); break;
    }
    if (id == 0 || id == 2289 || id == 1612 || id == 1204 || id == 2422)
        showSections();
}

void View_PosudekHead::refuseExpertOpinion()
{
    if (!head().Odhad_Zp || g_ZPCfg.enable)
        return;
    head().Odhad_Zp = 0;
    form.DataToControls(2289);
    user::error("Znalecký posudek není povolen.\r\n\r\nZkontrolujte Úvod - Ostatní nastavení - Znalecký posudek",
                "Znalecký posudek");
}

void View_PosudekHead::showSections()
{
    const bool isOpinion = head().Odhad_Zp;
    setUpdatesEnabled(false);
    form[1615].setVisible(head().UcelKod == otherPurpose);
    form.between(1174, 1613).setVisible(isOpinion);
    form.between(1175, 1204).setVisible(!isOpinion);
    form.between(1205, 1990).setVisible(!isOpinion && head().banka_pro);
    form.between(1384, 2422).setVisible(!isOpinion);
    form.between(1240, 1347).setVisible(!isOpinion && !head().shodny_platce);
    showBank();
    setUpdatesEnabled(true);
}

void View_PosudekHead::showBank()
{
    const quint64 ICO = head().banka_ico;
    const bool isKnown = !head().Odhad_Zp && head().banka_pro && ICO > otherBank;
    form[1206].setVisible(isKnown && bankLogo->LoadImageFile(bankLogoPath(ICO)));
    form[1207].setVisible(isKnown);
    form[1207].setText("IČO  " + FormatICO(ICO));
    form[1205].setReadOnly(ICO != otherBank);
    bankInformation = isKnown && FileExists(bankInformationPath(ICO)) ? bankInformationPath(ICO) : QString();
    form[1385].setVisible(!bankInformation.isEmpty());
}

// All data cards are valued at the new date, then whatever shows their values follows.
void View_PosudekHead::passOnValuationDate()
{
    for (const Notice notice : {Notice::CardDateChanged, Notice::CardsChanged, Notice::ValuesChanged})
        notices::send(notice);
}

// Insolvency proceedings want the pledges sorted by creditor, with the properties that have none.
void View_PosudekHead::prepareInsolvency()
{
    if (head().UcelKod != insolvency)
        return;
    ZastavyNastaveni &pledges = g_Posudek.zastavy;
    pledges.changed |= pledges.print_mode != 4 || pledges.nezajistene != 1;
    pledges.print_mode = 4;
    pledges.nezajistene = 1;
}

// ---- what the buttons do

void View_PosudekHead::lookUp(const PersonIds &ids)
{
    if (!lookUpInRegister(ids.record(), form[ids.search].widget()))
        return;
    head().changed = true;
    form.DataToControls();
}

void View_PosudekHead::writeMail(const PersonIds &ids)
{
    const QString email = ids.record().email->trimmed();
    if (email.isEmpty())
        return;
    QUrl address;
    address.setScheme("mailto");
    address.setPath(email);
    platform::openWithDesktop(address.toString(QUrl::FullyEncoded));
}

void View_PosudekHead::chooseSubject()
{
    const auto chosen = TrackPopupMenuFromTable(PosudekHead::PredmetTable, form[1167].widget());
    if (!chosen)
        return;
    head().PredmetKod = quint32(*chosen);
    form[1202].enterText(codeText(PosudekHead::PredmetTable, int(*chosen)));
}

void View_PosudekHead::chooseBank()
{
    ChoiceMenu menu;
    for (const IdText &bank : PosudekHead::BankaTable) {
        const bool isOff = (bank.id == Banka_CS_Cfg::ICO && !g_BankyCfg.CS.enable)
                           || (bank.id == Banka_FIO_Cfg::ICO && !g_BankyCfg.FIO.enable);
        if (bank.id == separatorId)
            menu.line();
        else
            menu.add(bank.id, bank.text, {}, !isOff);
    }
    const auto chosen = menu.choose(form[1654].widget());
    if (!chosen)
        return;
    const bool isOther = *chosen == otherBank;
    head().banka_ico = quint64(*chosen);
    head().banka = isOther ? QString() : codeText(PosudekHead::BankaTable, int(*chosen));
    head().changed = true;
    form.DataToControls(1205);
    if (isOther)
        form[1205].setFocus();

    // Nobody else has ordered the valuation, so the bank did.
    Objednatel &client = head().objednatel;
    if (!isOther && !client.ICO && client.spolecnost.isEmpty() && client.prijmeni.isEmpty()) {
        client.ICO = head().banka_ico;
        form.DataToControls();
        form[1062].widget<QAbstractButton>()->click();
    }
}
