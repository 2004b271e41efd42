#include "toolkit/browser/webbrowser.h"

#include "foundation/failure.h"
#include "platform/platform.h"
#include "platform/sandbox.h"
#include "toolkit/forms/infobox.h"
#include "toolkit/forms/waitcursor.h"

#include <QKeyEvent>
#include <QLibrary>
#include <QMenu>
#include <QUrl>
#include <QVBoxLayout>

// The engine reads its settings from the environment. It paints without a graphics card, which works on every computer
// and needs nothing to be prepared at the program's start. Its own pages, such as that of a lost link, are Czech.
static bool prepareEngine()
{
    const platform::Sandbox sandbox = platform::browserSandbox();
    if (sandbox == platform::Sandbox::NotForAdministrator)
        qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");
    qputenv("QT_QUICK_BACKEND", "software");
    qputenv("QTWEBENGINE_CHROMIUM_FLAGS",
            (qgetenv("QTWEBENGINE_CHROMIUM_FLAGS") + " --disable-gpu --lang=cs").trimmed());
    return sandbox != platform::Sandbox::Forbidden || qEnvironmentVariableIsSet("QTWEBENGINE_DISABLE_SANDBOX");
}

static WebView *createView(QString *error)
{
    const WaitCursor wait;
    static const bool mayRun = prepareEngine();
    if (!mayRun)
        return fail(error, "Systém nedovoluje oddělit webové stránky od ostatních dat v počítači (user namespaces).",
                    nullptr);
    QLibrary plugIn(platform::programFolder() + "/MerixBrowser");
    const auto create = reinterpret_cast<decltype(&createWebView)>(plugIn.resolve("createWebView"));
    if (!create)
        return fail(error, plugIn.errorString(), nullptr);
    return create(platform::localDataFolder() + "/MerixCORE/WebView");
}

CWebBrowser::CWebBrowser(QWidget *parent)
    : QFrame(parent)
{
    setProperty("look", "box");
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(2, 2, 2, 2); // clear of the round corners
    QString error;
    view.reset(createView(&error));
    if (!view) {
        layout->addWidget(new InfoBox("Internetový prohlížeč nelze spustit", error, InfoBox::Warning), 0, Qt::AlignTop);
        return;
    }
    layout->addWidget(view->widget());
    setFocusProxy(view->widget());
    view->onNavigated = [this](bool isLoaded) {
        QMetaObject::invokeMethod(this, &CWebBrowser::navigated, Qt::QueuedConnection);
        if (isLoaded)
            QMetaObject::invokeMethod(this, &CWebBrowser::loaded, Qt::QueuedConnection);
    };
    view->onActionsChanged = [this] {
        QMetaObject::invokeMethod(this, &CWebBrowser::actionsChanged, Qt::QueuedConnection);
    };
}

CWebBrowser::~CWebBrowser() = default;

void CWebBrowser::Navigate(const QString &address)
{
    if (view)
        view->load(QUrl(address.contains("://") ? address : "http://" + address));
}

QString CWebBrowser::GetSource() const
{
    const QString address = view ? view->address().toString(QUrl::FullyEncoded) : QString();
    return address == "about:blank" ? QString() : address;
}

void CWebBrowser::trigger(WebView::Action action)
{
    if (isPossible(action))
        view->trigger(action);
}

void CWebBrowser::clearData()
{
    if (view)
        view->clearData();
}

void CWebBrowser::ExecuteScript(const QString &script, TextReceiver receiver)
{
    if (!view)
        return;
    view->runScript(script, [this, receiver = std::move(receiver)](const QString &result) {
        QMetaObject::invokeMethod(this, std::bind(receiver, result), Qt::QueuedConnection);
    });
}

// Keys that a page has no use for end here: Enter or Escape would otherwise press the buttons of the dialog.
void CWebBrowser::keyPressEvent(QKeyEvent *event)
{
    event->setAccepted(view != nullptr);
}

void CWebBrowser::contextMenuEvent(QContextMenuEvent *event)
{
    constexpr std::pair<WebView::Action, const char *> entries[] = {{WebView::Copy, "Kopírovat"},
                                                                    {WebView::Paste, "Vložit"}};
    QMenu menu;
    for (const auto &[action, text] : entries)
        menu.addAction(text, [this, action = action] { trigger(action); })->setEnabled(isPossible(action));
    menu.exec(event->globalPos());
}
