#include "support/price_samples.h"

#include "foundation/files.h"
#include "pricedata/loaded.h"
#include "pricedata/selection.h"

#include <QFileInfo>

#include <cmath>
#include <numbers>
#include <random>

#include <zip.h>

PriceFolders::PriceFolders()
    : before(folders())
{
    folders().kn = root.filePath("KN");
    folders().ruianCache = root.filePath("RUIAN");
    for (const QString &folder : {folders().kn + "/CENY", folders().kn + "/CENY_ZP", folders().ruianCache})
        CreateFolderPath(folder);
}

PriceFolders::~PriceFolders()
{
    folders() = before;
    g_PriceDataSelection = {};
    setLoadedPriceData({});
}

// ---- as the office writes them

static QString propertyXml(const OfficeProperty &property)
{
    QString xml = QString("<Nemovitost id=\"%1\" typ=\"%2\">\n<katuzeKod>%3</katuzeKod>\n")
                      .arg(property.id)
                      .arg(property.typ)
                      .arg(property.KU);
    xml +=
        "<text>" + property.text.toHtmlEscaped() + "</text>\n<popis>" + property.popis.toHtmlEscaped() + "</popis>\n";
    if (!property.pos.isEmpty())
        xml += "<bod><gml:Point srsName=\"EPSG:5514\"><gml:pos>" + property.pos + "</gml:pos></gml:Point></bod>\n";
    return xml + "<teleso id=\"41000000010\"><cislo>417</cislo></teleso>\n</Nemovitost>\n";
}

static QString saleXml(const OfficeSale &sale)
{
    const qint64 id = sale.date.year() * 10'000'000LL + sale.number;
    QString xml =
        QString("<Rizeni id=\"%1\">\n<cisloRizeni>V-%2/%3-306</cisloRizeni>\n<datumPodani>%4T08:00:00</datumPodani>\n"
                "<datumZplatneni>%5T12:56:36</datumZplatneni>\n<praresKod>306</praresKod>\n"
                "<listiny><Listina id=\"%6\">\n<cena>%7</cena>\n<mena>%8</mena>\n<listinaTyp>%9</listinaTyp>\n"
                "</Listina>")
            .arg(id)
            .arg(sale.number)
            .arg(sale.date.year())
            .arg(sale.date.addDays(-21).toString(Qt::ISODate), sale.date.toString(Qt::ISODate))
            .arg(id + 5'000'000)
            .arg(sale.cena, sale.mena, sale.listinaTyp);
    for (const QString &price : sale.furtherDeeds)
        xml += "<Listina id=\"7\"><cena>" + price + "</cena><mena>CZK</mena><listinaTyp>Dohoda</listinaTyp></Listina>";
    xml += "</listiny>\n<nemovitosti>\n";
    for (const OfficeProperty &property : sale.properties)
        xml += propertyXml(property);
    return xml + "</nemovitosti>\n</Rizeni>\n";
}

QByteArray officeMonth(quint32 KU, int year, int month, const std::vector<OfficeSale> &sales)
{
    QString body;
    for (const OfficeSale &sale : sales)
        if (sale.date.year() == year && sale.date.month() == month)
            body += saleXml(sale);
    const QString root = QString::asprintf(
        "<CenoveUdaje bez_mj=\"%s\" mesic=\"%d\" rok=\"%d\" katuze_kod_cu=\"%u\" "
        "xmlns=\"http://services.cuzk.cz/xsd/cenoveUdaje/1.0\" xmlns:gml=\"http://www.opengis.net/gml/3.2\">\n",
        body.isEmpty() ? "a" : "n", month, year, KU);
    return "\xEF\xBB\xBF<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n" + (root + body).toUtf8() + "</CenoveUdaje>\n";
}

void writeZip(const QString &path, const QList<std::pair<QString, QByteArray>> &entries, const char *password)
{
    zip_t *archive = zip_open(path.toUtf8().constData(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    if (!archive)
        throw std::runtime_error("cannot create " + path.toStdString());
    for (const auto &[name, bytes] : entries) {
        zip_source_t *source = zip_source_buffer(archive, bytes.constData(), zip_uint64_t(bytes.size()), 0);
        const zip_int64_t index = zip_file_add(archive, name.toUtf8().constData(), source, ZIP_FL_ENC_UTF_8);
        zip_set_file_compression(archive, zip_uint64_t(index), ZIP_CM_STORE, 0);
        if (password)
            zip_file_set_encryption(archive, zip_uint64_t(index), ZIP_EM_AES_256, password);
    }
    if (zip_close(archive) != 0)
        throw std::runtime_error("cannot write " + path.toStdString());
}

QString writePriceArchive(const PriceMonths &months, const std::vector<OfficeSale> &sales)
{
    QList<std::pair<QString, QByteArray>> entries;
    for (quint32 month = months.firstMonth; month <= months.lastMonth; ++month)
        entries.emplace_back(QString::asprintf("%u_%02u.xml", months.year, month),
                             officeMonth(months.KU, int(months.year), int(month), sales));
    const QString path =
        folders().kn
        + QString::asprintf("/CENY/CENY-[%u]_%04u-%02u-%02u_[%s].zip", months.KU, months.year, months.firstMonth,
                            months.lastMonth, qUtf8Printable(KU_Table.name(months.KU)));
    writeZip(path, entries);
    return path;
}

// ---- processed

namespace {

using Property = KN_CenovyUdaj_Nemovitost;

class Inventor {
public:
    explicit Inventor(const PriceMonths &months)
        : months(months)
        , random(months.KU * 1000 + months.year * 13 + months.firstMonth)
    {
    }

    KN_CenovyUdaj sale(int number)
    {
        KN_CenovyUdaj record;
        record.KU = months.KU;
        record.Rizeni_id =
            ((months.KU * 100ULL + months.year % 100) * 100 + months.firstMonth) * 10'000 + quint64(number);
        record.Listina_id = record.Rizeni_id + 40'000'000'000;
        record.Rizeni_V = QString("V-%1/%2-306").arg(between(1, 30'000)).arg(months.year);
        const QDate date(int(months.year), int(between(months.firstMonth, months.lastMonth)), int(between(1, 28)));
        record.datumZplatneni = {DateDMY::from(date), QTime(int(between(7, 16)), 12, 36)};
        record.mena = "CZK";
        record.listinaTyp = "Smlouva kupní";
        record.cena = between(2'000, 9'000) * 1000;
        switch (number % 5) {
        case 0: record.Nemovitosti = {unit(UnitUse::Flat)}; break;
        case 1: record.Nemovitosti = {land(14), unit(UnitUse::Flat), unit(UnitUse::Garage)}; break;
        case 2: record.Nemovitosti = {land(5), built(BuildingUse::FamilyHouse), land(5)}; break;
        case 3: record.Nemovitosti = {land(2), land(2)}; break;
        default: record.Nemovitosti = {built(BuildingUse::Garage)}; break;
        }
        record.Classify();
        return record;
    }

private:
    quint32 between(quint32 lowest, quint32 highest) { return lowest + quint32(random() % (highest - lowest + 1)); }

    Property land(quint32 kind)
    {
        Property parcel;
        parcel.typ = Property::Parcel;
        parcel.IdKN = months.KU * 100'000ULL + between(0, 99'999);
        parcel.katuzeKod = months.KU;
        parcel.KmenoveCislo = between(1, 3000);
        parcel.PododdeleniCisla = between(1, 90);
        parcel.DruhCislovaniKod = 2;
        parcel.text = QString("%1/%2").arg(parcel.KmenoveCislo).arg(parcel.PododdeleniCisla);
        parcel.popis = "č. " + *parcel.text + ' ' + KU_Table.name(months.KU);
        parcel.teleso_id = 38'000'000'000 + between(0, 9'999'999);
        parcel.teleso_cislo = between(1, 6000);
        parcel.DruhPozemkuKod = kind;
        parcel.VymeraParcely = between(100, 4000);
        parcel.DEF_X = 1'555'000 + between(0, 600'000) / 100.0;
        parcel.DEF_Y = 6'274'000 + between(0, 600'000) / 100.0;
        geo::Ring ring;
        const quint32 corners = between(5, 30);
        for (quint32 i = 0; i <= corners; ++i) {
            const double angle = 2 * std::numbers::pi * (i % corners) / corners;
            ring.push_back({parcel.DEF_X + 25 * std::cos(angle), parcel.DEF_Y + 18 * std::sin(angle)});
        }
        parcel.Poly = {{ring, {}}};
        parcel.Box = envelope(parcel.Poly);
        return parcel;
    }

    Property built(quint32 use)
    {
        Property parcel = land(13);
        parcel.SoucastiStavba = true;
        parcel.DruhCislovaniKod = 1;
        parcel.CisloDomovni = between(1, 1400);
        parcel.popis = QString("stavební %1 (součástí je stavba č.p. %2, čst obce Horní Předměstí)")
                           .arg(*parcel.popis)
                           .arg(parcel.CisloDomovni);
        parcel.text = "st. " + *parcel.text;
        parcel.IdentifikacniParcela = parcel.IdKN;
        parcel.IsknBudovaId = parcel.IdKN + 500'000'000'000;
        parcel.TypStavebnihoObjektuKod = BuildingType::WithHouseNumber;
        parcel.ZpusobVyuzitiKod = use;
        parcel.Dokonceni = {30, 6, quint16(between(1930, 2013))};
        parcel.DruhKonstrukceKod = 1;
        parcel.PocetPodlazi = between(1, 8);
        parcel.PocetBytu = between(1, 40);
        parcel.ZastavenaPlocha = between(60, 400);
        parcel.PodlahovaPlocha = between(90, 600);
        parcel.ObestavenyProstor = parcel.PodlahovaPlocha * 4;
        parcel.Ulice = "Pod Vrchem";
        parcel.CisloOrientacni = between(0, 40);
        return parcel;
    }

    Property unit(quint32 use)
    {
        Property unit = built(BuildingUse::BlockOfFlats);
        unit.typ = Property::Unit;
        unit.SoucastiStavba = false;
        unit.vyuziti_kod = use;
        unit.jednotka_cislo = between(1, 40);
        unit.podil_citatel = between(4100, 11'000);
        unit.podil_jmenovatel = 184'317;
        unit.text = QString("č.p. %1").arg(unit.CisloDomovni);
        unit.popis = QString("jednotka č. %1, %2 v budově %3, část obce Horní Předměstí, na parcele %4, podl na "
                             "společnch čstech domu a pozemku %5")
                         .arg(unit.CisloDomovni * 10'000 + unit.jednotka_cislo)
                         .arg(use == UnitUse::Flat ? "byt" : "garáž", *unit.text, *unit.popis, unit.shareText());
        return unit;
    }

    PriceMonths months;
    std::mt19937 random;
};

} // namespace

KN_CenoveUdaje inventedSales(const PriceMonths &months, int count)
{
    Inventor inventor(months);
    KN_CenoveUdaje sales;
    for (int number = 0; number < count; ++number)
        sales.records.push_back(inventor.sale(number));
    return sales;
}

void cacheInventedSales(const PriceMonths &months, int count)
{
    const QString path = cacheFilePath(months, std::size_t(count));
    if (CreateFolderPath(QFileInfo(path).path()) != 0 || !inventedSales(months, count).save(path))
        throw std::runtime_error("cannot write " + path.toStdString());
    WriteOkresCountFile(*placeOfTerritory(months.KU)->district);
}
