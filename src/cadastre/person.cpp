#include "cadastre/person.h"

#include "cadastre/codelists.h"
#include "foundation/number.h"

#include <algorithm>

static QString houseNumber(const KN_Adresa &address)
{
    if (address.cp_ce == 2)
        return QString("č. ev. %1").arg(address.cislo_domovni);
    if (!address.cislo_domovni)
        return {};
    const QString number = QString::number(address.cislo_domovni);
    return address.cislo_orientacni.isEmpty() ? number : number + '/' + *address.cislo_orientacni;
}

QString FormatOsobaAddress(const KN_Adresa &address)
{
    const bool hasStreet = !address.nazev_ulice.isEmpty();
    const bool hasOwnPart = !address.cast_obce.isEmpty() && address.cast_obce != address.obec;

    QString text = hasStreet            ? *address.nazev_ulice
                   : hasOwnPart         ? *address.cast_obce
                   : address.cp_ce == 1 ? "č.p. "
                                        : "";
    const QString number = houseNumber(address);
    if (!number.isEmpty() && !text.isEmpty() && !text.endsWith(' '))
        text += ' ';
    text += number;
    if (hasStreet && hasOwnPart)
        text += ", " + *address.cast_obce;
    if (!text.isEmpty())
        text += ',';
    if (address.psc)
        text += QString(" %1").arg(address.psc);

    const QString &town = hasStreet && !address.mestsky_obvod.isEmpty() ? address.mestsky_obvod : address.obec;
    return town.isEmpty() ? text : text + ' ' + town;
}

static QString birthNumber(quint32 rc6, const QString &rc7)
{
    return rc6 ? QString(" RČ: %1%2").arg(rc6, 6, 10, QChar('0')).arg(rc7) : QString();
}

// ", Lhota 12, 39601 Humpolec"; nothing for an address that the office doesn't tell.
static QString addressPart(const KN_Adresa &address)
{
    const QString text = FormatOsobaAddress(address);
    return text.isEmpty() ? text : ", " + text;
}

static QString naturalPerson(const KN_OsobaBase &person, bool withBirthNumber, bool withAddress)
{
    QString text;
    if (!person.titul_pred.isEmpty())
        text += *person.titul_pred + ' ';
    text += *person.prijmeni + ' ' + *person.jmeno;
    if (!person.titul_za.isEmpty())
        text += ' ' + *person.titul_za;
    if (withAddress)
        text += addressPart(person.adresa[0]);
    if (withBirthNumber && person.rc6)
        text += ',' + birthNumber(person.rc6, person.rc7);
    return text;
}

static QString legalPerson(const KN_OsobaBase &person, bool withId, bool withAddress)
{
    QString text = person.nazev;
    if (withAddress)
        text += addressPart(person.adresa[0]);
    if (withId && person.ico) {
        text += ", IČO: " + FormatICO(person.ico);
        if (person.ico_doplnek)
            text += QString("/%1").arg(person.ico_doplnek);
    }
    return text;
}

static QString couple(const KN_OsobaBase &person, const QString &abbreviation, bool withBirthNumbers, bool withAddress)
{
    const QString first = addressPart(person.adresa[0]), second = addressPart(person.adresa[1]);
    const bool eachTheirOwn = withAddress && (person.adresa[1].adresni_misto || !second.isEmpty());

    QString text = abbreviation + ' ' + *person.bsm1.prijmeni + ' ' + *person.bsm1.jmeno;
    if (eachTheirOwn)
        text += first;
    if (withBirthNumbers && person.bsm1.rc6)
        text += ',' + birthNumber(person.bsm1.rc6, person.bsm1.rc7);
    text += ", " + *person.bsm2.prijmeni + ' ' + *person.bsm2.jmeno;
    if (eachTheirOwn)
        text += second;
    if (withBirthNumbers)
        text += birthNumber(person.bsm2.rc6, person.bsm2.rc7);
    if (withAddress && !eachTheirOwn)
        text += first;
    return text;
}

QString KN_OsobaBase::FormatText(Identification ids, bool withAddress) const
{
    const CodeRow *kind = CHAROS_Table.find(char_os);
    if (!kind)
        return {};
    switch (PersonKind(kind->group)) {
    case PersonKind::OFO: return naturalPerson(*this, ids == AllIds, withAddress);
    case PersonKind::OPO: return legalPerson(*this, ids != NoIds, withAddress);
    case PersonKind::BSM: return couple(*this, kind->shortName, ids == AllIds, withAddress);
    }
    return {};
}

// The office's types of relations
bool KN_Vlastnik::owns() const
{
    constexpr quint32 investors = 143, trustFund = 194, ownersOfProperties = 221, pensionFund = 284;
    constexpr quint32 owning[] = {VlastnickePravo, investors, trustFund, ownersOfProperties, pensionFund};
    return std::ranges::binary_search(owning, TYP_VZTAHU);
}

int FormatJpvOsoby(const std::vector<KN_OsobaBase> &people, QString &text)
{
    int written = 0;
    const KN_OsobaBase *before = nullptr;
    for (const KN_OsobaBase &person : people) {
        if (!before || person.id != before->id) {
            if (!text.isEmpty())
                text += "\r\n";
            text += person.FormatText(KN_OsobaBase::CompanyId, true);
            ++written;
        }
        before = &person;
    }
    return written;
}
