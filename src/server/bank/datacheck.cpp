#include "server/bank/datacheck.h"

#include "datacard/cardlists.h"

static QString problemOf(const DKarta_PENB &certificate)
{
    constexpr quint32 firstWithClasses = 3;
    if (certificate.VyhlaskaKod == 0)
        return "PENB není vyplněn";
    if (certificate.VyhlaskaKod < firstWithClasses)
        return {};
    if (certificate.NeobnovitelnaKod == 0)
        return "není zadána klasifikační třída";
    if (!certificate.hasOneClass() && certificate.CelkovaKod == 0)
        return "není zadána klasifikační třída (celková energie)";
    return {};
}

// What follows the property's name.
static QString problemOf(const DKartaBase *card)
{
    if (!card)
        return "nemá založenou datovou kartu";
    return card->visit([](const auto &own) -> QString {
        if constexpr (requires { own.PENB; })
            if (const QString problem = problemOf(own.PENB); !problem.isEmpty())
                return "PENB: " + problem;
        return {};
    });
}

QString problemsForBank(const LoadedSheets &sheets, const CardLists &cards)
{
    QStringList problems;
    sheets.ForEachSubjectItem([&](const LV_Item &sheet, PropertyKind, auto &property) {
        const QString problem = problemOf(cards.find({sheet.KU_Kod, property.IdKN}));
        if (!problem.isEmpty())
            problems += FormatNemText(&property) + "  " + problem;
    });
    return problems.join("\r\n");
}
