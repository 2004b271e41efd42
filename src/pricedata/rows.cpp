#include "pricedata/rows.h"

#include "cadastre/codelists.h"
#include "cadastre/registers/buildingattributes.h"
#include "cadastre/registers/places.h"
#include "foundation/number.h"

using Property = KN_CenovyUdaj_Nemovitost;

static QString count(quint32 number)
{
    return number ? QString::number(number) : QString();
}

static QString amount(quint64 number)
{
    return number ? FormatGroupedInt64(qint64(number)) : QString();
}

QString cellText(const KN_CenovyUdaj &record, RecordColumn column)
{
    using enum RecordColumn;
    switch (column) {
    case Territory:
        return nameWithCode(KU_Table.name(record.KU), record.KU)
               + (record.PocetKU > 1 ? " +" + count(record.PocetKU - 1) : QString());
    case Kind: return saleKindName(record.TypCU);
    case Price: return record.priceText("\r\n");
    case PricePerMetre: return record.JednotkovaCena != 0 ? FormatGrouped2(record.JednotkovaCena) : QString();
    case ParcelArea: return amount(record.VymeraCelkem);
    case Date: return record.dateText();
    case Buildings: return count(record.PocetStaveb);
    case Parcels: return count(record.PocetParcel);
    case Units: return count(record.PocetJednotek);
    case BuildingRights: return count(record.PocetPS);
    case Proceeding: return record.Rizeni_V;
    case Deed: return record.listinaTyp;
    }
    return {};
}

// ---- properties

static QString nameOf(const Property &property)
{
    if (property.typ == Property::Unit)
        return QString("%1/%2").arg(property.CisloDomovni).arg(property.jednotka_cislo);
    if (property.typ == Property::BuildingRight)
        return "k " + *property.text;
    if (property.typ != Property::Parcel || !property.SoucastiStavba)
        return property.text;
    QString name = *property.text + " souč.\r\n" + TYPBUD_Table.shortName(property.TypStavebnihoObjektuKod);
    if (property.CisloDomovni)
        name += ' ' + count(property.CisloDomovni);
    if (property.cast_obce_kod)
        name += ", " + CASTOBCE_Table.name(property.cast_obce_kod);
    return name;
}

static QString useOf(const Property &property)
{
    if (property.typ == Property::Unit)
        return ZPVYJE_Table.name(property.vyuziti_kod);
    if (property.hasBuilding())
        return ZPVYBU_Table.name(property.ZpusobVyuzitiKod);
    const QString kind = DRUPOZ_Table.name(property.DruhPozemkuKod);
    return property.ZpusobyVyuzitiPozemku ? kind + "\r\n" + ZPVYPA_Table.name(property.ZpusobyVyuzitiPozemku) : kind;
}

static QString areaOf(const Property &property)
{
    if (property.typ != Property::Unit)
        return amount(property.VymeraParcely);
    return property.PlochaJednotky != 0 ? QString::number(property.PlochaJednotky, 'f', 2) + "\r\n" + estimatedFromShare
                                        : QString();
}

QString cellText(const Property &property, PropertyColumn column)
{
    using enum PropertyColumn;
    // The register may know a building on a parcel that was sold without it.
    const bool tellsOfBuilding = column >= Address && column <= Flats;
    if (tellsOfBuilding && !property.hasBuilding() && property.typ != Property::Unit)
        return {};
    switch (column) {
    case Name: return nameOf(property);
    case Use: return useOf(property);
    case Area: return areaOf(property);
    case Address: return property.shortAddress();
    case Completion: return dateToText(property.Dokonceni);
    case Construction: return codeText(DruhKonstrukceTable, int(property.DruhKonstrukceKod));
    case FloorArea: return amount(property.PodlahovaPlocha);
    case BuiltUpArea: return amount(property.ZastavenaPlocha);
    case Storeys: return count(property.PocetPodlazi);
    case Volume: return amount(property.ObestavenyProstor);
    case Flats: return count(property.PocetBytu);
    case Description: return property.popis;
    }
    return {};
}
