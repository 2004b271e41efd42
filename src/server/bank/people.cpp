#include "foundation/joined.h"
#include "foundation/number.h"
#include "server/bank/sections.h"
#include "server/bank/valuer.h"
#include "valuation/head.h"

static void writeAddress(XmlNode person, const AresSubjekt &who)
{
    QString orientation = who.cisloOrientacni ? QString::number(who.cisloOrientacni) : QString();
    if (!who.cisloOrientacniPismeno.isEmpty())
        orientation += '/' + *who.cisloOrientacniPismeno;

    XmlNode address = person.add("Adresa");
    address.add("Ulice", who.nazevUlice);
    address.add("CisloPopisne", QString::number(who.cisloDomovni));
    address.add("CisloOrientacni", orientation);
    address.add("PSC", QString::number(who.psc));
    address.add("Obec", who.nazevObce);
}

static void writePerson(XmlNode person, const Objednatel &who)
{
    person.add("Titul", who.titulPredJmenem);
    person.add("Jmeno", who.jmeno);
    person.add("Prijmeni", who.prijmeni);
    person.add("Spolecnost", who.spolecnost);
    writeAddress(person, who);
    person.add("IC", FormatICO(who.ICO));
    person.add("DIC", who.DIC);
    person.add("Telefon", who.telefon);
    person.add("Email", who.email);
}

// "Ing. Novák Jan Ph.D."; empty unless both names are known. For the author and for his company's contact.
template <class Person> static QString fullName(const Person &who)
{
    if (who.prijmeni.isEmpty() || who.jmeno.isEmpty())
        return {};
    return joined({who.titulPredJmenem, who.prijmeni, who.jmeno, who.titulZaJmenem}, " ");
}

static QString firstOf(const QStringList &texts)
{
    for (const QString &text : texts)
        if (!text.isEmpty())
            return text;
    return {};
}

ValuerAtBank valuerAtBank(const ReportAuthor &author)
{
    if (const Objednatel *valuer = author.chosenValuer())
        return {valuer->FormatName(), valuer->jmeno, valuer->prijmeni};
    const UserIdentity &self = author.identity;
    return {firstOf({fullName(self), fullName(self.kontakt), self.spolecnost}),
            firstOf({self.jmeno, self.kontakt.jmeno}), firstOf({self.prijmeni, self.kontakt.prijmeni})};
}

void writeValuerNames(XmlNode document, const ReportAuthor &author)
{
    const ValuerAtBank valuer = valuerAtBank(author);
    document.add("ExterniOdhadceId", author.atBank.ID);
    document.add("ExterniOdhadceJmeno", valuer.name);
    document.add("ExterniOdhadceKrestniJmeno", valuer.firstName);
    document.add("ExterniOdhadcePrijmeni", valuer.surname);
}

void writeClientAndValuer(XmlNode document, const BankSource &source, const ReportAuthor &author)
{
    const Objednatel *valuer = author.chosenValuer();
    writePerson(document.add("Objednatel"), source.valuation.head->objednatel);
    writePerson(document.add("Zhotovitel"), valuer ? *valuer : author.identity);
}
