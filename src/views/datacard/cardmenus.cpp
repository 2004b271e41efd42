#include "views/datacard/cardmenus.h"

#include "datacard/store/allcards.h"
#include "datacard/store/cardchanges.h"
#include "datacard/store/cardcommands.h"
#include "foundation/notices.h"
#include "reports/property/propertywriter.h"
#include "toolkit/forms/menu.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "views/datacard/cardtab.h"
#include "views/datacard/copyquestion.h"
#include "views/datacard/recapgrid.h"
#include "views/reports/writeandopen.h"

QString iconOfState(DKarta_Ceny::State state)
{
    switch (state) {
    case DKarta_Ceny::FutureState: return "state-future";
    case DKarta_Ceny::BothStates: return "state-both";
    default: return "state-current";
    }
}

static bool hasFutureCard(const CardKey &key)
{
    return g_DKarty.find(key.inState(true));
}

static void tellOfNewCards(const CardKey &key)
{
    if (lacksCentralSettings(g_DKarty, g_Posudek.metodika->VynosNaklady))
        notices::post(Notice::CardsRecalculate);
    notices::post(Notice::PropertyListChanged);
    notices::post(Notice::ValuesChanged, {.onlyOf = key.IdKN});
}

static void openCardsOf(const CardKey &key)
{
    if (const auto found = g_Posudek.sheets->FindNemByIdKN(key.KU, key.IdKN))
        notices::post(Notice::OpenDataCard, {.property = found->sheet->key(found->property)});
}

static void deleteCard(CardTab &tab)
{
    if (!user::confirmCautiously(deleteQuestion(tab.card()), "Vymazat datovou kartu", user::Icon::Error)
        || !g_DKarty.Delete(tab.card().GetKind(), tab.key))
        return;
    tellOfNewCards(tab.key);
    emit tab.cardChanged();
}

static void changeState(CardTab &tab, const StateChoice &choice)
{
    if (!user::confirm(choice.question, "Budoucí stav", choice.icon))
        return;
    if (choice.state == DKarta_Ceny::FutureState)
        CreateFutureCard(g_DKarty, g_Posudek, tab.card(), choice.futureKind);
    else {
        tab.card().CenyRekap.SB_stav = choice.state;
        tab.changed();
    }
    tellOfNewCards(tab.key);
    openCardsOf(tab.key);
}

void chooseState(CardTab &tab, QWidget *button)
{
    const bool mayAddFuture = g_Posudek.metodika->CenaSB && !hasFutureCard(tab.key);
    const std::vector<StateChoice> choices = stateChoices(tab.card(), mayAddFuture);
    ChoiceMenu menu;
    qint64 place = 0;
    for (const StateChoice &choice : choices) {
        menu.add(place++, choice.text, iconOfState(choice.state));
        if (choice.state == DKarta_Ceny::BothStates)
            menu.line();
    }
    constexpr qint64 deleting = -1;
    menu.line().add(deleting, "VYMAZAT datovou kartu !!!", "edit-delete");
    const auto chosen = menu.choose(button, ChoiceMenu::Below);
    if (chosen == deleting)
        deleteCard(tab);
    else if (chosen)
        changeState(tab, choices[std::size_t(*chosen)]);
}

void chooseKind(CardTab &tab, QWidget *button)
{
    const auto choice = kindChoice(tab.card(), *g_Posudek.sheets);
    if (!choice)
        return;
    const bool isRecorded = choice->facts.type != CardType::None;
    const CardKind kind = isRecorded ? kindOf(choice->facts.type) : CardKind::Building;
    const QString caption = kind == tab.card().GetKind() ? "Převzít stavbu z katastru"
                            : kind == CardKind::Building ? "Změnit na DK STAVBA"
                                                         : "Změnit druh datové karty";
    if (!ChoiceMenu().add(1, choice->text, iconOfKind(kind)).choose(button, ChoiceMenu::Below)
        || !user::confirmCautiously(choice->question, caption, user::Icon::Warning))
        return;
    const bool isChanged = isRecorded ? changeToRecordedKind(g_DKarty, g_Posudek, tab.card(), choice->facts) != nullptr
                                      : ChangeParcelaToStavba(g_DKarty, g_Posudek, tab.card()) != nullptr;
    if (!isChanged)
        return;
    tellOfNewCards(tab.key);
    openCardsOf(tab.key);
    emit tab.cardChanged();
}

std::optional<CardKey> chooseOtherCard(const CardTab &tab, QWidget *button)
{
    const std::vector<OtherCard> others = otherCards(g_DKarty, tab.card());
    ChoiceMenu menu;
    qint64 place = 0;
    for (const OtherCard &other : others)
        menu.add(place++, other.text);
    const auto chosen = menu.choose(button, ChoiceMenu::Below);
    return chosen ? std::optional(others[std::size_t(*chosen)].key) : std::nullopt;
}

void chooseCardToCopy(CardTab &tab, QWidget *button)
{
    const auto chosen = chooseOtherCard(tab, button);
    const auto find = [kind = tab.card().GetKind()](const CardKey &key) { return g_DKarty.find(kind, key); };
    if (!chosen || !find(*chosen))
        return;
    std::vector<CopyTarget> further = copyTargets(g_DKarty, tab.card(), *find(*chosen), g_Posudek);
    if (!confirmCopy(tab.card(), *find(*chosen), further) || !find(*chosen)
        || !copyCardData(tab.card(), *find(*chosen), g_Posudek, hasFutureCard(tab.key)))
        return;
    std::erase_if(further, [&](const CopyTarget &target) { return !target.isChosen || !find(target.key); });
    for (const CopyTarget &target : further) {
        DKartaBase &card = *find(target.key);
        if (auto *unit = card.as<DKartaJednotka>())
            unit->Jednotka_Popis.podlaziKod = target.storey; // which the copy leaves alone
        copyCardData(card, *find(*chosen), g_Posudek, hasFutureCard(target.key));
    }
    tab.changed();
    tellOfNewCards(tab.key);
    if (further.empty())
        return;
    notices::post(Notice::ValuesChanged);
    notices::post(Notice::CardsChanged, {.upToDate = tab.key.IdKN});
    g_DKarty.saveSoon();
}

void printForChecking(const CardTab &tab)
{
    struct CheckPrint {
        CardKind kind;
        const char *ofWhat, *file;
    };
    static constexpr CheckPrint prints[] = {{CardKind::Building, " Stavby", "Stavba"},
                                            {CardKind::Parcel, " Parcely", "Parcela"},
                                            {CardKind::Unit, " Jednotky", "Jednotka"},
                                            {CardKind::BuildingRight, " Práva stavby", "PravoStavby"}};
    const CheckPrint &print = *std::ranges::find(prints, tab.card().GetKind(), &CheckPrint::kind);
    if (!confirmCheckPrint(print.ofWhat, QString("Kontrolní výpis") + print.ofWhat))
        return;
    writeAndOpen({.path = g_Posudek.folders.work + '/' + print.file + ".docx",
                  .write = [key = tab.key](Report &report) { writeCardChapter(report, g_Posudek, g_DKarty, key); },
                  .header = checkPrintHeader},
                 "Výpis přehledu do Wordu");
}
