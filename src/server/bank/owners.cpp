#include "server/bank/owners.h"

#include "cadastre/codelists.h"
#include "foundation/number.h"
#include "valuation/sheets.h"

namespace {

// The bank's codes.
enum OwnerType { NaturalPerson, Company, Couple };

OwnerType typeOf(const CodeRow *kind)
{
    if (kind && PersonKind(kind->group) == PersonKind::OPO)
        return Company;
    return kind && PersonKind(kind->group) == PersonKind::BSM ? Couple : NaturalPerson;
}

// All its digits without a slash; "0" when the cadastre doesn't tell it.
QString birthNumber(quint32 rc6, const QString &rc7)
{
    return rc6 ? QString("%1%2").arg(rc6, 6, 10, QChar('0')).arg(rc7) : "0";
}

QString identification(const KN_Vlastnik &owner, OwnerType type)
{
    switch (type) {
    case Company: return owner.ico ? FormatICO(owner.ico) : "0";
    case Couple: return birthNumber(owner.bsm1.rc6, owner.bsm1.rc7);
    default: return birthNumber(owner.rc6, owner.rc7);
    }
}

// Extracts name the two of a couple, but not the couple.
QString nameOfCouple(const KN_Vlastnik &owner)
{
    return owner.nazev.isEmpty() ? owner.FormatText(KN_OsobaBase::NoIds, false) : *owner.nazev;
}

void writeAddress(XmlNode address, const KN_Adresa &home)
{
    address.add("Ulice", home.nazev_ulice);
    address.add("CisloPopisne", QString::number(home.cislo_domovni));
    address.add("CisloOrientacni", home.cislo_orientacni);
    address.add("PSC", QString::number(home.psc));
    address.add("Obec", home.obec);
}

void writeName(XmlNode node, const KN_Vlastnik &owner, OwnerType type)
{
    if (type == Couple) {
        node.add("Nazev", nameOfCouple(owner));
    } else if (type == Company) {
        node.add("Spolecnost", owner.nazev);
    } else {
        node.add("Titul", owner.titul_pred);
        node.add("Jmeno", owner.jmeno);
        node.add("Prijmeni", owner.prijmeni);
    }
}

void writeSecondSpouse(XmlNode node, const KN_Vlastnik &owner)
{
    const KN_Manzel &spouse = owner.bsm2;
    node.add("RC2", birthNumber(spouse.rc6, spouse.rc7));
    node.add("Titul2", spouse.pred);
    node.add("Jmeno2", spouse.jmeno);
    node.add("Prijmeni2", spouse.prijmeni);
    const bool livesElsewhere = !FormatOsobaAddress(owner.adresa[1]).isEmpty(); // else extracts tell one address
    writeAddress(node.add("Adresa2"), owner.adresa[livesElsewhere]);
    node.add("NazevSJM", nameOfCouple(owner));
}

// Without a choice the shares of all owners are valued.
bool isValued(const LV_Item &sheet, const KN_Vlastnik &owner)
{
    return sheet.valuedShares().empty() || sheet.isValuedOwner(owner.id);
}

void writeOwner(XmlNode node, const LV_Item &sheet, const KN_Vlastnik &owner)
{
    const OwnerType type = typeOf(CHAROS_Table.find(owner.char_os));
    node.add("LVIndex", QString::number(owner.id));
    node.add("IsUsed", QString::number(isValued(sheet, owner)));
    node.add("IdKN", QString::number(owner.id));
    node.add("Validated", "1");
    node.add("TypVlastnictviCode", QString::number(type));
    node.add("RCICO", identification(owner, type));
    writeName(node, owner, type);
    writeAddress(node.add("Adresa"), owner.adresa[0]);
    if (type == Couple)
        writeSecondSpouse(node, owner);

    XmlNode share = node.add("VlastnickyPodil");
    share.add("Citatel", QString::number(owner.citatel ? owner.citatel : 1));
    share.add("Jmenovatel", QString::number(owner.jmenovatel ? owner.jmenovatel : 1));
}

} // namespace

void writeOwners(XmlNode sheetNode, const LV_Item &sheet)
{
    XmlNode people = sheetNode.add("Osoby");
    for (const KN_Vlastnik &owner : sheet.Vlastnici)
        if (owner.owns())
            writeOwner(people.add("Osoba"), sheet, owner);
}
