#include "server/bank/datacheck.h"

#include "chapters/photoalbum.h"
#include "datacard/store/cardlists.h"
#include "server/bank/source.h"
#include "server/bank/valuer.h"
#include "valuation/head.h"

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

static QStringList missingOf(std::initializer_list<std::pair<bool, const char *>> needed)
{
    QStringList missing;
    for (const auto &[isThere, what] : needed)
        if (!isThere)
            missing += what;
    return missing;
}

QStringList missingOfValuer(const ReportAuthor &author)
{
    return missingOf({
        {!author.atBank.ID->trimmed().isEmpty(), "identifikátor odhadce u banky (Úvod - Nastavení bank)"},
        {!valuerAtBank(author).surname.trimmed().isEmpty(),
         "příjmení odhadce (Úvod - Nastavení bank, nebo Úvod - Ostatní nastavení - Zpracovatel)"},
    });
}

QStringList missingForExport(const PosudekData &valuation, const ReportAuthor &author)
{
    FotoDoc photos;
    const QString photoList = PhotoPlace::introduction(valuation.folders.foto).listPath();
    return missingOfValuer(author)
           + missingOf({
               {valuation.head->cislo1 != 0, "číslo ocenění (zavřete ho a v seznamu přejmenujte)"},
               {valuation.sheets->GetMainNemId() != 0, "hlavní nemovitost (vyberte ji v seznamu nemovitostí)"},
               {valuation.bankaCS->PredmetKod != 0, "předmět ocenění podle klasifikace banky (v tomto dialogu)"},
               {loadOwnFile(photos, photoList) != FileForeign,
                "úvodní fotografie, jejich seznam nelze přečíst (Údaje - Úvodní foto)"},
           });
}

UnnamedInExport unnamedInExport(const PosudekData &valuation)
{
    UnnamedInExport unnamed;
    for (const auto &sheet : valuation.sheets->items)
        sheet->forEachValued([&](PropertyKind kind, auto &property) {
            if (!isInBankDocument(*sheet))
                unnamed.onNoSheet += FormatNemText(&property);
            else if (kind == PropertyKind::OldParcel)
                unnamed.oldParcels += FormatNemText(&property);
        });
    return unnamed;
}
