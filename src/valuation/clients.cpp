#include "valuation/clients.h"

#include "foundation/joined.h"

std::span<const Field> AresSubjekt::fields()
{
    static constexpr Field table[] = {
        field<&AresSubjekt::ICO>("ICO"),
        field<&AresSubjekt::spolecnost>("spolecnost"),
        field<&AresSubjekt::jmeno>("jmeno"),
        field<&AresSubjekt::prijmeni>("prijmeni"),
        field<&AresSubjekt::titulPredJmenem>("titulPredJmenem"),
        field<&AresSubjekt::titulZaJmenem>("titulZaJmenem"),
        field<&AresSubjekt::DIC>("DIC"),
        field<&AresSubjekt::pravniForma>("pravniForma"),
        field<&AresSubjekt::primarniZdroj>("primarniZdroj"),
        field<&AresSubjekt::pravni_osoba>("pravni_osoba"),
        field<&AresSubjekt::kodStatu>("kodStatu"),
        field<&AresSubjekt::nazevStatu>("nazevStatu"),
        field<&AresSubjekt::kodKraje>("kodKraje"),
        field<&AresSubjekt::nazevKraje>("nazevKraje"),
        field<&AresSubjekt::kodObce>("kodObce"),
        field<&AresSubjekt::nazevObce>("nazevObce"),
        field<&AresSubjekt::kodMestskehoObvodu>("kodMestskehoObvodu"),
        field<&AresSubjekt::nazevMestskehoObvodu>("nazevMestskehoObvodu"),
        field<&AresSubjekt::kodCastiObce>("kodCastiObce"),
        field<&AresSubjekt::nazevCastiObce>("nazevCastiObce"),
        field<&AresSubjekt::kodUlice>("kodUlice"),
        field<&AresSubjekt::nazevUlice>("nazevUlice"),
        field<&AresSubjekt::cisloDomovni>("cisloDomovni"),
        field<&AresSubjekt::cisloOrientacni>("cisloOrientacni"),
        field<&AresSubjekt::cisloOrientacniPismeno>("cisloOrientacniPismeno"),
        field<&AresSubjekt::typCisloDomovni>("typCisloDomovni"),
        field<&AresSubjekt::kodAdresnihoMista>("kodAdresnihoMista"),
        field<&AresSubjekt::psc>("psc"),
    };
    return table;
}

QString AresSubjekt::FormatName() const
{
    if (jmeno.isEmpty() && prijmeni.isEmpty())
        return spolecnost;
    return joined({titulPredJmenem, prijmeni, jmeno, titulZaJmenem}, " ");
}

static QString formatAddress(const AresSubjekt &seat, const QString &separator)
{
    const bool inStreet = !seat.nazevUlice.isEmpty();
    const QString part = seat.nazevCastiObce == seat.nazevObce ? QString() : *seat.nazevCastiObce;
    const QString place = inStreet ? *seat.nazevUlice : part;

    QString number;
    if (seat.typCisloDomovni == 2) {
        number = QString("č. ev. %1").arg(seat.cisloDomovni);
    } else if (seat.cisloDomovni != 0) {
        number = (place.isEmpty() ? "č.p. " : "") + QString::number(seat.cisloDomovni);
        if (seat.cisloOrientacni != 0)
            number += '/' + QString::number(seat.cisloOrientacni);
        number += seat.cisloOrientacniPismeno;
    }
    const bool hasDistrict = inStreet && !seat.nazevMestskehoObvodu.isEmpty();
    const QString town = joined({seat.psc != 0 ? QString::number(seat.psc) : QString(),
                                 hasDistrict ? seat.nazevMestskehoObvodu : seat.nazevObce},
                                " ");
    return joined({joined({place, number}, " "), inStreet ? part : QString(), town}, separator);
}

QString AresSubjekt::FormatAddressLine() const
{
    return formatAddress(*this, ", ");
}

QString AresSubjekt::FormatAddressLines() const
{
    return formatAddress(*this, "\r\n");
}

QString AresSubjekt::FormatNameAndAddress(const QString &extra, bool oneLineAddress) const
{
    const QString company = spolecnost.isEmpty() ? QString() : joined({spolecnost, extra}, "  ");
    return joined({company, joined({jmeno, prijmeni}, " "), formatAddress(*this, oneLineAddress ? ", " : "\r\n")},
                  "\r\n");
}

// ---- clients

std::span<const Field> Objednatel::fields()
{
    static constexpr Field table[] = {
        inherits<Objednatel, AresSubjekt>(),
        field<&Objednatel::telefon>("telefon"),
        field<&Objednatel::email>("email"),
        field<&Objednatel::spolecnost>("Spolecnost", {.use = FieldForm::Older}),
        field<&Objednatel::jmeno>("Jmeno", {.use = FieldForm::Older}),
        field<&Objednatel::prijmeni>("Prijmeni", {.use = FieldForm::Older}),
        field<&Objednatel::nazevUlice>("Ulice", {.use = FieldForm::Older}),
        field<&Objednatel::typCisloDomovni>("Typ_cp_ce", {.use = FieldForm::Older}),
        field<&Objednatel::cisloDomovni>("cp_ce", {.use = FieldForm::Older}),
        field<&Objednatel::cisloOrientacni>("cor", {.use = FieldForm::Older}),
        field<&Objednatel::nazevCastiObce>("castobce", {.use = FieldForm::Older}),
        field<&Objednatel::nazevObce>("obec", {.use = FieldForm::Older}),
        field<&Objednatel::psc>("PSC", {.use = FieldForm::Older}),
        field<&Objednatel::nazevStatu>("stat", {.use = FieldForm::Older}),
    };
    return table;
}

QString Objednatel::FormatText() const
{
    if (spolecnost.isEmpty() && prijmeni.isEmpty())
        return {};
    return joined({spolecnost, prijmeni.isEmpty() ? QString() : FormatName(), FormatAddressLines()}, "\r\n");
}
