#include "pricedata/descriptions.h"

#include "cadastre/codelists.h"
#include "cadastre/registers/territorytables.h"
#include "foundation/number.h"

#include <optional>

// The office's program drops some accented letters from some of its phrases. Those stand here beside the right ones.

using Property = KN_CenovyUdaj_Nemovitost;

// What follows the first of the phrases that the text contains.
static std::optional<QStringView> behind(QStringView text, std::initializer_list<QStringView> phrases)
{
    for (const QStringView phrase : phrases)
        if (const qsizetype at = text.indexOf(phrase); at >= 0)
            return text.mid(at + phrase.size());
    return {};
}

static bool skip(QStringView &text, QStringView beginning)
{
    const bool found = text.startsWith(beginning);
    if (found)
        text = text.mid(beginning.size());
    return found;
}

// Takes blanks and a number from the beginning of the text; 0 without one.
static quint64 takeNumber(QStringView &text)
{
    text = text.trimmed();
    const auto end = std::ranges::find_if(text, [](QChar c) { return c < u'0' || c > u'9'; });
    const QByteArray digits = text.first(end - text.begin()).toLatin1();
    text = text.mid(digits.size());
    return uint64FromXml(digits.constData());
}

static quint32 buildingTypeOf(QStringView text)
{
    QStringView bare = text;
    skip(bare, u"budova ");
    for (const auto column : {&CodeRow::shortName, &CodeRow::name})
        for (const CodeRow &type : TYPBUD_Table.rows())
            if (const QString name = type.*column; bare.startsWith(name) || text.startsWith(name))
                return type.code;
    return bare.startsWith(u"vodn dlo") ? quint32(BuildingType::WaterWork) : 0;
}

static void ParseBuildingType(Property &property, QStringView text)
{
    property.TypStavebnihoObjektuKod = buildingTypeOf(text);
    if (!property.hasNumberedType())
        return;
    if (auto number = behind(text, {TYPBUD_Table.shortName(property.TypStavebnihoObjektuKod)}))
        property.CisloDomovni = quint32(takeNumber(*number));
}

static void ParsePartOfMunicipality(Property &property, QStringView text)
{
    const auto rest = behind(text, {u", část obce ", u", čst obce "});
    const KuRow *territory = KU_Table.find(property.katuzeKod);
    if (!rest || !territory)
        return;
    const qsizetype end = rest->contains(u',') ? rest->indexOf(u',') : rest->indexOf(u')');
    if (end < 0)
        return;
    const auto parts = CASTOBCE_Table.named(rest->first(end).toUtf8().constData());
    const auto own = std::ranges::find(parts, territory->obec, &MunicipalityPartRow::obec);
    property.cast_obce_kod = own == parts.end() ? 0 : (*own)->kod;
}

// ---- units

static void parseUnitNumber(Property &unit, QStringView text)
{
    constexpr quint64 unitsOfHouse = 10'000; // 2800009 is unit 9 of house 280
    auto rest = behind(text, {u"jednotka č. "});
    if (!rest)
        return;
    const quint64 number = takeNumber(*rest);
    unit.jednotka_cislo = quint32(number % unitsOfHouse);
    if (number >= unitsOfHouse)
        unit.CisloDomovni = quint32(number / unitsOfHouse);
}

static void parseUnitUse(Property &unit, QStringView text)
{
    const qsizetype end = text.indexOf(u" v budově");
    if (end < 0)
        return;
    if (const auto use = behind(text.first(end), {u", "}))
        unit.vyuziti_kod = ZPVYJE_Table.codeOf(use->toString().toLower().toUtf8().constData());
}

static void parseParcelNumber(Property &unit, QStringView text)
{
    constexpr quint32 buildingParcel = 1, landParcel = 2;
    auto rest = behind(text, {u", na parcele "});
    if (!rest)
        return;
    unit.DruhCislovaniKod = skip(*rest, u"st. ") ? buildingParcel : landParcel;
    unit.KmenoveCislo = quint32(takeNumber(*rest));
    if (skip(*rest, u"/"))
        unit.PododdeleniCisla = quint32(takeNumber(*rest));
}

static void parseShare(Property &unit, QStringView text)
{
    auto rest =
        behind(text, {u"podl na společnch čstech domu a pozemku ", u"podíl na společných částech domu a pozemku "});
    if (!rest)
        return;
    unit.podil_citatel = takeNumber(*rest);
    if (skip(*rest, u"/"))
        unit.podil_jmenovatel = takeNumber(*rest);
}

void ParseDescriptions(Property &property)
{
    const QString &description = property.popis;
    if (property.typ == Property::Parcel) {
        if (const auto building = behind(description, {u"součástí je stavba "})) {
            property.SoucastiStavba = true;
            ParseBuildingType(property, *building);
            ParsePartOfMunicipality(property, *building);
        }
    }
    if (property.typ == Property::Building || property.typ == Property::Unit) {
        ParseBuildingType(property, *property.text);
        ParsePartOfMunicipality(property, description);
    }
    if (property.typ == Property::Unit) {
        parseUnitNumber(property, description);
        parseUnitUse(property, description);
        parseParcelNumber(property, description);
        parseShare(property, description);
    }
}
