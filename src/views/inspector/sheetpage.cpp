// An ownership sheet: the group that heads the pages of its properties, and its own page with the owners.

#include "cadastre/codelists.h"
#include "foundation/number.h"
#include "inspector/valuedshare.h"
#include "valuation/open/openvaluation.h"
#include "valuation/sheets.h"
#include "views/inspector/blocks.h"
#include "views/inspector/pages.h"

// ---- the sheet

static Property ofSheet(Property row)
{
    return row.ground(look::Colour::YellowMark).bold();
}

static void addValuedShares(PropertyGroup &group, const LV_Item &sheet)
{
    const int owners = sheet.ownerCount();
    if (owners > 1)
        ofSheet(addNamed(group, "Vlastníků", QString::number(owners)));
    const ValuedShare valued = LoadedSheets::GetValuedShare(sheet);
    if (valued.valuedOwners)
        ofSheet(group.add("Oceň. podíl", QString(valued.text).replace(" + ", "\r\n"))).lines(GridRow::allLines);
    else if (sheet.isShared())
        ofSheet(group.add("Oceň. podíl", valued.text.isEmpty() ? "není určen" : valued.text)).warnOfValue();
}

void AddSheetGroup(PropertyList &list, const LV_Item &sheet, bool outsideSubject)
{
    PropertyGroup group = list.group("List vlastnictví");
    ofSheet(addTerritory(group, sheet.KU_Kod));
    ofSheet(addNamed(group, "LV", QString::number(sheet.LV_Cislo)));
    if (sheet.Platnost.isValid()) // what an import has found has neither
        ofSheet(group.add("Platnost", QString::fromLatin1(dateTimeToXml(sheet.Platnost)),
                          "Datum platnosti listu vlastnictví"));
    if (sheet.Obec)
        std::ranges::for_each(addMunicipality(group, sheet.Obec), ofSheet);
    addValuedShares(group, sheet);
    if (outsideSubject)
        addNamed(group, "Upozornění", "Nemovitost není vybraná do předmětu ocenění").warn().bold();
}

// ---- its owners

static QString birthNumber(const KN_OsobaBase &person)
{
    return person.rc6 ? QString::asprintf("%06u/", person.rc6) + *person.rc7 : QString();
}

static QString streetOf(const KN_Adresa &address)
{
    const QString &place = address.nazev_ulice.isEmpty() ? address.cast_obce : address.nazev_ulice;
    const QString orientation = address.cislo_orientacni.isEmpty() ? QString() : '/' + *address.cislo_orientacni;
    return (place + unlessZero(" %1", address.cislo_domovni) + orientation).trimmed();
}

// Who only manages a share has none that could be valued.
static Property addShare(PropertyGroup &group, const KN_Vlastnik &owner, const LV_Item &sheet, bool isValued)
{
    Property row =
        group.add("Podíl", QString("%1/%2").arg(owner.citatel).arg(owner.jmenovatel), "Podíl na nemovitosti");
    if (owner.owns())
        row.action("share", isValued ? "Zrušit oceňovaný podíl" : "Nastavit jako oceňovaný podíl",
                   [key = sheet.key(), share = sheet.shareOf(owner.id)] { OnSetValuedShare(g_Posudek, key, share); });
    return row;
}

static void addOwner(PropertyGroup &parent, const KN_Vlastnik &owner, const LV_Item &sheet)
{
    const CodeRow *kind = CHAROS_Table.find(owner.char_os);
    if (!kind)
        return;
    const QString name = owner.FormatText(KN_OsobaBase::NoIds, false);
    const bool isValued = owner.owns() && sheet.isValuedOwner(owner.id);
    const auto mark = [isValued](Property row) {
        if (isValued)
            row.highlight();
    };
    PropertyGroup group = parent.group(name);
    if (PersonKind(kind->group) == PersonKind::OFO) {
        mark(group.add("Jméno", name, "Jméno a Příjmení"));
        mark(addNamed(group, "RČ", birthNumber(owner)));
    } else if (PersonKind(kind->group) == PersonKind::OPO) {
        mark(addNamed(group, "Název", name));
        if (owner.ico)
            mark(addNamed(group, "IČO", FormatICO(owner.ico) + unlessZero(" / %1", owner.ico_doplnek)));
    }
    mark(addNamed(group, "Ulice", streetOf(owner.adresa[0])));
    mark(addNamed(group, "Obec", owner.adresa[0].obec));
    if (owner.citatel && owner.jmenovatel)
        mark(addShare(group, owner, sheet, isValued));
}

// The owners keep the order of the sheet, in which a type of relation may come back.
void ShowSheet(PropertyList &list, const LV_Item &sheet)
{
    AddSheetGroup(list, sheet, false);
    for (auto owner = sheet.Vlastnici.begin(); owner != sheet.Vlastnici.end();) {
        const quint32 type = owner->TYP_VZTAHU;
        PropertyGroup group = list.group(QString("%1 %2").arg(type).arg(TYPRAV_Table.name(type)));
        for (; owner != sheet.Vlastnici.end() && owner->TYP_VZTAHU == type; ++owner)
            addOwner(group, *owner, sheet);
    }
}
