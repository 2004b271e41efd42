#include "cadastre/officerights.h"

#include "cadastre/codelists.h"
#include "cadastre/officeitems.h"
#include "cadastre/officevalues.h"

#include <unordered_set>

// ---- people

static void readAddress(XmlNode adresa, KN_Adresa &address)
{
    take(adresa.child("adresni_misto"), address.adresni_misto);
    take(adresa.child("nazev_ulice"), address.nazev_ulice);
    take(adresa.child("cp_ce"), address.cp_ce);
    take(adresa.child("cislo_domovni"), address.cislo_domovni);
    take(adresa.child("cislo_orientacni"), address.cislo_orientacni);
    take(adresa.child("cast_obce"), address.cast_obce);
    take(adresa.child("obec"), address.obec);
    take(adresa.child("mestska_cast"), address.mestska_cast);
    take(adresa.child("mestsky_obvod"), address.mestsky_obvod);
    take(adresa.child("psc"), address.psc);
    take(adresa.child("stat"), address.stat);
}

static void readNames(XmlNode names, KN_OsobaBase &person)
{
    take(names.child("id"), person.id);
    take(names.child("nazev"), person.nazev);
    take(names.child("ico"), person.ico);
    take(names.child("ico_doplnek"), person.ico_doplnek);
    take(names.child("prijmeni"), person.prijmeni);
    take(names.child("jmeno"), person.jmeno);
    take(names.child("titul_pred"), person.titul_pred);
    take(names.child("titul_za"), person.titul_za);
    take(names.child("bsm1_id"), person.bsm1.id);
    take(names.child("bsm1_prijmeni"), person.bsm1.prijmeni);
    take(names.child("bsm1_jmeno"), person.bsm1.jmeno);
    take(names.child("bsm1_pred"), person.bsm1.pred);
    take(names.child("bsm1_za"), person.bsm1.za);
    take(names.child("bsm2_id"), person.bsm2.id);
    take(names.child("bsm2_prijmeni"), person.bsm2.prijmeni);
    take(names.child("bsm2_jmeno"), person.bsm2.jmeno);
    take(names.child("bsm2_pred"), person.bsm2.pred);
    take(names.child("bsm2_za"), person.bsm2.za);
}

// A couple has no birth number of its own: the two that stand side by side are the spouses'.
static void readBirthNumbers(XmlNode numbers, KN_OsobaBase &person)
{
    const XmlNode rc6 = numbers.child("rc6"), rc7 = numbers.child("rc7");
    if (!person.isCouple()) {
        take(rc6, person.rc6);
        take(rc7, person.rc7);
        return;
    }
    take(rc6, person.bsm1.rc6);
    take(rc7, person.bsm1.rc7);
    take(nextOf(rc6), person.bsm2.rc6);
    take(nextOf(rc7), person.bsm2.rc7);
}

void readEntitledPerson(XmlNode oprav_subjekt, KN_OsobaBase &person)
{
    readNames(oprav_subjekt, person);
    readBirthNumbers(oprav_subjekt, person);
    const XmlNode adresa = oprav_subjekt.child("adresa");
    readAddress(adresa, person.adresa[0]);
    if (person.isCouple())
        readAddress(nextOf(adresa), person.adresa[1]);
    take(oprav_subjekt.at("char_os|kod"), person.char_os);
}

void readOverviewOwner(XmlNode OPRAV_SUBJEKT, KN_OsobaBase &person)
{
    take(OPRAV_SUBJEKT.child("CHAROS"), person.char_os);
    readNames(OPRAV_SUBJEKT.child("OPSUB_NAZEV"), person);
    const XmlNode identification = OPRAV_SUBJEKT.child("OPSUB_IDENT");
    readBirthNumbers(identification, person);
    if (!person.ico)
        take(identification.child("ico"), person.ico);
    readAddress(OPRAV_SUBJEKT.at("OPSUB_ADRESA|adresa"), person.adresa[0]);
}

// The usual kinds of CHAROS_Table
static constexpr quint32 marriedCouple = 1, naturalPerson = 2, legalPerson = 11;

// The office doesn't always tell what kind of person it names, and without a kind a person has no text.
static void completeKind(KN_OsobaBase &person)
{
    if (person.char_os)
        return;
    const bool hasOnlyAName = person.prijmeni.isEmpty() && !person.nazev.isEmpty();
    person.char_os = person.isCouple() ? marriedCouple : person.ico || hasOnlyAName ? legalPerson : naturalPerson;
}

static quint32 kindOfPerson(const char *OPSUB_TYP)
{
    static constexpr std::pair<const char *, quint32> kinds[] = {
        {"OPO", legalPerson}, {"OFO", naturalPerson}, {"BSM", marriedCouple}};
    for (const auto &[name, code] : kinds)
        if (std::strcmp(name, OPSUB_TYP) == 0)
            return code;
    return 0;
}

// A common road or yard can belong to whoever owns a certain flat or plot. The sheet names only that property, so
// the owner gets its id, and a text for a name as legal persons have it.
static void readOwnerOfProperty(XmlNode VLA_IDENT, quint32 territory, KN_Vlastnik &owner)
{
    const auto becomes = [&owner](quint64 id, const QString &name) {
        owner.id = id;
        owner.char_os = legalPerson;
        owner.nazev = "Vlastník " + name;
    };
    if (const XmlNode parcela = VLA_IDENT.child("parcela")) {
        KN_ParcelaBase parcel;
        readParcelIdentity(parcela, parcel);
        becomes(parcel.IdKN, "pozemku " + parcel.FormatText());
    } else if (const XmlNode stavba = VLA_IDENT.child("stavba")) {
        KN_StavbaBase building;
        readBuildingIdentity(stavba, territory, building);
        becomes(building.IdKN, "stavby " + building.FormatTextWithLv(false));
    } else if (const XmlNode jednotka = VLA_IDENT.child("jednotka")) {
        KN_JednotkaJPV unit;
        readUnitIdentity(jednotka, territory, unit);
        becomes(unit.id, QString("jednotky %1/%2").arg(unit.cp_ident).arg(unit.jed_ident) + sheetPart(unit.cislo_tel)
                             + territoryPart(unit.KATUZE_KOD));
    } else if (const XmlNode pravo_stavby = VLA_IDENT.child("pravo_stavby")) {
        KN_PSBase right;
        readBuildingRightIdentity(pravo_stavby, right);
        becomes(right.id, "práva stavby k pozemku " + parcelNumbers(right.Parcely) + sheetPart(right.cislo_tel)
                              + territoryPart(right.KATUZE_KOD));
    }
}

void readExtractOwner(XmlNode SUBJEKT, quint32 territory, KN_Vlastnik &owner)
{
    const XmlNode VLA_IDENT = SUBJEKT.child("VLA_IDENT");
    if (const XmlNode oprav_subjekt = VLA_IDENT.child("oprav_subjekt"))
        readEntitledPerson(oprav_subjekt, owner);
    else
        readOwnerOfProperty(VLA_IDENT, territory, owner);
    if (!owner.char_os)
        take(SUBJEKT.at("OPSUB_ZKRATKA|char_os|kod"), owner.char_os);
    if (!owner.char_os)
        owner.char_os = kindOfPerson(SUBJEKT.raw("OPSUB_TYP"));

    const XmlNode identification = SUBJEKT.child("OPSUB_IDENT");
    if (!owner.ico)
        take(identification.child("ico"), owner.ico);
    const bool lacksBirthNumber = owner.isCouple() ? !owner.bsm1.rc6 : !owner.prijmeni.isEmpty() && !owner.rc6;
    if (lacksBirthNumber)
        readBirthNumbers(identification, owner);
    completeKind(owner);

    take(SUBJEKT.at("PODIL|citatel"), owner.citatel);
    take(SUBJEKT.at("PODIL|jmenovatel"), owner.jmenovatel);
}

// ---- deeds

static void readProceedingNumber(XmlNode IDENT_RIZENI, KN_Rizeni &number)
{
    take(IDENT_RIZENI.child("typriz_kod"), number.typriz_kod);
    take(IDENT_RIZENI.child("poradove_cislo"), number.poradove_cislo);
    take(IDENT_RIZENI.child("rok"), number.rok);
    take(IDENT_RIZENI.child("prares_kod"), number.prares_kod);
}

static void readDeed(XmlNode element, const char *nameTag, KN_JPV_Listina &deed)
{
    const XmlNode name = element.child(nameTag);
    take(name.child("tlist"), deed.tlist);
    take(name.child("dalsi_udaje"), deed.dalsi_udaje);
    take(name.child("por_cis_zhot"), deed.por_cis_zhot);
    take(name.child("popis"), deed.popis);
    take(name.child("vystav_txt"), deed.vystav_txt);
    take(name.child("prav_moc_txt"), deed.prav_moc_txt);
    take(name.child("podani_txt"), deed.podani_txt);
    take(name.child("vykonatelnost_txt"), deed.vykonatelnost_txt);
    take(name.child("podani_z_txt"), deed.podani_z_txt);
    take(name.child("zplatneni_txt"), deed.zplatneni_txt);
    take(name.child("prares_nazev"), deed.prares_nazev);
    readProceedingNumber(element.child("IDENT_RIZENI"), deed.IDENT_RIZENI);
}

void readAcquisition(XmlNode E_NABYVACI_TITUL, KN_Nabyvaci &title)
{
    readDeed(E_NABYVACI_TITUL, "NAZEV_LIST_E", title.Listina);
    readEach(E_NABYVACI_TITUL.child("NT_PRO"), "OPRAV_SUBJEKT", title.NT_PRO,
             [](XmlNode element, KN_OsobaBase &person) {
                 readEntitledPerson(element.child("oprav_subjekt"), person);
                 completeKind(person);
             });
}

// ---- legal relations

// The element names of the two sides of a relation.
struct SideTags {
    const char *people, *person, *personIdentity;
    const char *properties, *propertyIdentity;
};
static constexpr SideTags entitledTags = {"JPV_OPRAV_PRO_OS", "JPV_PRO_OS", "PRO_IDENT_OS", "JPV_OPRAV_PRO_NEM",
                                          "PRO_IDENT_NEM"};
static constexpr SideTags obligedTags = {"JPV_POVIN_K_OS", "JPV_K_OS", "K_IDENT_OS", "JPV_POVIN_K_NEM", "K_IDENT_NEM"};

// The person, or the legal person that is named within.
static XmlNode subjectOf(XmlNode identity)
{
    const XmlNode oprav_subjekt = identity.child("oprav_subjekt"), within = oprav_subjekt.child("opravnena_po");
    return within && !oprav_subjekt.child("id") ? within : oprav_subjekt;
}

static void readPeople(XmlNode JPV, const SideTags &tags, std::vector<KN_OsobaBase> &people)
{
    for (XmlNode element = JPV.child(tags.people).child(tags.person); element; element = nextOf(element)) {
        const XmlNode subject = subjectOf(element.child(tags.personIdentity));
        if (!subject)
            continue;
        KN_OsobaBase &person = people.emplace_back();
        readEntitledPerson(subject, person);
        completeKind(person);
    }
    if (people.size() == 1 && !people[0].id)
        people.clear();
    const auto samePerson = [](const KN_OsobaBase &a, const KN_OsobaBase &b) { return a.id == b.id; };
    people.erase(std::unique(people.begin(), people.end(), samePerson), people.end());
}

// Reads a side's properties. The office repeats each of them for every one of the other side.
class PropertiesOfSide {
public:
    PropertiesOfSide(KN_JPV_Strana &side, quint32 territory)
        : side(side)
        , territory(territory)
    {
    }
    void read(XmlNode identity)
    {
        if (const XmlNode parcela = newProperty(identity.child("parcela"), parcels))
            readParcelIdentity(parcela, side.Parcely.emplace_back());
        if (const XmlNode stavba = newProperty(identity.child("stavba"), buildings))
            readBuildingIdentity(stavba, territory, side.Stavby.emplace_back());
        if (const XmlNode jednotka = newProperty(identity.child("jednotka"), units))
            readUnitIdentity(jednotka, territory, side.Jednotky.emplace_back());
        if (const XmlNode pravo_stavby = newProperty(identity.child("pravo_stavby"), buildingRights))
            readBuildingRightIdentity(pravo_stavby, side.PravaStavby.emplace_back());
    }

private:
    using Ids = std::unordered_set<quint64>;

    static XmlNode newProperty(XmlNode property, Ids &known)
    {
        return property && known.insert(uint64FromXml(property.raw("id"))).second ? property : XmlNode();
    }

    KN_JPV_Strana &side;
    quint32 territory;
    Ids parcels, buildings, units, buildingRights;
};

static void readSide(XmlNode JPV, const SideTags &tags, quint32 territory, KN_JPV_Strana &side)
{
    readPeople(JPV, tags, side.Osoby);
    PropertiesOfSide properties(side, territory);
    for (XmlNode element : JPV.child(tags.properties).children())
        for (XmlNode identity = element.child(tags.propertyIdentity); identity; identity = nextOf(identity))
            properties.read(identity);
}

static QString readDescription(XmlNode JPV_POPISY)
{
    QString text;
    for (XmlNode JPV_POPIS : JPV_POPISY.children())
        if (const QString part = JPV_POPIS.text("POPIS_PRAVNIHO_VZTAHU"); !part.isEmpty())
            text += text.isEmpty() ? part : "\r\n" + part;
    return text;
}

void readRelation(XmlNode JPV, quint32 territory, KN_JPV &relation)
{
    take(JPV.child("HJPV_ID"), relation.HJPV_ID);
    take(JPV.child("NADRIZ_HJPV_ID"), relation.NADRIZ_HJPV_ID);
    relation.TYP_PRAVNIHO_VZTAHU = TYPRAV_Table.codeOf(JPV.raw("TYP_PRAVNIHO_VZTAHU"));
    relation.POPIS_PRAVNIHO_VZTAHU = readDescription(JPV.child("JPV_POPISY"));
    take(JPV.at("PORADI_K|datum"), relation.PORADI_K);
    take(JPV.at("PORADI_K|text_o_prednostnim_poradi"), relation.text_o_prednostnim_poradi);
    readEach(JPV.child("JPV_LISTINY"), "JPV_LISTINA", relation.JPV_LISTINY, [](XmlNode element, KN_JPV_Listina &deed) {
        take(element.child("LISTIN_ID"), deed.LISTIN_ID);
        readDeed(element, "NAZEV_LIST", deed);
    });

    readSide(JPV, entitledTags, territory, relation.Opravneni);
    readSide(JPV, obligedTags, territory, relation.Povinni);
}

void readProceeding(XmlNode SEZNAM_RIZENI, quint32 territory, KN_Upozorneni_Rizeni &proceeding)
{
    take(SEZNAM_RIZENI.child("DATUM_PODANI"), proceeding.DATUM_PODANI);
    readProceedingNumber(SEZNAM_RIZENI.child("IDENT_RIZENI"), proceeding.IDENT_RIZENI);
    for (XmlNode NEMOVITOST : SEZNAM_RIZENI.child("NEMOVITOSTI").children()) {
        readEach(NEMOVITOST, "parcela", proceeding.Parcely, readParcelIdentity);
        readEach(NEMOVITOST, "stavba", territory, proceeding.Stavby, readBuildingIdentity);
        readEach(NEMOVITOST, "jednotka", territory, proceeding.Jednotky, readUnitIdentity);
        readEach(NEMOVITOST, "pravo_stavby", proceeding.PravaStavby, readBuildingRightIdentity);
    }
}
