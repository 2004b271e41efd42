// Hears which files, folders and pages the program opens with the desktop, for as long as it lives. Link `test_desktop`.
#pragma once

#include <QDesktopServices>
#include <QObject>
#include <QUrl>

class TestDesktop : public QObject {
    Q_OBJECT
public:
    TestDesktop()
    {
        for (const char *scheme : schemes)
            QDesktopServices::setUrlHandler(scheme, this, "open");
    }
    ~TestDesktop() override
    {
        for (const char *scheme : schemes)
            QDesktopServices::unsetUrlHandler(scheme);
    }
    Q_SLOT void open(const QUrl &url) { opened += url.isLocalFile() ? url.toLocalFile() : url.toString(); }

    QStringList opened;

private:
    static constexpr const char *schemes[] = {"file", "http", "https"};
};
