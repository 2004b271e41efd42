#include "toolkit/frame/framewindow.h"

#include "toolkit/frame/documentarea.h"
#include "toolkit/frame/documentdrag.h"
#include "toolkit/frame/documents.h"
#include "toolkit/frame/documentview.h"
#include "toolkit/frame/panetitle.h"
#include "toolkit/frame/sidepanes.h"
#include "toolkit/frame/tabgroup.h"
#include "toolkit/look/look.h"

#include <QApplication>
#include <QDockWidget>
#include <QEvent>
#include <QGuiApplication>
#include <QMenu>
#include <QScreen>
#include <QSettings>
#include <QShortcut>

FrameWindow::FrameWindow(Documents &documents, Ribbon::Window kind, QWidget *parent)
    : QMainWindow(parent)
    , allDocuments(documents)
    , windowCommands(new WindowCommands(documents.commands(), this))
    , ribbonWidget(new Ribbon(*windowCommands, kind))
    , documentArea(new DocumentArea)
    , sidePanes(new SidePanes(this))
{
    setMenuWidget(ribbonWidget);
    setCentralWidget(documentArea);
    connect(documentArea, &DocumentArea::currentChanged, this, &FrameWindow::setActiveView);
    connect(documentArea, &DocumentArea::closeRequested, &documents, &Documents::close);
    connect(documentArea, &DocumentArea::menuRequested, this, &FrameWindow::openViewMenu);
    connect(documentArea, &DocumentArea::dragged, this,
            [&documents](QWidget *view) { new DocumentDrag(documents, view); });
    addShortcuts();
    documents.addWindow(this);
    showTitle();
}

FrameWindow::~FrameWindow()
{
    // The area goes first: it still tells of its views.
    delete takeCentralWidget();
    allDocuments.removeWindow(this);
}

void FrameWindow::addShortcuts()
{
    const auto add = [this](const char *keys, auto function) {
        auto *shortcut = new QShortcut(QKeySequence(keys), this);
        connect(shortcut, &QShortcut::activated, this, function);
        return shortcut;
    };
    add("Ctrl+Tab", [this] { documentArea->activeGroup().step(1); });
    add("Ctrl+Shift+Tab", [this] { documentArea->activeGroup().step(-1); });
    add("Ctrl+F4", [this] {
        if (shownView)
            allDocuments.close(shownView);
    })->setAutoRepeat(false);
    add("F6", [this] { enterNextPane(); });
    add("Alt+-", [this] { documentArea->activeGroup().openMenu(); });
}

void FrameWindow::setTitle(const QString &newTitle)
{
    title = newTitle;
    showTitle();
}

void FrameWindow::showTitle()
{
    const QString program = QCoreApplication::applicationName() + ' ' + QCoreApplication::applicationVersion();
    const QString own = title.isEmpty() ? program.trimmed() : title;
    setWindowTitle(shownView ? own + " - " + shownView->windowTitle() : own);
}

void FrameWindow::saveLayout(QSettings &settings) const
{
    settings.setValue("Window/geometry", saveGeometry());
    settings.setValue("Window/panes", saveState());
    sidePanes->save(settings);
    settings.setValue("Window/ribbonMinimised", ribbonWidget->isMinimised());
}

void FrameWindow::restoreLayout(QSettings &settings)
{
    restoreGeometry(settings.value("Window/geometry").toByteArray());
    restoreState(settings.value("Window/panes").toByteArray());
    sidePanes->restore(settings);
    ribbonWidget->setMinimised(settings.value("Window/ribbonMinimised").toBool());
}

void FrameWindow::setActiveView(QWidget *view)
{
    if (shownView != view) {
        if (shownView)
            disconnect(shownView, &QWidget::windowTitleChanged, this, &FrameWindow::showTitle);
        if (view)
            connect(view, &QWidget::windowTitleChanged, this, &FrameWindow::showTitle);
        shownView = view;
        showTitle();
        windowCommands->setActiveView(view);
        const auto *document = dynamic_cast<const DocumentView *>(view);
        ribbonWidget->setContext(document ? document->ribbonCategory : NoCommand);
    }
    allDocuments.checkActive();
}

void FrameWindow::changeEvent(QEvent *event)
{
    if (event->type() == QEvent::ActivationChange && isActiveWindow())
        allDocuments.checkActive(this);
    QMainWindow::changeEvent(event);
}

// On another screen, if there is one, and otherwise away from the property list and the ribbon.
QPoint FrameWindow::placeForTornOff() const
{
    const auto screens = QGuiApplication::screens();
    const auto other = std::find_if(screens.begin(), screens.end(), [this](QScreen *each) { return each != screen(); });
    return other == screens.end() ? geometry().center() : (*other)->availableGeometry().topLeft();
}

void FrameWindow::offerPane(QDockWidget *pane)
{
    new PaneTitle(pane);
    sidePanes->add(pane);
    offeredPanes += pane;
}

void FrameWindow::enterNextPane()
{
    QList<QWidget *> places;
    if (shownView)
        places += documentArea;
    for (const QDockWidget *pane : offeredPanes)
        if (pane->isVisible())
            places += pane->widget();
    if (places.isEmpty())
        return;
    const QWidget *current = QApplication::focusWidget();
    const auto holdsFocus = [&](const QWidget *place) { return place->isAncestorOf(current); };
    const auto left = std::find_if(places.begin(), places.end(), holdsFocus);
    QWidget *entered = left == places.end() || left + 1 == places.end() ? places.first() : *(left + 1);
    entered->activateWindow();
    if (entered != documentArea)
        entered->setFocus();
    else if (shownView)
        documentArea->focusView(shownView);
}

// Everything that can be done with the tabs by mouse.
void FrameWindow::openViewMenu(QWidget *view, const QPoint &where)
{
    Documents &documents = allDocuments;
    QMenu menu;
    documents.fillWindowMenu(menu);
    menu.addSeparator();
    for (const QDockWidget *pane : offeredPanes)
        menu.addAction(pane->toggleViewAction());
    menu.addSeparator();
    menu.addAction(look::icon("window-close"), "Zavřít", &documents, [&] { documents.close(view); });
    menu.addAction("Zavřít ostatní", &documents, [&] {
        for (QWidget *other : documents.views())
            if (other != view)
                documents.close(other);
    });
    menu.addAction("Zavřít všechna okna", &documents, [&] { documents.closeAll(); });
    menu.addSeparator();
    TabGroup &group = documentArea->activeGroup();
    const bool several = group.views().size() > 1;
    const auto moveBeside = [&](DocumentArea::Side side) { documents.move(view, documentArea->split(group, side)); };
    menu.addAction("Umístit vedle", this, [&] { moveBeside(DocumentArea::Side::Right); })->setEnabled(several);
    menu.addAction("Umístit pod", this, [&] { moveBeside(DocumentArea::Side::Bottom); })->setEnabled(several);
    if (this == documents.mainWindow())
        menu.addAction("Přesunout do samostatného okna", this, [&] { documents.tearOff(view, placeForTornOff()); });
    else
        menu.addAction("Přesunout zpět na hlavní panel", this,
                       [&] { documents.move(view, documents.mainWindow()->area().activeGroup()); });
    menu.exec(where);
}
