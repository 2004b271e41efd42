// The base of dialogs that show web pages. They fill the screen.
#pragma once

#include "toolkit/browser/webbrowser.h"
#include "toolkit/forms/dialog.h"

class BrowserDialog : public MyDialog {
    Q_OBJECT

protected:
    explicit BrowserDialog(QWidget *parent);

    // Adds the browser with its buttons and its address to the form, and opens the page.
    void addBrowser(const QString &firstPage);

    CWebBrowser *const browser;

private:
    void OnClearBrowserData();
};
