#include "pricedata/exports.h"

#include "cadastre/codelists.h"
#include "cadastre/registers/buildingattributes.h"
#include "cadastre/registers/places.h"
#include "documents/excel/rowcells.h"
#include "documents/excel/workbook.h"
#include "foundation/files.h"
#include "foundation/geo/projections.h"
#include "foundation/user.h"
#include "pricedata/loaded.h"

#include <QStandardPaths>

namespace {

using Property = KN_CenovyUdaj_Nemovitost;

bool writeWorkbook(const QString &templateName, const QString &path, QString *error, const auto &fill)
{
    Workbook book;
    if (!book.openOwn(templateName, error))
        return false;
    fill(book.sheet(0));
    return book.save(path, error);
}

void writeLand(RowCells cells, const KN_CenovyUdaj &sale)
{
    cells.text(nameWithCode(KU_Table.name(sale.KU), sale.KU));
    cells.text(sale.Rizeni_V);
    cells.text(sale.dateText());
    cells.number(sale.PocetParcel);
    cells.number(sale.cena);
    cells.unlessZero(sale.VymeraCelkem);
    cells.unlessZero(sale.JednotkovaCena);
}

// ---- units

void writeSale(RowCells &cells, const KN_CenovyUdaj &sale)
{
    cells.number(quint32(sale.TypCU));
    cells.number(sale.KU);
    cells.text(KU_Table.name(sale.KU));
    cells.text(dateToText(sale.datumZplatneni.date));
    cells.text(sale.Rizeni_V);
    cells.number(sale.cena);
    cells.unlessZero(sale.JednotkovaCena);
    if (sale.TypCU >= SaleKind::Flat && sale.TypCU <= SaleKind::FlatGarageRoom)
        cells.number(sale.JednotkyDleVyuziti[UnitUse::Flat]);
    else if (sale.TypCU >= SaleKind::Studio && sale.TypCU <= SaleKind::StudioGarageRoom)
        cells.number(sale.JednotkyDleVyuziti[UnitUse::Studio]);
    else
        cells.skip(1);
}

void writeUnit(RowCells &cells, const Property &unit)
{
    cells.number(unit.podil_citatel);
    cells.number(unit.podil_jmenovatel);
    cells.text(unit.shareText());
    cells.unlessZero(unit.PlochaJednotky);
    cells.text(unit.Ulice);
    cells.text(unit.CisloDomovni ? unit.houseNumbers() : *unit.text);
}

void writeBuilding(RowCells &cells, const Property &unit)
{
    cells.unlessZero(unit.ZpusobVyuzitiKod);
    cells.text(ZPVYBU_Table.name(unit.ZpusobVyuzitiKod));
    cells.text(dateToText(unit.Dokonceni));
    cells.unlessZero(unit.PocetBytu);
    cells.unlessZero(unit.ZastavenaPlocha);
    cells.unlessZero(unit.PocetPodlazi);
    cells.unlessZero(unit.PodlahovaPlocha);
    cells.unlessZero(unit.ObestavenyProstor);
    cells.unlessZero(unit.DruhKonstrukceKod);
    cells.text(codeText(DruhKonstrukceTable, int(unit.DruhKonstrukceKod)));
}

// How many units of that use were sold, how many of them in another house than the main one, and their shares.
void writeUnitsOfUse(RowCells &cells, const KN_CenovyUdaj &sale, quint32 use)
{
    QStringList shares;
    int elsewhere = 0;
    for (const Property &unit : sale.Nemovitosti)
        if (unit.isUnit(use)) {
            shares += unit.shareText();
            elsewhere += *unit.text != *sale.mainProperty()->text;
        }
    cells.unlessZero(shares.size());
    cells.unlessZero(elsewhere);
    cells.text(shares.join(" ,"));
    cells.skip(1); // a gap between the groups of columns
}

QString positionText(const Property &unit)
{
    constexpr int digits = 11;
    geo::Point degrees;
    if (unit.point() == geo::Point() || !geo::g_MercatorToWgs84.forward(unit.point(), degrees))
        return {};
    return "POINT(" + QString::number(degrees.x, 'g', digits) + ' ' + QString::number(degrees.y, 'g', digits) + ')';
}

void writeSaleOfUnit(RowCells cells, const KN_CenovyUdaj &sale)
{
    const Property &unit = *sale.mainProperty();
    writeSale(cells, sale);
    writeUnit(cells, unit);
    writeBuilding(cells, unit);
    writeUnitsOfUse(cells, sale, UnitUse::Garage);
    writeUnitsOfUse(cells, sale, UnitUse::OtherRoom);
    cells.unlessZero(sale.PocetParcel);
    cells.text(positionText(unit));
    cells.text(unit.text);
    cells.text(unit.popis);
}

QString exportAfterAsking(const QString &question, const QString &stem, const auto &write)
{
    if (!user::confirm(question, "Export"))
        return {};
    const QString folder = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    CreateFolderPath(folder); // when that fails, so does writing
    const QString path = folder + '/' + stem + QString::number(QDateTime::currentSecsSinceEpoch()) + ".xlsx";
    if (QString error; !write(path, &error)) {
        reportUnwritten(path, error);
        return {};
    }
    user::tell("Export uložen do souboru\r\n\r\n" + path + ".", "Export");
    return path;
}

} // namespace

bool ExportLandPrices(const KN_CenoveUdaje &sales, std::span<const quint32> indices, quint32 landKind,
                      const QString &path, QString *error)
{
    return writeWorkbook("CU_Parcely.xlsx", path, error, [&](Sheet &sheet) {
        sheet.row(0).setText(1, DRUPOZ_Table.name(landKind));
        sheet.beginList(4);
        for (const quint32 index : indices)
            if (const KN_CenovyUdaj &sale = sales.records[index];
                sale.TypCU == SaleKind::Land && sale.hasCertainPrice())
                writeLand(RowCells(sheet), sale);
    });
}

bool ExportUnits(const KN_CenoveUdaje &sales, std::span<const quint32> indices, const QString &path, QString *error)
{
    return writeWorkbook("CU_Jednotky.xlsx", path, error, [&](Sheet &sheet) {
        sheet.beginList(2);
        for (const quint32 index : indices) {
            const KN_CenovyUdaj &sale = sales.records[index];
            if (sale.KupniSmlouva == KN_CenovyUdaj::Purchase && isSaleOfUnit(sale.TypCU) && sale.hasCertainPrice())
                writeSaleOfUnit(RowCells(sheet), sale);
        }
    });
}

QString OnExportLandPrices(quint32 landKind)
{
    return exportAfterAsking("Exportovat pozemky do excelu ?", "CU_Pozemky_", [&](const QString &path, QString *error) {
        return ExportLandPrices(g_CenoveUdaje, g_CenoveUdajeShown, landKind, path, error);
    });
}

QString OnExportUnits()
{
    return exportAfterAsking("Exportovat jednotky do excelu ?", "CU_Byty_", [](const QString &path, QString *error) {
        return ExportUnits(g_CenoveUdaje, g_CenoveUdajeShown, path, error);
    });
}
