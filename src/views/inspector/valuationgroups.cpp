// What the valuation knows of a property: its values, and the legal relations that bear on them.

#include "cadastre/codelists.h"
#include "cadastre/proceeding.h"
#include "cadastre/registers/territorytables.h"
#include "datacard/progress.h"
#include "datacard/store/cardstore.h"
#include "foundation/joined.h"
#include "foundation/notices.h"
#include "foundation/number.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "views/inspector/blocks.h"

// ---- values

static QString rounded(double value)
{
    return FormatGrouped0(RoundPrice(value, g_Posudek.metodika->zaokrouhlovani));
}

// As the report will have it: the value of the share.
static QString reported(const DKarta_Ceny &ceny, double value)
{
    const bool isShare = ceny.Podil_Zadan && ceny.Podil_Vypocet <= DKarta_Ceny::AdjustedShare;
    return rounded(value) + (isShare ? "  (podíl)" : "");
}

static QString priceName(const MetodikaCena &choice)
{
    return codeText(MetodikaCena::Cena_typTable, int(choice.Cena_typ));
}

void AddValuationGroup(PropertyList &list, quint32 KU, quint64 IdKN)
{
    const DKartaBase *card = g_DKarty.find({KU, IdKN, false});
    if (!card)
        return;
    const DKarta_Ceny &ceny = card->CenyRekap;
    PropertyGroup group = list.group("Ocenění");
    const QString problem = progressProblem(*card);
    Property price = group.add(priceName(ceny.soucasna) + " (S)", reported(ceny, ceny.priceOfShare(false)), problem);
    problem.isEmpty() ? price.highlight() : price.warn();
    if (ceny.SB_stav == DKarta_Ceny::BothStates)
        group.add(priceName(ceny.budouci) + " (B)", reported(ceny, ceny.priceOfShare(true))).highlight();
    if (isBuildingOrUnit(card->DK_Typ) && ceny.uses(Method::Cost, card->DK_Typ)) {
        group.add("Věcná hodnota", reported(ceny, ceny.withShare(ceny.VecnaHodnota)));
        group.add("Reprodukční hodnota", rounded(ceny.ReprodukcniHodnota));
    }
    if (card->UsesNakladovaPozemek())
        group.add("Věcná hodnota parcely", FormatGrouped0(ceny.NakladovaParcelaHodnota));
    if (ceny.UsesPorovnavaci(card->DK_Typ))
        group.add("Porovnávací hodnota", reported(ceny, ceny.withShare(ceny.comparativeValue())));
    if (card->UsesVynosova())
        group.add("Výnosová hodnota", reported(ceny, ceny.withShare(ceny.VynosovaHodnota)));
}

// ---- legal relations

// Where it is written, and on which side the property stands.
static QString placeOf(const RelationReference &reference)
{
    static constexpr IdText parts[] = {
        {RelationReference::B1, "B1"}, {RelationReference::C, "C"}, {RelationReference::D, "D"}};
    QString text = QString("LV %1\r\nKÚ ").arg(reference.sheet->LV_Cislo) + KU_Table.name(reference.sheet->KU_Kod)
                   + "\r\n" + codeText(parts, reference.part);
    if (reference.entitled)
        text += "  Oprávněná";
    if (reference.obliged)
        text += "  Povinná";
    return joined({text, proceedingOf(*reference.relation)}, "\r\n");
}

static void OnItemClicked(const PropertyKey &sheet, quint64 HJPV_ID)
{
    if (g_Posudek.sheets->find(sheet))
        notices::post(Notice::OpenLegalRelations, {.property = sheet, .relation = HJPV_ID});
}

void AddLegalRelationsGroup(PropertyList &list, PropertyKind kind, quint64 IdKN)
{
    const std::vector<RelationReference> references = g_Posudek.sheets->ListJPVForNem({.kind = kind, .id = IdKN});
    if (references.empty())
        return;
    PropertyGroup group = list.group("Právní vztahy z LV (B1,C,D)");
    for (const RelationReference &reference : references) {
        const KN_JPV &relation = *reference.relation;
        const QString text = TYPRAV_Table.name(relation.TYP_PRAVNIHO_VZTAHU) + "\r\n" + *relation.POPIS_PRAVNIHO_VZTAHU;
        group.add(placeOf(reference), text.trimmed())
            .action("go-next", "Ukázat v právních vztazích LV",
                    [sheet = reference.sheet->key(), id = relation.HJPV_ID] { OnItemClicked(sheet, id); });
    }
}
