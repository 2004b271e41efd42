#include "valuation/open/easements.h"

#include "cadastre/codelists.h"
#include "cadastre/proceeding.h"
#include "cadastre/territory/ruianmanager.h"
#include "foundation/joined.h"

#include <unordered_set>

void KeepParcelsAdjacentToSubject(const LoadedSheets &sheets, quint32 KU, std::vector<CUZK_RUIAN_Parcela> &parcels)
{
    const auto area = g_RuianManager.FindKU(KU);
    std::unordered_set<quint64> valued;
    std::unordered_set<const CUZK_RUIAN_Parcela *> land;
    for (const auto &sheet : sheets.items) {
        if (sheet->KU_Kod != KU || !area)
            continue;
        for (const KN_Parcela_Ex &parcel : sheet->Parcely)
            if (parcel.inSubject)
                valued.insert(parcel.IdKN);
        for (const quint64 id : sheet->landOfProperties(true))
            if (const CUZK_RUIAN_Parcela *parcel = area->findParcel(id))
                land.insert(parcel);
    }
    std::erase_if(parcels, [&](const CUZK_RUIAN_Parcela &parcel) {
        const auto adjoins = [&parcel](const CUZK_RUIAN_Parcela *other) {
            return geo::PolygonsShareVertex(parcel.box, parcel.Poly, other->box, other->Poly);
        };
        return valued.contains(parcel.Id) || std::ranges::none_of(land, adjoins);
    });
}

static std::vector<const KN_JPV *> rightsOfWay(const LoadedSheets &sheets, quint32 KU)
{
    enum : quint32 { Way = 37, Walking = 38, Driving = 39, WalkingAndDriving = 47 };
    std::vector<const KN_JPV *> rights;
    for (const auto &sheet : sheets.items) {
        if (sheet->KU_Kod != KU)
            continue;
        for (const KN_JPV &right : sheet->CastB1) {
            const quint32 type = right.TYP_PRAVNIHO_VZTAHU;
            if (right.concernsSubject
                && (type == Way || type == Walking || type == Driving || type == WalkingAndDriving))
                rights.push_back(&right);
        }
    }
    return rights;
}

static QString lineOf(const KN_JPV &right)
{
    return joined({TYPRAV_Table.name(right.TYP_PRAVNIHO_VZTAHU), proceedingOf(right)}, "  ");
}

static QString describe(const KN_JPV &right, const QString &burdens)
{
    QString text = TYPRAV_Table.name(right.TYP_PRAVNIHO_VZTAHU);
    if (!right.POPIS_PRAVNIHO_VZTAHU.isEmpty())
        text += ' ' + *right.POPIS_PRAVNIHO_VZTAHU;
    QString entitled, burdened;
    FormatJpvStavby(right.Opravneni.Stavby, entitled);
    FormatJpvParcely(right.Opravneni.Parcely, entitled);
    FormatJpvParcely(right.Povinni.Parcely, burdened);
    return text + ". Oprávnění pro: " + entitled + burdens + burdened;
}

AccessEasements CollectAccessEasements(const LoadedSheets &sheets, quint32 KU)
{
    AccessEasements easements;
    QStringList texts;
    std::unordered_set<quint64> taken;
    for (const KN_JPV *right : rightsOfWay(sheets, KU)) {
        const QString line = lineOf(*right);
        for (const KN_ParcelaBase &burdened : right->Povinni.Parcely) {
            const quint32 territory = burdened.KATUZE_KOD ? burdened.KATUZE_KOD : KU;
            const auto area = g_RuianManager.FindKU(territory);
            const CUZK_RUIAN_Parcela *parcel = area ? area->findParcel(burdened.IdKN) : nullptr;
            if (taken.insert(burdened.IdKN).second && parcel) {
                easements.parcels.push_back({*parcel, line});
                easements.parcels.back().parcel.KU = territory;
            }
        }
        texts << describe(*right, " Povinnost: k ");
    }
    easements.text = texts.join("\r\n");
    return easements;
}

std::unordered_map<quint64, QStringList> easementLines(const LoadedSheets &sheets)
{
    std::unordered_map<quint64, QStringList> lines;
    for (const quint32 KU : sheets.territories())
        for (const KN_JPV *right : rightsOfWay(sheets, KU))
            for (const KN_ParcelaBase &burdened : right->Povinni.Parcely)
                lines[burdened.IdKN] += lineOf(*right);
    return lines;
}

QString FormatAccessEasements(const LoadedSheets &sheets, quint32 KU, const QString &burdens)
{
    QStringList texts;
    for (const KN_JPV *right : rightsOfWay(sheets, KU))
        texts << joined({proceedingOf(*right), describe(*right, burdens)}, "  ");
    return texts.join("\r\n");
}
