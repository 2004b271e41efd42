// A web browser within a dialog. Its engine is a plug-in that is loaded when the first one is made; where that fails, it
// shows why and does nothing.
//
//     auto *browser = new CWebBrowser;
//     connect(browser, &CWebBrowser::loaded, this, [=] { browser->readPage(lookAtIt); });
//     browser->Navigate("https://example.cz");
//
// It shows http and https only, and in its one view also what a page wants in a new window. Pages can't show messages.
// Signals and results come from the event loop, and not at all once the browser is gone.
#pragma once

#include "toolkit/browser/webview.h"

#include <QFrame>

#include <memory>

class CWebBrowser : public QFrame {
    Q_OBJECT

public:
    using TextReceiver = std::function<void(const QString &)>;

    explicit CWebBrowser(QWidget *parent = nullptr);
    ~CWebBrowser() override;

    // An address without "://" gets "http://".
    void Navigate(const QString &address);
    // The address of the page that is shown, empty before there is one.
    QString GetSource() const;

    bool isPossible(WebView::Action action) const { return view && view->isPossible(action); }
    // Does nothing while it isn't possible.
    void trigger(WebView::Action action);
    // Forgets cookies, cache and all else that sites have stored, and loads the page anew.
    void clearData();

    // The receiver gets the script's result as it is; an empty text when it failed.
    void ExecuteScript(const QString &script, TextReceiver receiver);
    // The HTML of the page as its scripts have made it by now.
    void readPage(TextReceiver receiver) { ExecuteScript("document.documentElement.innerHTML", std::move(receiver)); }

    QSize sizeHint() const override { return {640, 360}; }

signals:
    void navigated(); // loading has ended, well or not, or the address has changed
    void loaded();    // a page has come whole
    void actionsChanged();

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void contextMenuEvent(QContextMenuEvent *event) override;

private:
    std::unique_ptr<WebView> view;
};
