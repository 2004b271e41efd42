// Hears which files and folders the program opens with the desktop, for as long as it lives. Link `test_desktop`.
#pragma once

#include <QDesktopServices>
#include <QObject>
#include <QUrl>

class TestDesktop : public QObject {
    Q_OBJECT
public:
    TestDesktop() { QDesktopServices::setUrlHandler("file", this, "open"); }
    ~TestDesktop() override { QDesktopServices::unsetUrlHandler("file"); }
    Q_SLOT void open(const QUrl &url) { opened += url.toLocalFile(); }

    QStringList opened;
};
