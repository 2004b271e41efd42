// What the program asks of the plug-in that shows web pages. Everybody else uses CWebBrowser.
#pragma once

#include <QString>

#include <functional>

class QUrl;
class QWidget;

class WebView {
public:
    enum Action { Back, Forward, Stop, Reload, Copy, Paste };

    virtual ~WebView() = default;

    // It lives as long as this object.
    virtual QWidget *widget() = 0;
    virtual void load(const QUrl &address) = 0;
    virtual QUrl address() const = 0;
    virtual bool isPossible(Action action) const = 0;
    virtual void trigger(Action action) = 0;
    // The receiver gets an empty text when the script fails, at the latest while this object is destroyed.
    virtual void runScript(const QString &script, std::function<void(const QString &)> receiver) = 0;
    virtual void clearData() = 0;

    std::function<void(bool isLoaded)> onNavigated; // loading has ended, well or not, or the address has changed
    std::function<void()> onActionsChanged;         // which of them are possible
};

// Cookies and all else that sites store are kept below the folder; the first call decides which that is.
extern "C" Q_DECL_EXPORT WebView *createWebView(const QString &dataFolder);
