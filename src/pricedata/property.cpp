#include "pricedata/property.h"

#include "cadastre/codelists.h"
#include "cadastre/registers/buildingattributes.h"
#include "cadastre/registers/territorytables.h"
#include "foundation/joined.h"
#include "foundation/number.h"

std::span<const Field> KN_CenovyUdaj_Nemovitost::fields()
{
    using N = KN_CenovyUdaj_Nemovitost;
    static constexpr Field table[] = {
        field<&N::IdKN>("IdKN"),
        field<&N::typ>("typ"),
        field<&N::katuzeKod>("katuzeKod"),
        field<&N::text>("text"),
        field<&N::popis>("popis"),
        field<&N::DEF_X>("DEF_X", {.decimals = 2}),
        field<&N::DEF_Y>("DEF_Y", {.decimals = 2}),
        field<&N::teleso_id>("teleso_id"),
        field<&N::teleso_cislo>("teleso_cislo"),
        field<&N::jednotka_cislo>("jednotka_cislo"),
        field<&N::cast_obce_kod>("cast_obce_kod"),
        field<&N::CisloDomovni>("CisloDomovni"),
        field<&N::vyuziti_kod>("vyuziti_kod"),
        field<&N::podil_citatel>("podil_citatel"),
        field<&N::podil_jmenovatel>("podil_jmenovatel"),
        field<&N::KmenoveCislo>("KmenoveCislo"),
        field<&N::PododdeleniCisla>("PododdeleniCisla"),
        field<&N::VymeraParcely>("VymeraParcely"),
        field<&N::ZpusobyVyuzitiPozemku>("ZpusobyVyuzitiPozemku"),
        field<&N::DruhCislovaniKod>("DruhCislovaniKod"),
        field<&N::DruhPozemkuKod>("DruhPozemkuKod"),
        field<&N::SoucastiStavba>("SoucastiStavba"),
        field<&N::IdentifikacniParcela>("IdentifikacniParcela"),
        field<&N::TypStavebnihoObjektuKod>("TypStavebnihoObjektuKod"),
        field<&N::ZpusobVyuzitiKod>("ZpusobVyuzitiKod"),
        field<&N::IsknBudovaId>("IsknBudovaId"),
        field<&N::Dokonceni>("Dokonceni"),
        field<&N::DruhKonstrukceKod>("DruhKonstrukceKod"),
        field<&N::ObestavenyProstor>("ObestavenyProstor"),
        field<&N::PocetBytu>("PocetBytu"),
        field<&N::PocetPodlazi>("PocetPodlazi"),
        field<&N::PodlahovaPlocha>("PodlahovaPlocha"),
        field<&N::ZastavenaPlocha>("ZastavenaPlocha"),
        field<&N::Ulice>("Ulice"),
        field<&N::CisloOrientacni>("CisloOrientacni"),
        field<&N::CisloOrientacniPismeno>("CisloOrientacniPismeno"),
        field<&N::Poly>("Poly"),
        inMemory<&N::PlochaJednotky>(),
        inMemory<&N::Box>(),
    };
    return table;
}

void KN_CenovyUdaj_Nemovitost::afterRead(XmlNode)
{
    Box = envelope(Poly);
    if (Box.isEmpty())
        Box = {point(), point()};
}

bool KN_CenovyUdaj_Nemovitost::hasNumberedType() const
{
    return TypStavebnihoObjektuKod == BuildingType::WithHouseNumber
           || TypStavebnihoObjektuKod == BuildingType::WithRegistrationNumber;
}

bool KN_CenovyUdaj_Nemovitost::isHouseOf(const KN_CenovyUdaj_Nemovitost &unit) const
{
    return hasBuilding() && unit.typ == Unit && ZpusobVyuzitiKod == BuildingUse::BlockOfFlats
           && IsknBudovaId == unit.IsknBudovaId;
}

// ---- texts

// " (orná půda, 1 250 m²)"; empty for a parcel that the register no longer has.
static QString landText(const KN_CenovyUdaj_Nemovitost &parcel)
{
    QStringList parts = {DRUPOZ_Table.name(parcel.DruhPozemkuKod), ZPVYPA_Table.name(parcel.ZpusobyVyuzitiPozemku)};
    if (parcel.VymeraParcely)
        parts += FormatGroupedInt64(parcel.VymeraParcely) + " m²";
    const QString text = joined(parts);
    return text.isEmpty() ? text : " (" + text + ")";
}

QString KN_CenovyUdaj_Nemovitost::FormatDescription() const
{
    const auto secondLine = [this] {
        const QString details = FormatBuildingDetails();
        return details.isEmpty() ? details : "\r\n  (" + details + ")";
    };
    switch (typ) {
    case Parcel:
        if (!SoucastiStavba)
            return "Parcela " + *text + landText(*this);
        return "Stavba " + TYPBUD_Table.shortName(TypStavebnihoObjektuKod) + unlessZero(" %1", CisloDomovni)
               + "  součástí " + *text + landText(*this) + secondLine();
    case Building: return "Stavba " + unlessZero(" %1", CisloDomovni) + secondLine();
    case Unit:
        return QString("Jednotka %1/%2 ").arg(CisloDomovni).arg(jednotka_cislo) + ZPVYJE_Table.name(vyuziti_kod)
               + "  Podíl: " + shareText() + secondLine();
    default: return {};
    }
}

QString KN_CenovyUdaj_Nemovitost::FormatBuildingDetails() const
{
    QString details = ZPVYBU_Table.name(ZpusobVyuzitiKod);
    const auto add = [&](const char *separator, const QString &part) {
        if (!part.isEmpty())
            details += details.isEmpty() ? part : separator + part;
    };
    if (Dokonceni.isSet())
        add(",  ", "Dokončení: " + dateToText(Dokonceni));
    if (DruhKonstrukceKod)
        add(",  ", "Konstr.: " + codeText(DruhKonstrukceTable, int(DruhKonstrukceKod)));
    add(",  ", unlessZero("Podlahová pl.: %1 m²", PodlahovaPlocha));
    add(",  ", unlessZero("Zastavěná pl.: %1 m²", ZastavenaPlocha));
    add(",  ", unlessZero("Podlaží: %1", PocetPodlazi));
    add(", ", unlessZero("Obestavěný prostor: %1 m³", ObestavenyProstor));
    add(", ", unlessZero("Bytů: %1", PocetBytu));
    return details;
}

QString KN_CenovyUdaj_Nemovitost::FormatAddress() const
{
    return Ulice.isEmpty() ? shortAddress() : shortAddress() + ", " + CASTOBCE_Table.name(cast_obce_kod);
}

QString KN_CenovyUdaj_Nemovitost::shortAddress() const
{
    return (Ulice.isEmpty() ? CASTOBCE_Table.name(cast_obce_kod) : *Ulice) + (CisloDomovni ? " " : "") + houseNumbers();
}

QString KN_CenovyUdaj_Nemovitost::houseNumbers() const
{
    return unlessZero("%1", CisloDomovni) + unlessZero("/%1", CisloOrientacni) + *CisloOrientacniPismeno;
}

QString KN_CenovyUdaj_Nemovitost::shareText() const
{
    return QString::number(podil_citatel) + '/' + QString::number(podil_jmenovatel);
}
