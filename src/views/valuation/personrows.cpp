#include "views/valuation/personrows.h"

#include "platform/platform.h"
#include "toolkit/forms/form.h"
#include "valuation/experts.h"
#include "views/valuation/registerlookup.h"

#include <QUrl>

void addNameRow(Form &form, const NameIds &ids, const NameFields &name)
{
    static const QStringList before = {"Bc.",   "BcA.",  "DiS.",  "doc.",  "dr.h.c.", "DSc.",  "Ing.",  "Ing.arch.",
                                       "JUDr.", "MDDr.", "MgA.",  "Mgr.",  "MUDr.",   "MVDr.", "Ph.D.", "PharmDr.",
                                       "PhDr.", "prof.", "RNDr.", "Th.D.", "ThDr.",   "ThLic."};
    static const QStringList after = {"Ph.D.", "MBA", "DiS.", "CSc.", "DrSc."};

    form.combo(ids.titulPredJmenem, "Titul", name.titulPredJmenem, before).editable().columns(5);
    form.edit(ids.jmeno, "Jméno", name.jmeno).columns(14).fill().beside();
    form.edit(ids.prijmeni, "Příjmení", name.prijmeni).columns(18).fill().beside();
    form.combo(ids.titulZaJmenem, "titul za", name.titulZaJmenem, after).editable().columns(4).beside();
}

static void addNameAndAddress(Form &form, const PersonIds &ids)
{
    static constexpr IdText numberKinds[] = {{1, "č.p."}, {2, "č.e."}};

    addNameRow(
        form, ids.name,
        {&AresSubjekt::titulPredJmenem, &AresSubjekt::jmeno, &AresSubjekt::prijmeni, &AresSubjekt::titulZaJmenem});
    form.edit(ids.nazevUlice, "Ulice", &AresSubjekt::nazevUlice).columns(30).fill();
    form.combo(ids.typCisloDomovni, {}, &AresSubjekt::typCisloDomovni, numberKinds).beside();
    form.edit(ids.cisloDomovni, {}, &AresSubjekt::cisloDomovni).blankZero().columns(4).beside().tip("Číslo domovní");
    form.label("/").beside();
    form.edit(ids.cisloOrientacni, {}, &AresSubjekt::cisloOrientacni)
        .blankZero()
        .columns(3)
        .beside()
        .tip("Číslo orientační");
    form.edit(ids.cisloOrientacniPismeno, {}, &AresSubjekt::cisloOrientacniPismeno)
        .columns(1)
        .beside()
        .tip("Písmeno čísla orientačního");
    form.edit(ids.nazevCastiObce, "Část obce", &AresSubjekt::nazevCastiObce).columns(26).fill().beside();
    form.edit(ids.nazevObce, "Obec", &AresSubjekt::nazevObce).columns(30).fill();
    form.edit(ids.psc, "PSČ", &AresSubjekt::psc).blankZero().columns(6).beside();
    form.edit(ids.nazevMestskehoObvodu, "Městský obvod", &AresSubjekt::nazevMestskehoObvodu)
        .columns(20)
        .fill()
        .beside();
    form.combo(ids.nazevStatu, "Stát", &AresSubjekt::nazevStatu, QStringList{"Česká republika", "Slovenská republika"})
        .editable()
        .columns(12);
}

static void fillFromRegister(Form &form, const PersonIds &ids, AresSubjekt &subject, bool &changed)
{
    if (!lookUpInRegister(subject, form[ids.search].widget()))
        return;
    changed = true;
    form.DataToControls();
}

static void writeMail(const QString &email)
{
    if (email.isEmpty())
        return;
    QUrl address;
    address.setScheme("mailto");
    address.setPath(email);
    platform::openWithDesktop(address.toString(QUrl::FullyEncoded));
}

static void addContacts(Form &form, const PersonIds &ids, Objednatel &client)
{
    form.edit(ids.telefon, "Telefon", &Objednatel::telefon).columns(15).beside();
    form.edit(ids.email, "E-mail", &Objednatel::email)
        .columns(36)
        .fill()
        .beside()
        .sideButton(
            ids.mail, "mail-send",
            "Otevře emailového klienta s vyplněnou adresou.\r\n\r\n(funguje s MS Outlook nebo pokud je v systému "
            "nastavena správně asociace pro mailto:)",
            [&client] { writeMail(client.email->trimmed()); });
    form[ids.mail].named("Napsat e-mail");
}

void addClientRows(Form &form, const PersonIds &ids, Objednatel &client, bool &changed)
{
    form.record([&client] { return &client; });
    form.edit(ids.ICO, "IČO", &AresSubjekt::ICO).blankZero().columns(9);
    form.edit(ids.DIC, "DIČ", &AresSubjekt::DIC).columns(11).beside();
    form.button(ids.search, "ARES", "edit-find", [&, ids] { fillFromRegister(form, ids, client, changed); })
        .beside()
        .tip("Hledá v ARES firmy nebo OSVČ\r\n\r\nPokud je zadané IČO, hledá podle něj a rovnou vyplní "
             "údaje.\r\n\r\nJinak hledá podle 'společnost' (i část názvu) nebo 'příjmení jméno'.\r\nNalezené výsledky "
             "dá vybrat v menu.\r\nZobrazí jen prvních 20 výsledků\r\n(pokud se hledaná firma nevešla do prvních 20 "
             "výsledků tak zadejte název přesněji)");
    form.edit(ids.spolecnost, "Společnost", &AresSubjekt::spolecnost).columns(40).fill().beside();
    addNameAndAddress(form, ids);
    addContacts(form, ids, client);
}

void addValuerRows(Form &form, Objednatel &valuer)
{
    static constexpr PersonIds ids;

    form.record([&valuer] { return &valuer; });
    form.edit(ids.spolecnost, "Společnost", &AresSubjekt::spolecnost).columns(40).fill();
    addNameAndAddress(form, ids);
    addContacts(form, ids, valuer);
}

void addExpertRows(Form &form, ZP_Znalec &expert, bool &changed)
{
    static constexpr PersonIds ids = {.search = 1142};

    form.record([&expert] { return static_cast<AresSubjekt *>(&expert); });
    form.edit(ids.ICO, "IČO", &AresSubjekt::ICO).blankZero().columns(9);
    const auto fill = [&] {
        expert.spolecnost = QString(); // that an earlier answer left; the name in the form is what is looked for
        fillFromRegister(form, ids, expert, changed);
    };
    form.button(ids.search, "Doplnit údaje z ARES podle IČO nebo jména", "edit-find", fill).beside();
    addNameAndAddress(form, ids);
}
