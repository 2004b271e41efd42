#include "analysis/listings/listing.h"

#include "analysis/energyclasses.h"
#include "cadastre/registers/territorytables.h"
#include "cadastre/territory/ruianmanager.h"
#include "foundation/geo/projections.h"

#include <QJsonValue>
#include <QRegularExpression>
#include <QUrl>

Listing listingAt(const QString &address)
{
    Listing listing;
    listing.db.zdroj = QUrl(address).host();
    listing.db.url = address;
    return listing;
}

void setKategorie(Listing &listing, quint32 code)
{
    if (code != category::None)
        setKategorie(listing.db, GetKategorie(code).value_or(Kategorie{.code = code}));
}

void takeLandAsArea(Listing &listing)
{
    if (listing.db.vymera == 0)
        std::swap(listing.db.vymera, listing.db.pozemek);
}

void LocateByPosition(Listing &listing)
{
    PorovnavaciDB &db = listing.db;
    geo::Point point;
    if (db.POS_lon == 0 || db.POS_lat == 0 || g_RuianManager.state() != CUZK_RUIAN_Manager::Ready
        || !geo::g_MercatorToWgs84.inverse({db.POS_lon, db.POS_lat}, point))
        return;
    db.KatuzeKod = g_RuianManager.areas().FindKuAtPoint(point);
    if (const KuRow *territory = KU_Table.find(db.KatuzeKod))
        db.obec_kod = territory->obec;
}

// No price or area is that large, and sums of such would end in infinity.
static double unlessAbsurd(double number)
{
    return std::abs(number) < 1e13 ? number : 0;
}

double leadingNumber(const QString &text)
{
    static const QRegularExpression blanks(R"([\s\x{00A0}\x{200B}\x{202F}])"), number(R"(^\d+([.,]\d+)?)");
    return unlessAbsurd(number.match(QString(text).remove(blanks)).captured().replace(',', '.').toDouble());
}

double numberOf(const QJsonValue &value)
{
    return value.isString() ? leadingNumber(value.toString()) : unlessAbsurd(value.toDouble());
}

int codeOfBeginning(CodeTable table, const QString &text, int missing)
{
    for (const IdText &entry : table)
        if (text.startsWith(entry.text))
            return entry.id;
    return missing;
}

bool IsEnergyClassLetter(const QString &text)
{
    return text.size() == 1 && text[0] >= 'A' && text[0] <= 'G';
}

QString energyClassText(const QString &letter)
{
    if (IsEnergyClassLetter(letter))
        for (const IdText &entry : PenbClassTable)
            if (QString(entry.text).startsWith(letter))
                return entry.text;
    return {};
}

QString FindPenbDecree(const QString &text)
{
    const QString plain = QString(text).replace("&nbsp;", " ").replace(QChar::Nbsp, ' ');
    for (const IdText &decree : PenbDecreeTable)
        if (decree.id != 0 && plain.contains(decree.text))
            return decree.text;
    return {};
}
