#include "app/window/mainframe.h"

#include "app/window/startup.h"
#include "foundation/user.h"
#include "platform/platform.h"
#include "toolkit/frame/documents.h"
#include "toolkit/frame/outputpane.h"
#include "valuation/open/openvaluation.h"

#include <QApplication>
#include <QCloseEvent>
#include <QDockWidget>
#include <QFileInfo>
#include <QSettings>

static constexpr int reportStatusLabel = 34332;

CMainFrame::CMainFrame(Documents &documents)
    : FrameWindow(documents, Ribbon::Main)
{
    setDockNestingEnabled(true);
    addPane(PropertyList, new QDockWidget("Seznam nemovitostí"), "PropertyList", Qt::LeftDockWidgetArea, 300);
    addPane(Inspector, new QDockWidget("Nemovitost"), "Inspector", Qt::RightDockWidgetArea, 300);
    addPane(Output, new OutputPane, "Output", Qt::BottomDockWidgetArea, 100);
    offerPane(panes[PropertyList]);
    offerPane(panes[Inspector]);

    documents.commands().show(reportStatusLabel, [this](CommandState &state) { state.text = shownReportStatus; });
    connect(&reportTimer, &QTimer::timeout, this, &CMainFrame::UpdateReportStatus);
    reportTimer.start(10'000);
    connect(&keepTimer, &QTimer::timeout, this, &CMainFrame::KeepWork);
    keepTimer.start(30'000);

    resize(1280, 800);
    setWindowState(Qt::WindowMaximized);
    QSettings settings;
    restoreLayout(settings);
    SetMode(FrameMode::Starting);
    UpdateTitle();
}

// ---- panes

void CMainFrame::addPane(Pane pane, QDockWidget *dock, const char *name, Qt::DockWidgetArea area, int size)
{
    dock->setObjectName(name);
    addDockWidget(area, dock);
    resizeDocks({dock}, {size}, area == Qt::BottomDockWidgetArea ? Qt::Vertical : Qt::Horizontal);
    panes[pane] = dock;
}

void CMainFrame::setPane(Pane pane, QWidget *content)
{
    panes[pane]->setWidget(content);
}

void CMainFrame::showPane(Pane pane)
{
    panes[pane]->show();
}

// ---- what belongs to the mode

void CMainFrame::updateCategories()
{
    const PosudekMetodika &methodology = g_Posudek.metodika;
    const MetodikaCena &methods = methodology.soucasna;
    showCategories(ribbon(), current,
                   {.developerProject = methodology.DeveloperskyProjekt,
                    .comparison = methods.Porovnavaci || methods.Porovnavaci_poz,
                    .income = methods.Vynosova || methods.Vynosova_poz,
                    .solar = methodology.Solar.ENABLE,
                    .monitoring = methodology.Monitoring_ENABLE});
}

void CMainFrame::SetMode(FrameMode mode)
{
    current = mode;
    for (const Pane pane : {PropertyList, Inspector}) {
        panes[pane]->setVisible(hasValuation());
        panes[pane]->toggleViewAction()->setVisible(hasValuation());
    }
    isKept = true;
    panes[Output]->hide();
    updateCategories();
    UpdateReportStatus();
    documents().commands().refresh();
}

void CMainFrame::UpdateTitle()
{
    setTitle(hasValuation() ? g_Posudek.displayName : "MerixCORE " + QCoreApplication::applicationVersion());
}

QString CMainFrame::reportStatus() const
{
    if (!hasValuation())
        return {};
    const QFileInfo report(g_Posudek.folders.exports + "/Posudek.docx");
    if (!report.exists())
        return "Posudek není vypsán";
    const auto text = [](const QDateTime &time) { return time.toLocalTime().toString("dd.MM.yy\u00A0HH:mm"); };
    return "Vypsáno " + text(platform::creationTime(report.filePath())) + " Upraveno " + text(report.lastModified());
}

void CMainFrame::UpdateReportStatus()
{
    const QString status = reportStatus();
    if (status == shownReportStatus)
        return;
    shownReportStatus = status;
    documents().commands().refresh();
}

// ---- closing

bool CMainFrame::SaveWork()
{
    return isKept = g_Posudek.Save();
}

// A dialog or a job may be in the middle of a change. Who was told once that saving fails isn't told again before he
// has saved himself.
void CMainFrame::KeepWork()
{
    if (hasValuation() && isKept && !QApplication::activeModalWidget())
        SaveWork();
}

static bool mayLoseChanges()
{
    return user::confirm("Některé části ocenění nelze uložit.\r\n\r\nZavřít ocenění a ztratit jejich změny ?", {},
                         user::Icon::Warning);
}

// Whoever stays because something can't be saved finds his views as they were. Some of them write when they close.
bool CMainFrame::closeValuation()
{
    const bool isSaved = g_Posudek.Save();
    if ((!isSaved && !mayLoseChanges()) || !documents().closeAll())
        return false;
    if (isSaved && !g_Posudek.Save() && !mayLoseChanges())
        return false;
    if (hasValuation())
        g_Posudek.Close();
    return true;
}

bool CMainFrame::confirmClose() const
{
    QString question = "Ukončit program ?";
    if (hasValuation())
        question += "\r\n\r\nOtevřený posudek bude uložen.";
    return user::confirm(question, {}, user::Icon::Question);
}

void CMainFrame::closeUnasked()
{
    asked = true;
    close();
}

void CMainFrame::closeEvent(QCloseEvent *event)
{
    if ((!asked && !confirmClose()) || !closeValuation()) {
        asked = false;
        event->ignore();
        return;
    }
    reportTimer.stop();
    keepTimer.stop();
    QSettings settings;
    saveLayout(settings);
    SetMode(FrameMode::Starting);
    endSteps().run();
    FrameWindow::closeEvent(event);
}
