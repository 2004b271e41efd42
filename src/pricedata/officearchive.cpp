#include "pricedata/officearchive.h"

#include "foundation/failure.h"
#include "foundation/geo/projections.h"
#include "foundation/number.h"
#include "foundation/zip.h"
#include "pricedata/descriptions.h"

using Property = KN_CenovyUdaj_Nemovitost;

static constexpr IdText propertyKinds[] = {
    {Property::Parcel, "PAR"}, {Property::Building, "BUD"}, {Property::Unit, "JED"}, {Property::BuildingRight, "PS"}};

// The office writes how far south and how far west a place lies, both as positive numbers.
static geo::Point readPosition(const char *text)
{
    geo::Point written, place;
    if (!readWkt(("POINT(" + QByteArray(text) + ')').constData(), written) || written == geo::Point())
        return {};
    return geo::g_MercatorToKrovak.inverse(geo::Point{-written.y, -written.x}, place) ? place : geo::Point();
}

// "2020-10-27T12:56:36", whatever follows it.
static EntryTime readTime(const QString &text)
{
    EntryTime entry;
    dateFromXml(text.toLatin1().constData(), entry.date);
    if (const QTime time = QTime::fromString(text.section('T', 1).left(8), Qt::ISODate); time.isValid())
        entry.time = time;
    return entry;
}

static Property readProperty(XmlNode node)
{
    Property property;
    property.IdKN = uint64FromXml(node.attribute("id"));
    property.typ = Property::Kind(codeOfText(propertyKinds, node.attribute("typ")));
    property.katuzeKod = uintFromXml(node.raw("katuzeKod"));
    property.text = node.text("text");
    property.popis = node.text("popis");
    const geo::Point point = readPosition(node.at("bod|gml:Point|gml:pos").raw());
    property.DEF_X = point.x;
    property.DEF_Y = point.y;
    const XmlNode sheet = node.child("teleso");
    property.teleso_id = uint64FromXml(sheet.attribute("id"));
    property.teleso_cislo = uintFromXml(sheet.raw("cislo"));
    ParseDescriptions(property);
    return property;
}

// Those that state a price; the first one when none does.
static std::vector<XmlNode> deedsWithPrice(XmlNode list)
{
    std::vector<XmlNode> deeds;
    for (const XmlNode deed : list.children())
        if (deed.is("Listina") && uint64FromXml(deed.raw("cena")) != 0)
            deeds.push_back(deed);
    return deeds.empty() ? std::vector{list.child("Listina")} : deeds;
}

static KN_CenovyUdaj readRecord(XmlNode node, quint32 territory)
{
    KN_CenovyUdaj record;
    record.KU = territory;
    record.Rizeni_id = uint64FromXml(node.attribute("id"));
    record.Rizeni_V = node.text("cisloRizeni");
    record.datumZplatneni = readTime(node.text("datumZplatneni"));
    const std::vector<XmlNode> deeds = deedsWithPrice(node.child("listiny"));
    record.Listina_id = uint64FromXml(deeds[0].attribute("id"));
    record.cena = uint64FromXml(deeds[0].raw("cena"));
    record.mena = deeds[0].text("mena");
    record.listinaTyp = deeds[0].text("listinaTyp");
    for (const XmlNode deed : std::span(deeds).subspan(1))
        record.DalsiCeny.push_back({uint64FromXml(deed.raw("cena")), deed.text("mena")});
    for (const XmlNode child : node.child("nemovitosti").children())
        if (child.is("Nemovitost"))
            record.Nemovitosti.push_back(readProperty(child));
    return record;
}

// Appends the records of one month. False for a document of another kind.
static bool ReadSourceXml(XmlNode root, KN_CenoveUdaje &sales)
{
    if (!root.is("CenoveUdaje"))
        return false;
    const quint32 territory = uintFromXml(root.attribute("katuze_kod_cu"));
    for (const XmlNode child : root.children())
        if (child.is("Rizeni"))
            sales.records.push_back(readRecord(child, territory));
    return true;
}

std::optional<KN_CenoveUdaje> LoadZip(const QString &path, QString *error)
{
    ZipReader archive;
    if (!archive.load(path, error))
        return {};
    KN_CenoveUdaje sales;
    int months = 0;
    for (qsizetype i = 0; i < archive.names().size(); ++i) {
        const QString &name = archive.names()[i];
        auto bytes = archive.read(i);
        if (!bytes)
            return fail(error, "Nelze rozbalit " + name + ".", std::nullopt);
        XmlDocument document;
        if (document.parse(std::move(*bytes)))
            months += ReadSourceXml(document.root(), sales);
        else if (name.endsWith(".xml", Qt::CaseInsensitive))
            return fail(error, "Soubor " + name + " je poškozený.", std::nullopt);
    }
    // Also a month without sales has its document.
    if (months == 0)
        return fail(error, "Archiv neobsahuje cenové údaje.", std::nullopt);
    return sales;
}
