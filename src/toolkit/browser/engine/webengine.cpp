// Web pages are strangers: they get no downloads, no local files, no devices and no way into the program.
#include "toolkit/browser/webview.h"

#include <QAction>
#include <QCoreApplication>
#include <QDir>
#include <QPointer>
#include <QWebEngineNewWindowRequest>
#include <QWebEngineProfile>
#include <QWebEngineScript>
#include <QWebEngineSettings>
#include <QWebEngineView>
#include <QtWebEngineQuick/qtwebenginequickglobal.h>

namespace {

// The engine can't empty all that sites have stored. So each profile has a folder with a running number, clearing begins
// the next one, and only the highest counts.
class Profiles : public QObject {
public:
    explicit Profiles(const QString &folder)
        : QObject(QCoreApplication::instance())
        , root(folder)
    {
        for (const QString &name : root.entryList(QDir::Dirs | QDir::NoDotAndDotDot))
            number = std::max(number, name.toInt());
        open();
        removeOlder();
    }

    std::shared_ptr<QWebEngineProfile> current() const { return profile; }

    void beginNext()
    {
        ++number;
        open();
    }

    void removeOlder() const
    {
        for (const QString &name : root.entryList(QDir::Dirs | QDir::NoDotAndDotDot))
            if (const int older = name.toInt(); older > 0 && older < number)
                QDir(root.filePath(name)).removeRecursively();
    }

private:
    void open()
    {
        const QString name = QString::number(number), folder = root.filePath(name);
        root.mkpath(folder);
        QFile::setPermissions(folder, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
        profile = std::make_shared<QWebEngineProfile>(name);
        profile->setPersistentStoragePath(folder);
        profile->setCachePath(folder + "/Cache");
        profile->setHttpCacheMaximumSize(100 << 20);
        profile->setHttpAcceptLanguage("cs");
        QWebEngineSettings &settings = *profile->settings();
        settings.setUnknownUrlSchemePolicy(QWebEngineSettings::DisallowUnknownUrlSchemes);
        settings.setAttribute(QWebEngineSettings::NavigateOnDropEnabled, false);
        settings.setAttribute(QWebEngineSettings::PdfViewerEnabled, false);
        settings.setAttribute(QWebEngineSettings::FocusOnNavigationEnabled, false);
    }

    const QDir root;
    int number = 1;
    std::shared_ptr<QWebEngineProfile> profile;
};

bool isWebAddress(const QUrl &address)
{
    return address.scheme() == "http" || address.scheme() == "https";
}

QString questionOnLeaving()
{
    return QCoreApplication::translate(
        "QWebEnginePage", "Are you sure you want to leave this page? Changes that you made may not be saved.");
}

class Page : public QWebEnginePage {
public:
    explicit Page(QWebEngineProfile *profile)
        : QWebEnginePage(profile)
    {
        connect(this, &Page::newWindowRequested, this, [this](const QWebEngineNewWindowRequest &request) {
            if (isWebAddress(request.requestedUrl()))
                load(request.requestedUrl());
        });
        connect(this, &Page::featurePermissionRequested, this, [this](const QUrl &origin, Feature feature) {
            setFeaturePermission(origin, feature, PermissionDeniedByUser);
        });
    }

protected:
    // The engine itself keeps the frames within a web page from local files.
    bool acceptNavigationRequest(const QUrl &address, NavigationType, bool isMainFrame) override
    {
        return !isMainFrame || isWebAddress(address);
    }
    QStringList chooseFiles(FileSelectionMode, const QStringList &, const QStringList &) override { return {}; }
    void javaScriptAlert(const QUrl &, const QString &) override {}
    // The engine asks here too whether a page may be left, and a refusal would keep the user on it for good.
    bool javaScriptConfirm(const QUrl &, const QString &question) override { return question == questionOnLeaving(); }
    bool javaScriptPrompt(const QUrl &, const QString &, const QString &, QString *) override { return false; }
    void javaScriptConsoleMessage(JavaScriptConsoleMessageLevel, const QString &, int, const QString &) override {}
};

// In the order of WebView::Action.
constexpr QWebEnginePage::WebAction webActions[] = {Page::Back,   Page::Forward, Page::Stop,
                                                    Page::Reload, Page::Copy,    Page::Paste};

class EngineView : public WebView {
public:
    explicit EngineView(Profiles &profiles)
        : profiles(profiles)
    {
        view.setContextMenuPolicy(Qt::NoContextMenu);
        beginPage();
    }

    QWidget *widget() override { return &view; }
    void load(const QUrl &address) override { page->load(address); }
    QUrl address() const override { return page->url(); }
    bool isPossible(Action action) const override { return page->action(webActions[action])->isEnabled(); }
    void trigger(Action action) override { page->triggerAction(webActions[action]); }

    void runScript(const QString &script, std::function<void(const QString &)> receiver) override
    {
        // In a world of its own, where the page's scripts can't have redefined anything.
        page->runJavaScript(script, QWebEngineScript::ApplicationWorld,
                            [receiver](const QVariant &result) { receiver(result.toString()); });
    }

    void clearData() override
    {
        const QUrl shown = address();
        profiles.beginNext();
        beginPage();
        profiles.removeOlder();
        load(shown);
    }

private:
    void beginPage()
    {
        auto next = std::make_unique<Page>(profiles.current().get());
        view.setPage(next.get());
        page = std::move(next);
        profile = profiles.current();
        QObject::connect(page.get(), &Page::loadFinished, &view, [this](bool isWhole) { onNavigated(isWhole); });
        QObject::connect(page.get(), &Page::urlChanged, &view, [this] { onNavigated(false); });
        for (const Page::WebAction action : webActions)
            QObject::connect(page->action(action), &QAction::enabledChanged, &view, [this] { onActionsChanged(); });
    }

    // A profile must outlive its pages.
    Profiles &profiles;
    std::shared_ptr<QWebEngineProfile> profile;
    std::unique_ptr<Page> page;
    QWebEngineView view;
};

} // namespace

WebView *createWebView(const QString &dataFolder)
{
    static QPointer<Profiles> profiles;
    if (!profiles) {
        QtWebEngineQuick::initialize(); // the one way to begin once the application runs
        profiles = new Profiles(dataFolder);
    }
    return new EngineView(*profiles);
}
