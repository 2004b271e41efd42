#include "cadastre/relation.h"

#include <algorithm>

QString KN_Rizeni::label() const
{
    return QString("%1-%2/%3-%4").arg(typriz_kod).arg(poradove_cislo).arg(rok).arg(prares_kod);
}

QString KN_JPV_Strana::FormatText(bool withBuildingRights) const
{
    QString text;
    FormatJpvOsoby(Osoby, text);
    FormatJpvStavby(Stavby, text);
    FormatJpvParcely(Parcely, text);
    FormatJpvJednotky(Jednotky, text);
    if (withBuildingRights)
        FormatJpvPravaStavby(PravaStavby, text);
    return text;
}

void KN_JPV_Listina::FormatText(QString &text) const
{
    text += tlist;
    for (const QString &part : {*dalsi_udaje, *por_cis_zhot, *popis, *vystav_txt, *prav_moc_txt, *podani_txt,
                                *vykonatelnost_txt, *podani_z_txt, *zplatneni_txt})
        if (!part.isEmpty())
            text += ' ' + part;
    if (!prares_nazev.isEmpty())
        text += ";uloženo na prac. " + *prares_nazev;
}

static bool sameSide(const KN_JPV_Strana &a, const KN_JPV_Strana &b)
{
    return std::ranges::equal(a.Osoby, b.Osoby, {}, &KN_OsobaBase::id, &KN_OsobaBase::id)
           && std::ranges::equal(a.Parcely, b.Parcely, {}, &KN_ParcelaBase::IdKN, &KN_ParcelaBase::IdKN)
           && std::ranges::equal(a.Stavby, b.Stavby, {}, &KN_Stavba_JPV::IdKN, &KN_Stavba_JPV::IdKN)
           && std::ranges::equal(a.Jednotky, b.Jednotky, {}, &KN_JednotkaJPV::id, &KN_JednotkaJPV::id);
}

bool KN_JPV::DiffersFrom(const KN_JPV &other) const
{
    return ListinyDiffer(other) || !sameSide(Opravneni, other.Opravneni) || !sameSide(Povinni, other.Povinni);
}

bool KN_JPV::ListinyDiffer(const KN_JPV &other) const
{
    return !std::ranges::equal(JPV_LISTINY, other.JPV_LISTINY, [](const auto &a, const auto &b) {
        const KN_Rizeni &x = a.IDENT_RIZENI, &y = b.IDENT_RIZENI;
        return x.poradove_cislo == y.poradove_cislo && x.rok == y.rok && x.typriz_kod == y.typriz_kod;
    });
}

// Both list what they name in the same way.
template <class Named> static bool names(const Named &named, PropertyKind kind, quint64 IdKN)
{
    const auto lists = [IdKN](const auto &items, auto id) { return std::ranges::find(items, IdKN, id) != items.end(); };
    switch (kind) {
    case PropertyKind::Parcel:
    case PropertyKind::OldParcel: return lists(named.Parcely, &KN_ParcelaBase::IdKN);
    case PropertyKind::Building: return lists(named.Stavby, &KN_StavbaBase::IdKN);
    case PropertyKind::Unit: return lists(named.Jednotky, &KN_JednotkaJPV::id);
    case PropertyKind::BuildingRight: return lists(named.PravaStavby, &KN_PSBase::id);
    default: return false;
    }
}

bool namesProperty(const KN_JPV_Strana &side, PropertyKind kind, quint64 IdKN)
{
    return names(side, kind, IdKN);
}

bool namesProperty(const KN_Upozorneni_Rizeni &proceeding, PropertyKind kind, quint64 IdKN)
{
    return names(proceeding, kind, IdKN);
}
