#include "pricedata/pricerecord.h"

#include "foundation/files.h"
#include "foundation/number.h"

#include <algorithm>

static constexpr IdText saleKinds[] = {
    {0, "* jiné *"},
    {1, "BYT"},
    {2, "BYT +garáž"},
    {3, "BYT +nebyt"},
    {4, "BYT +garáž+nebyt"},
    {5, "BYT +jednotky"},
    {9, "BYTY (více)"},
    {11, "ATELIER"},
    {12, "ATELIER +garáž"},
    {13, "ATELIER +nebyt"},
    {14, "ATELIER +garáž+nebyt"},
    {15, "ATELIER +jednotky"},
    {18, "GARÁŽ (jedn)"},
    {19, "NEBYT"},
    {20, "BUDOVA/y"},
    {21, "RD"},
    {30, "POZEMKY"},
    {50, "BUDOVY +jednotky"},
};

QString saleKindName(SaleKind kind)
{
    return codeText(saleKinds, int(kind));
}

bool isSaleOfUnit(SaleKind kind)
{
    return kind >= SaleKind::Flat && kind <= SaleKind::Rooms && kind != SaleKind::Flats;
}

// ---- one record

static QString dayText(const DateDMY &date)
{
    return QString::asprintf("%02u.%02u.%04u", date.day, date.month, date.year);
}

void FieldCodec<EntryTime>::write(const EntryTime &value, XmlNode record, const Field &field)
{
    record.add(field.name, dayText(value.date) + ' ' + value.time.toString(Qt::ISODate));
}

void FieldCodec<EntryTime>::read(EntryTime &value, XmlNode element, const Field &)
{
    // "27.10.2020 12:56:36"
    auto next = [text = element.raw()]() mutable {
        const quint32 number = uintFromXml(text);
        while (*text >= '0' && *text <= '9')
            ++text;
        text += *text != '\0';
        return int(number);
    };
    value = {{quint8(next()), quint8(next()), quint16(next())}, QTime{next(), next(), next()}};
}

std::span<const Field> DeedPrice::fields()
{
    static constexpr Field table[] = {field<&DeedPrice::cena>("cena"), field<&DeedPrice::mena>("mena")};
    return table;
}

QString DeedPrice::text() const
{
    const QString amount = groupDigits(QString::number(cena));
    return isInCrowns() ? amount : amount + ' ' + *mena;
}

std::span<const Field> KN_CenovyUdaj::fields()
{
    using R = KN_CenovyUdaj;
    static constexpr Field table[] = {
        field<&R::KU>("KU"),
        field<&R::Rizeni_id>("Rizeni_id"),
        field<&R::Rizeni_V>("Rizeni_V"),
        field<&R::datumZplatneni>("datumZplatneni"),
        field<&R::Listina_id>("Listina_id"),
        field<&R::cena>("cena"),
        field<&R::mena>("mena"),
        field<&R::listinaTyp>("listinaTyp"),
        field<&R::DalsiCeny>("DalsiCeny"),
        field<&R::Nemovitosti>("Nemovitosti"),
        inMemory<&R::PocetKU>(),
        inMemory<&R::PocetParcel>(),
        inMemory<&R::PocetStaveb>(),
        inMemory<&R::PocetJednotek>(),
        inMemory<&R::PocetPS>(),
        inMemory<&R::KupniSmlouva>(),
        inMemory<&R::TypCU>(),
        inMemory<&R::HlavniNem>(),
        inMemory<&R::pricedArea>(),
        inMemory<&R::JednotkovaCena>(),
        inMemory<&R::VymeraCelkem>(),
        inMemory<&R::JednotkyDleVyuziti>(),
        inMemory<&R::Box>(),
        inMemory<&R::Stav>(),
    };
    return table;
}

const KN_CenovyUdaj_Nemovitost *KN_CenovyUdaj::mainProperty() const
{
    return HlavniNem < Nemovitosti.size() ? &Nemovitosti[HlavniNem] : nullptr;
}

QString KN_CenovyUdaj::priceText(const char *separator) const
{
    QString prices = DeedPrice{cena, mena}.text();
    for (const DeedPrice &further : DalsiCeny)
        prices += separator + further.text();
    return prices;
}

QString KN_CenovyUdaj::dateText() const
{
    return datumZplatneni.date.isSet() ? dayText(datumZplatneni.date) : QString();
}

// ---- the collection

std::span<const Field> KN_CenoveUdaje::fields()
{
    static constexpr Field table[] = {field<&KN_CenoveUdaje::records>("CenoveUdaje")};
    return table;
}

bool KN_CenoveUdaje::LoadFile(const QString &path)
{
    KN_CenoveUdaje file;
    if (LoadFileAsRoot(file, path) != FileOk)
        return false;
    if (records.empty())
        records = std::move(file.records);
    else
        std::ranges::move(file.records, std::back_inserter(records));
    return true;
}

bool KN_CenoveUdaje::save(const QString &path, QString *error) const
{
    return writeFileSafely(path, ownFileBytes(recordType<KN_CenoveUdaje>(), this, nullptr), error);
}

const KN_CenovyUdaj *KN_CenoveUdaje::findProceeding(const QString &label) const
{
    const auto found = std::ranges::find_if(records, [&](const KN_CenovyUdaj &r) { return r.Rizeni_V == label; });
    return found == records.end() ? nullptr : &*found;
}
