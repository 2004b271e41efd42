#include "reports/solar/solartexts.h"

#include "portfolio/solar/clientfile.h"
#include "portfolio/solar/summary.h"
#include "reports/sections/sheetblocks.h"
#include "valuation/head.h"
#include "valuation/open/registermatch.h"

#include <QRegularExpression>

QStringList clientNames(const Solar_DORN &client)
{
    // The client's database often has a number behind the name, and doesn't tell a company's from a person's.
    static const QRegularExpression number(R"([\s,(-]*\b\d{6}\s?/?\s?\d{1,4}\b\)?)");
    QStringList names;
    for (const QString &name : client.KLIENT_NAZEV)
        names += withoutBirthNumbers(name).remove(number).simplified();
    names.removeAll(QString());
    names.removeDuplicates();
    return names;
}

QStringList ownerNames(const KN_LV_Ex &sheet)
{
    QStringList names;
    for (const KN_Vlastnik &owner : sheet.Vlastnici)
        if (owner.owns())
            names += owner.FormatText(KN_OsobaBase::CompanyId, false).simplified();
    return names;
}

QString addressLine(const Solar_Nem &record, const CUZK_RUIAN_Stavba &building)
{
    static const QRegularExpression lineEnd("[\r\n]+");
    return joined(addressOf(record.KU, building).FormatAddress().split(lineEnd));
}

bool hasCalculation(const Solar_Nem &record, const SolarVypocet &summary)
{
    return !record.isRejected() && summary.panels > 0;
}
