#include "views/datacard/tabcontrols.h"

#include "datacard/progress.h"
#include "foundation/unitprice.h"
#include "foundation/user.h"
#include "toolkit/forms/menu.h"
#include "valuation/comparables.h"
#include "views/datacard/coefficientnames.h"

// ---- rows of areas and rents

bool isMeasured(const AreaRow &row)
{
    return row.kategorie_jednotka == AreaUnit::SquareMetres;
}

bool isCounted(const AreaRow &row)
{
    return row.kategorie_jednotka == AreaUnit::Pieces;
}

ComboItems storeyItems(const std::vector<ComboPodlaziItem> &storeys)
{
    ComboItems items = {ComboItem{0, {}}};
    for (const ComboPodlaziItem &storey : storeys)
        items.append({storey.code, storey.text});
    return items;
}

void chooseCategory(CardTab &tab, AreaRow &row, const CellClick &where)
{
    const auto id = chooseAtCell(categoryMenuOf(tab.card()), where);
    if (const auto chosen = id ? chosenCategory(*id, ownCategoryOf(tab.card())) : std::nullopt) {
        row.setCategory(*chosen);
        tab.changed();
    }
}

void showMissingCategory(Cell &cell)
{
    cell = QString("! nezadaná kategorie !");
    cell.icons = {look::icon("dialog-warning")};
    cell.ground = look::Colour::RedMark;
}

std::optional<quint32> storeyOfNewRow(const DKartaBase &card, const QString &caption)
{
    const CardStoreys storeys = storeysOf(card);
    if (!storeys.areMissing)
        return storeys.usual;
    user::error(QString("Nastavte počty podlaží.\r\n\r\n")
                    + (card.as<DKartaStavba>() ? "Zadávají se na záložce Prostor / Nákladová (Počet NP)."
                                               : "Zadávají se na záložce Informace (Podlaží bytu a Počet NP domu)."),
                caption);
    return {};
}

std::optional<qint64> chooseAtCell(const MenuList &menu, const CellClick &where)
{
    constexpr int behindIcon = 20;
    return ChoiceMenu().add(menu).choose(where.place.bottomLeft() + QPoint(behindIcon, 1));
}

// ---- the current price of an unfinished building

void showProgressProblem(FormItem &warning, const DKartaBase &card)
{
    const QString problem = progressProblem(card);
    warning.setVisible(!problem.isEmpty());
    if (warning.isVisible())
        warning.setText(problem);
}

// ---- the coefficients

void addCoefficients(CardTab &tab, const std::array<FieldRef, 3> &switches, const QString &moreInfo)
{
    Form &form = tab.form;
    form.check(coefficientIds[0], "K1", switches[0])
        .info("Koeficienty upravují jednotkovou cenu z analýzy.\r\nNázvy koeficientů jsou společné pro porovnávací i "
              "výnosovou metodu (jedné karty).\r\nKaždá metoda ale může použít jiné koeficienty (obvykle budou "
              "stejné).\r\n\r\nNázvy se mění pod ikonou ozubeného kola.\r\n\r\nVýchozí názvy koeficientů pro všechny "
              "nové datové karty lze nastavit na záložce metodika."
              + moreInfo);
    form.check(coefficientIds[1], "K2", switches[1]).beside();
    form.check(coefficientIds[2], "K3", switches[2]).beside();
    const auto rename = [&tab] {
        KXNamesDlg dialog([&tab] { return &tab.card().CenyRekap; }, &tab);
        dialog.exec();
        if (dialog.hasChanged())
            tab.changed();
    };
    form.button(1272, {}, "configure", rename).tip("Koeficienty\n\nUpravit názvy (význam) koeficientů K1-K3.").beside();
}

void showCoefficientNames(CardTab &tab)
{
    const DKarta_Ceny &ceny = tab.card().CenyRekap;
    const std::array<QString, 3> names = {ceny.K1, ceny.K2, ceny.K3};
    for (std::size_t k = 0; k < names.size(); ++k) {
        const QString name = names[k].isEmpty() ? QString() : " - " + names[k];
        tab.form[coefficientIds[k]].setText('K' + QString::number(k + 1) + name);
    }
}

// ---- locked prices

static constexpr char freeIcon[] = "document-edit";

FormItem &addPriceLock(Form &form, int id, std::function<void()> pressed)
{
    return form.button(id, "Ceny z analýzy", lockedIcon, std::move(pressed))
        .tip("Uzamčení jednotkových cen podle analýzy\n\nOdemkne / zamkne ceny podle analýzy.\r\n\r\nPokud jsou ceny "
             "zamčené tak se přebírají z analýzy a tady je nelze zadávat.\r\nCeny pro kategorie ploch, které analýza "
             "nezahrnuje lze zadat i při uzamčení.\r\n(pokud analýzu doděláte později, tak se přebere cena z "
             "analýzy)\r\n\r\nOdemčené jednotkové ceny se zadávají v této tabulce a jakákoli změna analýzy je "
             "neovlivní.\r\nVhodné je to pak zdůvodnit v komentáři.");
}

void showPriceLock(FormItem &button, bool isLocked, const QString &lockedText)
{
    const QString text = isLocked ? lockedText : "Odemčené ceny";
    if (button.text() != text)
        button.icon(isLocked ? lockedIcon : freeIcon).setText(text);
}

QString replacedPrice(const QString &category, double price, std::optional<double> ofAnalysis)
{
    if (price == 0 || !ofAnalysis || *ofAnalysis == price)
        return {};
    return QString("%1: %2 Kč, podle analýzy %3 Kč")
        .arg(category, FormatUnitPrice(price), FormatUnitPrice(*ofAnalysis));
}

QStringList replacedPrices(const std::vector<DKarta_Vymera_Cena> &prices, const AnalyzaVyhodnoceni &analysis)
{
    QStringList replaced;
    for (const DKarta_Vymera_Cena &price : prices)
        replaced +=
            replacedPrice(GetKategorieText(price.kategorie), price.jcena, analysis.chosenPrice(price.kategorie));
    return replaced;
}

bool confirmPriceLock(bool isLocked, QStringList replaced, bool hasComment)
{
    QString question =
        isLocked ? "Odemknout zadávání jednotkových cen nezávisle na analýze ?\r\n\r\nOdemčené jednotkové ceny se "
                   "zadávají v této tabulce a jakákoli změna analýzy je neovlivní."
                 : "Zamknout zadávání jednotkových cen podle analýzy ?\r\n\r\nJednotkové ceny se přebírají z analýzy a "
                   "tady je nelze zadávat.\r\nCeny pro kategorie ploch, které analýza nezahrnuje lze zadat i při "
                   "uzamčení.\r\n(pokud analýzu doděláte později, tak se přebere cena z analýzy)";
    if (isLocked && hasComment)
        question += "\r\nVhodné je to pak zdůvodnit v komentáři.";
    replaced.removeAll(QString());
    if (isLocked || replaced.isEmpty())
        return user::confirm(question, "Zámek jednotkových cen");
    question += "\r\n\r\nZadané ceny se nahradí:\r\n" + replaced.join("\r\n");
    return user::confirmCautiously(question, "Zámek jednotkových cen");
}

void showEnteredOrLocked(Cell &cell, bool isLocked)
{
    cell.editable = !isLocked;
    cell.icons = {look::icon(isLocked ? lockedIcon : freeIcon)};
    if (cell.isEmpty())
        cell.ground = look::Colour::RedMark;
}

void showUnitPrice(Cell &cell, bool isLocked, bool isLost)
{
    showEnteredOrLocked(cell, isLocked);
    if (isLost)
        cell.ground = look::Colour::RedMark;
    cell.decimals = decimalsOfUnitPrice(cell.value.toDouble());
    cell.bold = true;
}

QString lostPriceText(bool isLost)
{
    return isLost ? "Analýza už pro tuto kategorii cenu nemá. Platí poslední známá, dokud ji nezadáte sami." : "";
}
