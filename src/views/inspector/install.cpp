#include "views/inspector/install.h"

#include "toolkit/frame/documentarea.h"
#include "toolkit/frame/refresher.h"
#include "views/inspector/inspector.h"
#include "views/shell/shell.h"

#include <QApplication>
#include <QDockWidget>
#include <QLayout>
#include <QSettings>
#include <QTimer>

namespace {

// Keeps the pane folded in a newly opened valuation until something is selected. From then on it is as the user leaves
// it, and one that he has closed stays closed until he opens it again. In a narrow window he opens it first. Links that
// lead there open it in any case, and so does the first sale: only there it is put into the analysis.
class FirstSelection : public QObject {
public:
    FirstSelection(Shell &shell, CPropertiesWnd &inspector)
        : QObject(&inspector)
        , shell(shell)
        , inspector(inspector)
        , pane(*static_cast<QDockWidget *>(inspector.parentWidget()))
    {
        connect(&shell, &Shell::modeChanged, this, &FirstSelection::fold);
        connect(pane.toggleViewAction(), &QAction::triggered, this, [this](bool opened) {
            waits = isAskedFor = false;
            QSettings().setValue(closedSetting, !opened);
        });
        clickIsOver.setInterval(QApplication::doubleClickInterval());
        connect(&clickIsOver, &QTimer::timeout, this, [this] {
            if (QApplication::mouseButtons() == Qt::NoButton && !QApplication::activePopupWidget())
                unfold();
        });
    }

    void open()
    {
        isAskedFor = true;
        unfoldAfterClick();
    }

    void follow()
    {
        if (!g_Selected.prices.members.empty())
            isAskedFor |= std::exchange(awaitsSale, false);
        const bool isSelected = g_Selected.solar || !g_Selected.isSameAs({});
        if (isAskedFor || (waits && isSelected))
            unfoldAfterClick();
    }

private:
    static constexpr char closedSetting[] = "Window/inspectorClosed";

    void fold()
    {
        clickIsOver.stop();
        waits = shell.hasValuation() && !QSettings().value(closedSetting).toBool();
        awaitsSale = true;
        isAskedFor = false;
        pane.hide();
    }
    // The documents get narrower. What was clicked in one of them must still be there for the second click.
    void unfoldAfterClick()
    {
        if (shell.window().area().underMouse())
            clickIsOver.start();
        else
            unfold();
    }
    void unfold()
    {
        constexpr int narrowest = 1000; // else the documents would get less than half of the window
        FrameWindow &window = shell.window();
        clickIsOver.stop();
        const bool isOpenedByUser = QSettings().contains(closedSetting); // else it wouldn't wait
        const bool hasRoom = window.width() >= narrowest || isOpenedByUser;
        if (!std::exchange(isAskedFor, false) && !(waits && hasRoom))
            return;
        waits = false;
        if (pane.isVisible())
            return pane.raise();
        shell.showPane(inspector);
        // It may have been widened on a larger screen.
        window.layout()->activate();
        if (window.area().width() < window.width() / 2)
            window.resizeDocks({&pane}, {window.width() / 4}, Qt::Horizontal);
    }

    Shell &shell;
    CPropertiesWnd &inspector;
    QDockWidget &pane;
    QTimer clickIsOver;
    bool waits = false, awaitsSale = false;
    bool isAskedFor = false; // though it may be closed
};

} // namespace

void installInspector(Shell &shell)
{
    auto *inspector = new CPropertiesWnd;
    shell.addPane("Inspector", "Nemovitost", Qt::RightDockWidgetArea, inspector);

    auto *refresher = new Refresher(*inspector, [inspector] { inspector->ShowSelection(); });
    auto *firstSelection = new FirstSelection(shell, *inspector);
    // Each loading of the sheets ends with new cards.
    notices::receive({Notice::ValuesChanged, Notice::CardsChanged, Notice::PropertyListChanged,
                      Notice::PriceRecordsReplaced, Notice::AnalysesChanged},
                     inspector, [refresher] { refresher->request(); });
    notices::receive(Notice::RefreshInspector, inspector, [refresher, firstSelection] {
        refresher->request();
        firstSelection->follow();
    });
    notices::receive(Notice::OpenInspector, inspector, [firstSelection] { firstSelection->open(); });
}
