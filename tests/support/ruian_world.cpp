#include "support/ruian_world.h"

#include "cadastre/territory/ruiancache.h"

#include <cmath>

// Areas lie in rows of so many, each of this size in metres.
static constexpr int columns = 120;
static constexpr geo::Point origin{1'345'000, 6'195'000}, size{6200, 3900};

// The border between two corners bends the same way for the areas on both sides of it.
static void addBorder(geo::Ring &ring, geo::Point from, geo::Point to, int points)
{
    const bool backwards = std::tie(to.x, to.y) < std::tie(from.x, from.y);
    if (backwards)
        std::swap(from, to);
    const geo::Point along{(to.x - from.x) / points, (to.y - from.y) / points};
    const auto bend = [&](int i) { return 0.3 * std::sin(i * 2.4 + from.x / 1000 + from.y / 700) * (i % points != 0); };
    for (int step = 0; step < points; ++step) {
        const int i = backwards ? points - step : step;
        ring.push_back({std::round((from.x + along.x * i - along.y * bend(i)) * 100) / 100,
                        std::round((from.y + along.y * i + along.x * bend(i)) * 100) / 100});
    }
}

static geo::Ring quarter(const geo::Point &corner, const geo::Point &size, int points)
{
    const geo::Point corners[] = {corner,
                                  {corner.x + size.x, corner.y},
                                  {corner.x + size.x, corner.y + size.y},
                                  {corner.x, corner.y + size.y},
                                  corner};
    geo::Ring ring;
    for (int side = 0; side < 4; ++side)
        addBorder(ring, corners[side], corners[side + 1], points);
    ring.push_back(ring.front());
    return ring;
}

static geo::Point cornerOf(int number)
{
    return {origin.x + number % columns * size.x, origin.y + number / columns * size.y};
}

CUZK_RUIAN_KU RuianWorld::area(int number) const
{
    CUZK_RUIAN_KU area;
    area.KOD = firstCode + quint32(number);
    area.Poly = {{quarter(cornerOf(number), size, 25), {}}};
    for (const int neighbour : {number - columns, number - 1, number + 1, number + columns})
        if (neighbour >= 0 && neighbour < areas)
            area.Border.push_back(firstCode + quint32(neighbour));
    area.box = envelope(area.Poly);
    return area;
}

CUZK_RUIAN_Manager_KU RuianWorld::records(int number) const
{
    CUZK_RUIAN_Manager_KU all;
    all.ku = area(number);
    all.KOD = all.ku.KOD;
    const geo::Point corner = cornerOf(number), step{size.x / parcelRows, size.y / parcelRows};
    for (int i = 0; i < parcelRows * parcelRows; ++i) {
        const geo::Point at{corner.x + i % parcelRows * step.x, corner.y + i / parcelRows * step.y};
        const bool built = i < buildings;
        CUZK_RUIAN_Parcela parcel;
        parcel.Id = quint64(all.KOD) * 1'000'000 + quint64(i);
        parcel.KU = all.KOD;
        parcel.DRUHC = 2;
        parcel.CIS = quint32(i / 4 + 1);
        parcel.PODC = quint32(i % 4);
        parcel.DRUPOZ = built ? 13 : 2;
        parcel.VYM = quint32(step.x * step.y / 1.5557 / 1.5557);
        parcel.Pos = {at.x + step.x / 2, at.y + step.y / 2};
        parcel.Poly.outer = quarter(at, step, 2);
        if (built) {
            CUZK_RUIAN_Stavba building;
            building.Id = 20'000'000 + parcel.Id;
            building.CislaDomovni = {quint32(i + 1)};
            building.IdParc = parcel.Id;
            building.Typ = 1;
            building.Vyuziti = 6;
            building.IsKnId = 30'000'000 + parcel.Id;
            building.Dokonceni = {1, 6, 1985};
            building.Podlazi = 2;
            building.ZPlocha = 120;
            building.Pos = parcel.Pos;
            building.Poly = {{quarter({at.x + step.x / 4, at.y + step.y / 4}, {step.x / 2, step.y / 2}, 2), {}}};
            building.Ulice = "Lipová";
            building.UlKod = 1;
            building.PSC = 36301;
            parcel.B_KO = building.Id;
            parcel.B_KN = building.IsKnId;
            parcel.B_MU = 1;
            all.stavby.push_back(building);
        }
        all.parcely.push_back(parcel);
    }
    all.boundaries = {{1, 2}, {3, 4}};
    return all;
}

// ---- the server's files

static void save(XmlDocument &document, const QString &path, bool packed)
{
    if (packed) {
        const QByteArray all = qCompress(document.toBytes()).toBase64();
        XmlNode root = document.createRoot("Data");
        root.setAttribute("Zip", 1);
        root.handle().text().set(all.constData());
    }
    if (!document.save(path))
        throw std::runtime_error("cannot write " + path.toStdString());
}

static void addRing(XmlNode node, const char *countTag, const char *pointsTag, const geo::Ring &ring)
{
    const QByteArray bytes(reinterpret_cast<const char *>(ring.data()), qsizetype(ring.size() * sizeof(geo::Point)));
    node.add(countTag, QByteArray::number(quint64(ring.size())).constData());
    node.add(pointsTag, bytes.toBase64().constData());
}

void RuianWorld::writeIndex(const QString &folder) const
{
    std::vector<CUZK_RUIAN_KU> outlines;
    for (int number = 0; number < areas; ++number)
        outlines.push_back(area(number));
    writeIndex(folder, outlines);
}

void RuianWorld::writeIndex(const QString &folder, const std::vector<CUZK_RUIAN_KU> &outlines) const
{
    XmlDocument document;
    XmlNode list = document.createRoot("Data").add("KU");
    list.setAttribute("ArrayCount", qint64(outlines.size()));
    for (const CUZK_RUIAN_KU &area : outlines) {
        XmlNode node = list.add("KU");
        node.add("KOD", QByteArray::number(area.KOD).constData());
        node.add("MPSZ", "1");
        addRing(node, "P1_O_SZ", "P1_O", area.Poly[0].outer);
        XmlNode border = node.add("Border");
        border.setAttribute("ArrayCount", qint64(area.Border.size()));
        for (const quint32 neighbour : area.Border)
            border.add("KOD", QByteArray::number(neighbour).constData());
    }
    save(document, folder + '/' + ruianIndexName, packed);
}

template <class R> static void addList(XmlDocument &document, const char *tag, const std::vector<R> &records)
{
    XmlNode list = document.createRoot("Data").add(tag);
    list.setAttribute("ArrayCount", qint64(records.size()));
    for (const R &record : records)
        WriteXml(record, list.add(R::element));
}

void RuianWorld::writeArea(const QString &folder, int number) const
{
    writeArea(folder, records(number));
}

void RuianWorld::writeArea(const QString &folder, const CUZK_RUIAN_Manager_KU &all) const
{
    for (const RuianFile file : allRuianFiles) {
        XmlDocument document;
        switch (file) {
        case RuianFile::Outline: WriteXml(all.ku, document.createRoot("KU")); break;
        case RuianFile::Parcels: addList(document, "Parcely", all.parcely); break;
        case RuianFile::Buildings: addList(document, "Stavby", all.stavby); break;
        case RuianFile::Boundaries: addList(document, "Boundaries", all.boundaries); break;
        }
        save(document, folder + '/' + ruianFileName(all.KOD, file), packed);
    }
}
