#include "analysis/listings/listing.h"

#include "analysis/energyclasses.h"
#include "cadastre/registers/territorytables.h"
#include "cadastre/territory/ruianmanager.h"
#include "foundation/joined.h"

#include <QJsonValue>
#include <QRegularExpression>
#include <QUrl>

Listing listingAt(const QString &address)
{
    Listing listing;
    listing.db.zdroj = QUrl(address).host();
    listing.db.url = address;
    listing.db.datum = DateDMY::today();
    return listing;
}

void setCategory(Listing &listing, const Kategorie &kategorie)
{
    changeCategory(listing.db, kategorie);
    if (kategorie.unit == AreaUnit::Pieces && listing.db.vymera == 0 && !listing.isShare)
        listing.db.vymera = 1;
}

void setCategory(Listing &listing, quint32 code)
{
    if (code != category::None)
        setCategory(listing, GetKategorie(code).value_or(Kategorie{.code = code}));
}

void takeLandAsArea(Listing &listing)
{
    if (listing.db.vymera == 0)
        std::swap(listing.db.vymera, listing.db.pozemek);
}

// "1/2" from "Prodej podílu 1/2 domu"; empty when the text names none, or the whole.
static QString shareIn(const QString &text)
{
    static const QRegularExpression form(R"(podíl[uyů]?\b\D{0,30}(\d+)\s*/\s*(\d+))",
                                         QRegularExpression::CaseInsensitiveOption
                                             | QRegularExpression::UseUnicodePropertiesOption);
    const QRegularExpressionMatch share = form.match(text);
    const QString part = share.captured(1), whole = share.captured(2);
    return part == whole ? QString() : part + '/' + whole;
}

void tellShare(Listing &listing)
{
    constexpr int digits = 10;
    PorovnavaciDB &db = listing.db;
    const QString inName = shareIn(db.nazev), size = inName.isEmpty() ? shareIn(db.popis) : inName;
    listing.isShare |= !inName.isEmpty();
    if (!listing.isShare)
        return;
    const QString share = joined({"podíl", size}, " ");
    if (inName.isEmpty() && (!size.isEmpty() || !db.nazev->contains("podíl", Qt::CaseInsensitive)))
        db.nazev = joined({db.nazev, share});
    const QString area =
        db.vymera != 0 ? ", výměra celku " + QString::number(db.vymera, 'g', digits) + " m²" : QString();
    db.popis = "Prodává se " + share + area + ".\r\n" + *db.popis;
    db.vymera = 0;
}

void LocateByPosition(Listing &listing)
{
    PorovnavaciDB &db = listing.db;
    const std::optional<geo::Point> point = positionOf(db);
    if (!point || g_RuianManager.state() != CUZK_RUIAN_Manager::Ready)
        return;
    db.KatuzeKod = g_RuianManager.areas().FindKuAtPoint(*point);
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
