#include "toolkit/frame/documents.h"

#include "toolkit/forms/activatedview.h"
#include "toolkit/forms/openinput.h"
#include "toolkit/frame/documentarea.h"
#include "toolkit/frame/documentview.h"
#include "toolkit/frame/framewindow.h"
#include "toolkit/frame/openingkey.h"
#include "toolkit/frame/refresher.h"
#include "toolkit/frame/tabgroup.h"
#include "toolkit/frame/tornwindow.h"
#include "toolkit/look/look.h"

#include <QApplication>
#include <QEvent>
#include <QMenu>

#include <ranges>

static TabGroup *groupOf(const QWidget *view)
{
    for (QWidget *parent = view->parentWidget(); parent; parent = parent->parentWidget())
        if (auto *group = qobject_cast<TabGroup *>(parent))
            return group;
    return nullptr;
}

static FrameWindow *windowOf(const QWidget *view)
{
    return qobject_cast<FrameWindow *>(view->window());
}

static void refreshView(QWidget *view)
{
    if (auto *document = dynamic_cast<DocumentView *>(view))
        document->refresh();
}

Documents::Documents(Commands &commands)
    : programCommands(commands)
    , openingKey(std::make_unique<OpeningKey>())
{
}

Documents::~Documents()
{
    qDeleteAll(QList(windows));
}

void Documents::add(ViewKind kind)
{
    const QString name = kind.name;
    notices::receive(kind.refreshOn, this, [this, name] {
        for (QWidget *view : views(name))
            refresh(view);
    });
    kinds.insert_or_assign(name, std::move(kind));
}

QStringList Documents::allKinds() const
{
    const auto names = std::views::keys(kinds);
    return {names.begin(), names.end()};
}

// ---- finding

const Documents::Document *Documents::document(const QWidget *view) const
{
    for (const Document &document : documents)
        if (document.view == view)
            return &document;
    return nullptr;
}

QWidget *Documents::find(const QString &kind, const QString &key) const
{
    for (const Document &document : documents)
        if (document.kind == kind && document.key == key)
            return document.view;
    return nullptr;
}

QList<QWidget *> Documents::views(const QString &kind) const
{
    QList<QWidget *> views;
    for (const Document &document : documents)
        if (kind.isEmpty() || document.kind == kind)
            views += document.view;
    return views;
}

QList<QWidget *> Documents::recentViews() const
{
    std::vector<Document> sorted = documents;
    std::ranges::stable_sort(sorted, std::greater(), &Document::lastUse);
    QList<QWidget *> views;
    for (const Document &document : sorted)
        views += document.view;
    return views;
}

QWidget *Documents::active() const
{
    if (activeWindow && activeWindow->activeView())
        return activeWindow->activeView();
    for (const FrameWindow *window : windows)
        if (window->activeView())
            return window->activeView();
    return nullptr;
}

void Documents::checkActive(FrameWindow *activated)
{
    if (activated)
        activeWindow = activated;
    QWidget *view = active();
    const QPointer<QWidget> before = std::exchange(toldActive, view);
    if (before == view)
        return;
    for (Document &document : documents)
        if (document.view == view)
            document.lastUse = ++uses;
    keepInput(); // the view that is left may save
    if (auto *left = dynamic_cast<ActivatedView *>(before.data()))
        left->OnActivateView(false);
    if (auto *entered = dynamic_cast<ActivatedView *>(view))
        entered->OnActivateView(true);
}

// ---- opening

QWidget *Documents::open(const QString &kind, const QString &key)
{
    if (QWidget *view = find(kind, key)) {
        document(view)->refresher->refreshNow();
        activate(view);
        return view;
    }
    const auto found = kinds.find(kind);
    if (found == kinds.end())
        return nullptr;
    const int maximum = found->second.maximum;
    QWidget *view = create(found->second, key);
    if (!view)
        return nullptr;
    TabGroup &group = groupForNew(kind);
    if (const auto open = views(kind); maximum > 0 && open.size() >= maximum)
        close(open.first());
    documents.push_back({view, kind, key, new Refresher(*view, [view] { refreshView(view); })});
    openingKey->opens(view); // before its group gives it the keyboard
    group.add(view);
    activate(view);
    return view;
}

QWidget *Documents::create(const ViewKind &kind, const QString &key)
{
    QWidget *view = kind.create(key);
    if (!view)
        return nullptr;
    if (view->windowTitle().isEmpty())
        view->setWindowTitle(kind.title);
    if (!view->testAttribute(Qt::WA_SetWindowIcon)) // otherwise it has that of the program
        view->setWindowIcon(look::icon(kind.icon));
    view->setAttribute(Qt::WA_DeleteOnClose);
    view->installEventFilter(this);
    return view;
}

TabGroup &Documents::groupForNew(const QString &kind) const
{
    const auto open = views(kind);
    return open.isEmpty() ? mainWindow()->area().activeGroup() : *groupOf(open.last());
}

void Documents::refresh(QWidget *view)
{
    if (const Document *open = view ? document(view) : nullptr)
        open->refresher->request();
}

void Documents::activate(QWidget *view)
{
    TabGroup *group = groupOf(view);
    FrameWindow *window = windowOf(view);
    if (!group || !window)
        return;
    openingKey->opens(view);
    if (window->isMinimized())
        window->showNormal();
    window->activateWindow();
    window->raise();
    group->setCurrent(view);
    window->area().setActiveGroup(*group);
    window->area().focusView(view);
    window->setActiveView(view);
    checkActive(window);
}

// ---- closing

bool Documents::close(QWidget *view)
{
    const bool hadKeyboard = view->isAncestorOf(QApplication::focusWidget());
    if (!takeOverInput(view) || !view->close())
        return false;
    remove(view);
    if (QWidget *next = active(); next && hadKeyboard)
        windowOf(next)->area().focusView(next);
    return true;
}

bool Documents::closeAll()
{
    QList<QWidget *> open = views();
    // Those behind other tabs first: none of them comes forward, and refreshes, only to be closed next.
    std::stable_partition(open.begin(), open.end(), [](const QWidget *view) { return !view->isVisible(); });
    return std::all_of(open.begin(), open.end(), [this](QWidget *view) { return close(view); });
}

void Documents::remove(QWidget *view)
{
    if (!document(view))
        return;
    std::erase_if(documents, [view](const Document &document) { return document.view == view; });
    view->removeEventFilter(this);
    TabGroup *group = groupOf(view);
    if (!group)
        return;
    // The user returns to where he came from, not to the neighbour.
    const auto isBeside = [group](const QWidget *other) { return groupOf(other) == group; };
    const QList<QWidget *> recent = recentViews();
    if (const auto last = std::ranges::find_if(recent, isBeside); group->current() == view && last != recent.end())
        group->setCurrent(*last);
    group->take(view);
}

// A view may also close itself.
bool Documents::eventFilter(QObject *object, QEvent *event)
{
    if (event->type() == QEvent::DeferredDelete)
        remove(static_cast<QWidget *>(object));
    return false;
}

// ---- windows

void Documents::addWindow(FrameWindow *window)
{
    windows += window;
}

void Documents::removeWindow(FrameWindow *window)
{
    windows.removeOne(window);
    if (activeWindow == window)
        activeWindow = nullptr;
    checkActive();
}

void Documents::move(QWidget *view, TabGroup &group)
{
    TabGroup *from = groupOf(view);
    if (from == &group)
        return;
    if (from)
        from->take(view);
    group.add(view);
    activate(view);
}

FrameWindow *Documents::tearOff(QWidget *view, const QPoint &where)
{
    auto *window = new TornWindow(*this);
    window->showAt(where);
    move(view, window->area().activeGroup());
    return window;
}

void Documents::moveAllBack()
{
    TabGroup &home = mainWindow()->area().activeGroup();
    for (QWidget *view : views())
        if (windowOf(view) != mainWindow())
            move(view, home);
}

void Documents::fillWindowMenu(QMenu &menu)
{
    const QWidget *current = active();
    for (QWidget *view : views()) {
        QAction *item = menu.addAction(view->windowIcon(), view->windowTitle().replace('&', "&&"), this,
                                       [this, view = QPointer(view)] {
                                           if (view)
                                               activate(view);
                                       });
        item->setCheckable(view == current);
        item->setChecked(view == current);
    }
}
