#include "views/valuation/headview.h"

#include "foundation/files.h"
#include "foundation/notices.h"
#include "foundation/number.h"
#include "foundation/user.h"
#include "platform/platform.h"
#include "toolkit/forms/factlist.h"
#include "toolkit/forms/infobox.h"
#include "toolkit/forms/menu.h"
#include "toolkit/forms/picturebox.h"
#include "valuation/banks.h"
#include "valuation/experts.h"
#include "valuation/head.h"
#include "valuation/open/dates.h"
#include "valuation/open/openvaluation.h"
#include "valuation/pledgesettings.h"
#include "views/cadastre/purposecombo.h"
#include "views/reports/exportjob.h"
#include "views/valuation/bankfiles.h"
#include "views/valuation/personrows.h"

#include <QAbstractButton>
#include <QLabel>
#include <QStylePainter>

static constexpr quint32 insolvency = 10;
static constexpr int addressLines = 3;
static constexpr quint64 otherBank = 1; // which only its name tells

namespace {

// The controls that are looked for again.
enum Control {
    Identity = 1144,
    CheckPrint = 1169,
    Kind = 2289,
    Purpose = 1612,
    OtherPurpose = 1615,
    Subject = 1202,
    SubjectButton = 1167,
    ValuationDate = 1195,
    WritingDate = 1179,
    EarlyWriting = 1196,
    Address = 1242,
    CasePurpose = 1613,
    ForBank = 1204,
    PayerMail = 1347,
    BankName = 1205,
    BankButton = 1654,
    BankLogo = 1206,
    BankNumber = 1207,
    BankInformation = 1385,
    SamePayer = 2422,
};

// A long name has a line of its own, and is cut only where that is too short.
class IdentityLabel : public QLabel {
public:
    QSize minimumSizeHint() const override { return {100, QLabel::minimumSizeHint().height()}; }

protected:
    void paintEvent(QPaintEvent *) override
    {
        QStylePainter painter(this);
        const QRect place = contentsRect();
        painter.drawItemText(place, Qt::AlignVCenter, palette(), isEnabled(),
                             fontMetrics().elidedText(text(), Qt::ElideRight, place.width()), foregroundRole());
    }
};

} // namespace

static PosudekHead &head()
{
    return *g_Posudek.head;
}

// clang-format off
static constexpr PersonIds payerIds = {
    1240, 1241, 1232, {1344, 1237, 1238, 1345},
    1027, 1054, 1148, 1200, 1203,
    1394, 1068, 1043, 1239, 1190, 1987, 1988,
    1063, PayerMail};
// clang-format on

// ---- the form

// The bank stands before the client, since choosing it may fill in the client's fields.
View_PosudekHead::View_PosudekHead(QWidget *parent)
    : MyFormView(parent)
{
    setWindowTitle("Ocenění");
    form.alignEnds();
    form.record([] { return &head(); });
    addTitle();
    form.wide();
    addBasics();
    form.column();
    addAddress();
    form.wide();
    expertOpinion = form.range([this] { addExpertOpinion(); });
    bank = form.range([this] { addBank(); });
    form.group("Objednatel");
    addClientRows(form, {}, head().objednatel, head().changed);
    payer = form.range([this] { addPayer(); });
    setTabOrder(form[PayerMail].widget(),
                form[CheckPrint].widget()); // Tab goes on from the name to what else is needed
    refresh();
}

void View_PosudekHead::addTitle()
{
    auto *identity = new IdentityLabel;
    identity->setTextFormat(Qt::PlainText);
    identity->setProperty("look", "label");
    identity->setContentsMargins(0, 0, look::spacing, 0);
    form.add(Identity, {}, identity).font(1.2, 600);
    QWidget *name = form.edit(1058, {}, &PosudekHead::Nazev_dlouhy)
                        .heading()
                        .columns(44)
                        .beside()
                        .prompt("Vyplňte název ...")
                        .tip("Název")
                        .widget();
    name->setMinimumWidth(name->sizeHint().width()); // else it gets a line of its own
    form.button(CheckPrint, "Kontrolní tisk", "application-msword", printHeadCheck).beside();
}

void View_PosudekHead::addBasics()
{
    form.group("Základní informace");
    form.combo(Kind, "Druh", &PosudekHead::Odhad_Zp, PosudekHead::Odhad_ZpTable).decisive().font(1.0, 600);
    form.combo(Purpose, "Účel", &PosudekHead::UcelKod, &PosudekHead::Ucel, PosudekHead::UcelTable)
        .decisive()
        .prompt("Vyberte účel")
        .fill()
        .beside();
    form.edit(OtherPurpose, "Jiný účel", &PosudekHead::UcelJiny).fill();
    form.edit(Subject, "Předmět", &PosudekHead::PredmetText)
        .columns(20)
        .fill()
        .info("Předmět ocenění (kategorie)\r\n\r\nNastavuje se většinou automaticky podle využití vybrané hlavní "
              "nemovitosti.\r\n(s možností ruční změny)\r\n\r\nPro areál je nutné nastavit předmět ručně.");
    QWidget *subject = form[Subject].widget();
    subject->setMinimumWidth(subject->sizeHint().width()); // what follows gives way to it
    form.button(SubjectButton, "Vybrat", {}, [this] { chooseSubject(); }).beside().named("Vybrat předmět");
    form.combo(1191, "Vyhotovení", &PosudekHead::Vyhotoveni_tisk, ComboItems::numbers(0, 9)).beside();
    form.check(1002, "elektronicky", &PosudekHead::Vyhotoveni_el).beside();
    form.edit(ValuationDate, "Zpracováno ke dni", &PosudekHead::ke_dni)
        .needed("Datum")
        .info("Zpracováno ke dni - datum ke kterému je ocenění platné v současném stavu\r\n\r\nPokud se zde zadá "
              "datum, tak se toto datum nabízí při objednávání LV.\r\n\r\nNezadané datum se automaticky doplní při "
              "vložení prvního LV do ocenění.");
    form.edit(WritingDate, "Vypracováno dne", &PosudekHead::zpracovano).needed("Datum").beside();
    form.add(EarlyWriting, {}, new InfoBox({}, {}, InfoBox::Danger))
        .named("Vypracováno před výpisem z katastru")
        .fill();
}

void View_PosudekHead::addAddress()
{
    form.group("Adresa hlavní nemovitosti", 1373)
        .tip("Adresa hlavní nemovitosti\r\n\r\nNastavuje se automaticky podle vybrané hlavní nemovitosti.\r\n(Seznam "
             "nemovitostí - další - Vybrat jako hlavní nemovitost)");
    auto *lines = new QLabel;
    lines->setTextFormat(Qt::PlainText);
    lines->setTextInteractionFlags(Qt::TextSelectableByMouse);
    lines->setAlignment(Qt::AlignTop);
    lines->setMinimumHeight(addressLines * fontMetrics().lineSpacing());
    lines->setContentsMargins(0, 0, look::wideSpacing, 0);
    form.add(Address, {}, lines);
    addressDetails = new FactList;
    form.add(1243, {}, addressDetails).columns(50).beside(); // also while empty, so that the form keeps its shape
}

void View_PosudekHead::addPayer()
{
    form.group("Plátce", 1384);
    form.groupCheck(SamePayer, "Plátce je shodný s objednatelem", &PosudekHead::shodny_platce);
    payerDetails = form.range([this] { addClientRows(form, payerIds, head().platce, head().changed); });
}

void View_PosudekHead::addExpertOpinion()
{
    form.group("Znalecký posudek", 1174);
    form.edit(1173, "Evidenční číslo", &PosudekHead::ZP_EV).columns(20);
    form.check(1214, "Doložka podle § 127a občanského soudního řádu", &PosudekHead::Dolozka_127_ors).beside();
    form.combo(1080, "Obor", &PosudekHead::ZP_Obor1, PosudekHead::ZP_OborTable).editable().fill();
    form.combo(1081, "Další obor", &PosudekHead::ZP_Obor2, PosudekHead::ZP_OborTable).editable().fill();
    form.edit(1079, "Číslo jednací", &PosudekHead::CisloJednaci)
        .fill()
        .info("Číslo jednací zadavatele znaleckého posudku\r\n\r\npokud je zadavatelem orgán veřejné moci a pokud jej "
              "zadavatel znalci sdělil\r\n\r\nUvede se na titulní stranu.\r\n\r\nPokud se objednávají data přes "
              "bezúplatný účet WSDP (orgány veřejné moci), tak jde o povinný údaj.");
    form.combo(CasePurpose, "jeho účel", &PosudekHead::WSDP_UcelKod)
        .columns(16)
        .fill()
        .beside()
        .keepUnknown()
        .info("Účel k jednacímu číslu zadavatele znaleckého posudku\r\n\r\npokud je zadavatelem orgán veřejné moci a "
              "pokud jej zadavatel znalci sdělil\r\n\r\nPokud se objednávají data přes bezúplatný účet WSDP (orgány "
              "veřejné moci), tak jde o povinný údaj.");
}

void View_PosudekHead::addBank()
{
    form.group("Banka", 1175);
    form.groupCheck(ForBank, "Ocenění pro banku", &PosudekHead::banka_pro)
        .info("Ocenění pro banku\r\n\r\nDostupnost výběru některých bank může být závislá na Úvod - Nastavení "
              "bank\r\n(kde je nutné banku povolit a případně vyplnit i další údaje)");
    bankDetails = form.range([this] { addBankOrder(); });
}

void View_PosudekHead::addBankOrder()
{
    form.edit(BankName, "Banka", &PosudekHead::banka).font(1.0, 600).fill();
    form.button(BankButton, "Vybrat", {}, [this] { chooseBank(); }).beside().named("Vybrat banku");
    form.add(BankNumber, {}, new QLabel).beside();
    bankLogo = new PictureBox;
    bankLogo->setFixedSize(100, look::rowHeight);
    form.add(BankLogo, {}, bankLogo).beside();
    form.button(BankInformation, "Informace banky", "viewpdf", [this] { platform::openWithDesktop(bankInformation); })
        .beside();
    form.edit(2184, "Objednávka č.", &PosudekHead::banka_ID).columns(20);
    form.edit(1377, "ze dne", &PosudekHead::banka_objednavka_dne).beside();
    form.combo(1376, "Účel úvěru", &PosudekHead::banka_ucel_kod, &PosudekHead::banka_ucel_txt,
               PosudekHead::BankaUcelTable)
        .fill()
        .beside();
    form.edit(2209, "Poradce", &PosudekHead::banka_poradce).columns(30).fill();
    form.edit(1989, "Telefon", &PosudekHead::banka_poradce_telefon).columns(15).beside();
    form.edit(1990, "E-mail", &PosudekHead::banka_poradce_email).fill().beside();
}

// ---- what is shown

void View_PosudekHead::refresh()
{
    form[Identity].tip(g_Posudek.displayName).setText(g_Posudek.displayName);
    const QString address = head().adresa.FormatAddress();
    form[Address].setText(address.isEmpty() ? "Doplní se podle hlavní nemovitosti." : address);
    addressDetails->setColumns(head().adresa.FormatDetails(true), addressLines);
    FillUcelKodCombo(form[CasePurpose], head().WSDP_UcelKod);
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
    case Kind: refuseExpertOpinion(); break;
    case Purpose: prepareInsolvency(); break;
    case ValuationDate:
        head().hasDayOfExtract = false;
        passOnValuationDate();
        break;
    }
    const QString problem = earlyWriting(g_Posudek);
    form[EarlyWriting].setVisible(!problem.isEmpty());
    form[EarlyWriting].setText(problem);
    if (id == 0 || id == Kind || id == Purpose || id == ForBank || id == SamePayer)
        showSections();
}

void View_PosudekHead::refuseExpertOpinion()
{
    if (!head().Odhad_Zp || g_ZPCfg.enable)
        return;
    head().Odhad_Zp = 0;
    form.DataToControls(Kind);
    user::error("Znalecký posudek není povolen.\r\n\r\nZkontrolujte Úvod - Ostatní nastavení - Znalecký posudek",
                "Znalecký posudek");
}

void View_PosudekHead::showSections()
{
    const bool isOpinion = head().Odhad_Zp;
    setUpdatesEnabled(false);
    form[OtherPurpose].setVisible(head().UcelKod == PosudekHead::otherPurpose);
    expertOpinion.setVisible(isOpinion);
    bank.setVisible(!isOpinion);
    bankDetails.setVisible(!isOpinion && head().banka_pro);
    payer.setVisible(!isOpinion);
    payerDetails.setVisible(!isOpinion && !head().shodny_platce);
    showBank();
    setUpdatesEnabled(true);
}

void View_PosudekHead::showBank()
{
    const quint64 ICO = head().banka_ico;
    const bool isKnown = !head().Odhad_Zp && head().banka_pro && ICO > otherBank;
    form[BankLogo].setVisible(isKnown && bankLogo->LoadImageFile(bankLogoPath(ICO)));
    form[BankNumber].setVisible(isKnown);
    form[BankNumber].setText("IČO  " + FormatICO(ICO));
    form[BankName].setReadOnly(ICO != otherBank);
    bankInformation = isKnown && FileExists(bankInformationPath(ICO)) ? bankInformationPath(ICO) : QString();
    form[BankInformation].setVisible(!bankInformation.isEmpty());
}

// All data cards are valued at the new date, then whatever shows their values follows.
void View_PosudekHead::passOnValuationDate()
{
    notices::send(Notice::CardDateChanged, Notice::CardsChanged, Notice::ValuesChanged);
}

// Insolvency proceedings want the pledges sorted by creditor, with the properties that have none.
void View_PosudekHead::prepareInsolvency()
{
    if (head().UcelKod != insolvency)
        return;
    ZastavyNastaveni &pledges = *g_Posudek.zastavy;
    pledges.changed |= pledges.print_mode != 4 || pledges.nezajistene != 1;
    pledges.print_mode = 4;
    pledges.nezajistene = 1;
}

// ---- what the buttons do

void View_PosudekHead::chooseSubject()
{
    const auto chosen = TrackPopupMenuFromTable(PosudekHead::PredmetTable, form[SubjectButton].widget());
    if (!chosen)
        return;
    head().PredmetKod = quint32(*chosen);
    form[Subject].enterText(codeText(PosudekHead::PredmetTable, int(*chosen)));
}

// Whether the bank that is chosen until now has ordered the valuation, too.
static bool isFormerBank(const Objednatel &client)
{
    return client.ICO != 0 ? client.ICO == head().banka_ico
                           : !client.spolecnost.isEmpty() && client.spolecnost == head().banka;
}

// Number, date and adviser came from the bank that is chosen until now, or were typed before the right one was.
static void offerToForgetOrder()
{
    const bool hasOrder = !head().banka_ID.isEmpty() || head().banka_objednavka_dne.isSet()
                          || !head().banka_poradce.isEmpty() || !head().banka_poradce_telefon.isEmpty()
                          || !head().banka_poradce_email.isEmpty();
    if (!hasOrder || !user::confirm("Vymazat číslo a datum objednávky a poradce předchozí banky ?", "Změna banky"))
        return;
    head().banka_ID = head().banka_poradce = head().banka_poradce_telefon = head().banka_poradce_email = QString();
    head().banka_objednavka_dne = {};
}

void View_PosudekHead::chooseBank()
{
    ChoiceMenu menu;
    for (const IdText &offered : PosudekHead::BankaTable) {
        const bool isOff = (offered.id == Banka_CS_Cfg::ICO && !g_BankyCfg.CS.enable)
                           || (offered.id == Banka_FIO_Cfg::ICO && !g_BankyCfg.FIO.enable);
        if (offered.id == separatorId)
            menu.line();
        else
            menu.add(offered.id, offered.text);
        if (isOff)
            menu.disabled("Banku nejdříve povolte: Úvod - Nastavení bank.");
    }
    const auto chosen = menu.choose(form[BankButton].widget());
    if (!chosen)
        return;
    const bool isOther = *chosen == otherBank;
    Objednatel &client = head().objednatel;
    if (quint64(*chosen) != head().banka_ico && head().banka_ico != 0) {
        if (isFormerBank(client))
            client = {};
        offerToForgetOrder();
    }
    head().banka_ico = quint64(*chosen);
    head().banka = isOther ? QString() : codeText(PosudekHead::BankaTable, int(*chosen));
    head().changed = true;
    form.DataToControls();
    if (isOther)
        form[BankName].setFocus();

    // Nobody else has ordered the valuation, so the bank did.
    if (!isOther && !client.ICO && client.spolecnost.isEmpty() && client.prijmeni.isEmpty()) {
        client.ICO = head().banka_ico;
        form.DataToControls();
        form[PersonIds().search].widget<QAbstractButton>()->click();
    }
}
