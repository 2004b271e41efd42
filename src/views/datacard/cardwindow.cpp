#include "views/datacard/cardwindow.h"

#include "foundation/notices.h"
#include "valuation/open/openvaluation.h"
#include "views/datacard/cardtab.h"
#include "views/datacard/recapgrid.h"

#include <QScopedValueRollback>
#include <QShortcut>
#include <QToolButton>

// The information boxes show where a tab has room for them, until the user says what he wants for all cards.
static std::optional<bool> wantsHelp;

QString View_DKarta_Tabs::documentKey(const CardKey &key)
{
    return QString("%1 %2 %3").arg(key.KU).arg(key.IdKN).arg(int(key.future));
}

CardKey View_DKarta_Tabs::cardKey(const QString &documentKey)
{
    const auto number = [&](int place) { return documentKey.section(' ', place, place).toULongLong(); };
    return {quint32(number(0)), number(1), number(2) != 0};
}

View_DKarta_Tabs::View_DKarta_Tabs(const CardKey &key)
    : key(key)
    , cardKind(g_DKarty.GetCardKind(key))
{
    card()->SyncWithOceneni(g_Posudek);
    setWindowIcon(look::icon(iconOfKind(cardKind)));
    addHelpSwitch();
    addTabs();
    showFrame();
    connect(this, &TabView::pageChanged, this, [this] {
        if (!isInFront) // otherwise the tab was activated, and has done so
            currentTab()->refresh();
        showFrame();
        showHelp();
        selectProperty();
    });
}

void View_DKarta_Tabs::addHelpSwitch()
{
    helpSwitch = new QToolButton;
    helpSwitch->setIcon(look::icon("help"));
    helpSwitch->setToolTip("Nápověda k záložce (F1)");
    helpSwitch->setAccessibleName("Nápověda");
    helpSwitch->setCheckable(true);
    helpSwitch->setAutoRaise(true);
    helpSwitch->setFocusPolicy(Qt::NoFocus);
    setCornerWidget(helpSwitch);
    connect(helpSwitch, &QToolButton::clicked, this, [this](bool on) {
        wantsHelp = on;
        showHelp();
    });
    auto *shortcut = new QShortcut(Qt::Key_F1, this, helpSwitch, &QToolButton::click);
    shortcut->setContext(Qt::WidgetWithChildrenShortcut);
}

void View_DKarta_Tabs::addTabs()
{
    for (const TabRule &rule : tabRules()) {
        if (rule.kind != cardKind)
            continue;
        tabs.push_back(&rule);
        addPage(int(rule.id), rule.title, rule.icon, [this, &rule] {
            CardTab *tab = rule.create(key, placeOf(int(rule.id)));
            connect(tab, &CardTab::cardChanged, this, [this] { showFrame(); });
            return tab;
        });
    }
}

DKartaBase *View_DKarta_Tabs::card() const
{
    return g_DKarty.find(cardKind, key);
}

CardTab *View_DKarta_Tabs::currentTab() const
{
    return static_cast<CardTab *>(view(currentPage()));
}

// ---- following the card

static bool isNeeded(const TabRule &tab, const DKartaBase &card)
{
    return !tab.applies || tab.applies(card);
}

// The title and the tabs. The one that the user works in doesn't vanish under his hands.
void View_DKarta_Tabs::showFrame()
{
    const DKartaBase *shown = card();
    if (!shown)
        return emit cardGone();
    const DKarta_Ceny &ceny = shown->CenyRekap;
    const QString states = QString(ceny.hasCurrentState() ? "S" : "") + (ceny.hasFutureState() ? "B" : "");
    setWindowTitle(states + ": " + *shown->Nazev);
    for (const TabRule *tab : tabs) {
        const int id = int(tab->id);
        const bool isShown = isNeeded(*tab, *shown) || id == currentPage();
        if (isShown != isPageVisible(id))
            setPageVisible(id, isShown);
    }
}

void View_DKarta_Tabs::showHelp()
{
    CardTab *tab = currentTab();
    helpSwitch->setEnabled(tab && tab->hasHelp());
    helpSwitch->setChecked(helpSwitch->isEnabled() && wantsHelp.value_or(width() >= tab->roomForHelp()));
    if (tab)
        tab->setHelpVisible(helpSwitch->isChecked());
}

void View_DKarta_Tabs::refresh()
{
    const QScopedValueRollback quiet(isRefreshing, true);
    leaveVanishedTab();
    showFrame();
    if (CardTab *tab = currentTab(); tab && card())
        tab->refresh();
}

void View_DKarta_Tabs::leaveVanishedTab()
{
    const auto current = std::ranges::find(tabs, TabId(currentPage()), &TabRule::id);
    if (card() && !isNeeded(**current, *card()) && takeOverInput(this))
        showPage(int(TabId::Information));
}

// ---- coming and going

void View_DKarta_Tabs::OnActivateView(bool active)
{
    isInFront = active;
    TabView::OnActivateView(active);
    selectProperty();
}

// Windows that come to the front only for a moment, while others close, select nothing.
void View_DKarta_Tabs::selectProperty()
{
    const auto select = [this] {
        const auto found = isInFront ? g_Posudek.sheets->FindNemByIdKN(key.KU, key.IdKN) : std::nullopt;
        if (found)
            notices::send(Notice::SelectedCard, {.property = found->sheet->key(found->property)});
    };
    if (isInFront && !isRefreshing)
        QMetaObject::invokeMethod(this, select, Qt::QueuedConnection);
}

// Saves once, so that a failure is told once.
void View_DKarta_Tabs::closeEvent(QCloseEvent *event)
{
    TabView::closeEvent(event);
    if (isInFront)
        OnActivateView(false);
    else if (DKartaBase *closed = card())
        g_DKarty.Save(*closed);
}

void View_DKarta_Tabs::resizeEvent(QResizeEvent *event)
{
    TabView::resizeEvent(event);
    showHelp();
}
