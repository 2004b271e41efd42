#include "support/wsdp_fixture.h"

#include "wsdp/ordering.h"

#include <QDirIterator>
#include <QSettings>

#include <gtest/gtest.h>

WsdpFixture::WsdpFixture()
{
    folders().kn = root.filePath("KN");
    folders().own = root.filePath("own");
    QSettings::setDefaultFormat(QSettings::IniFormat);
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, root.filePath("settings"));
    g_WsdpPause = std::chrono::milliseconds(1);
}

WsdpFixture::~WsdpFixture()
{
    for (WsdpOrderLists *lists : usedLists)
        *lists = {};
    g_WsdpLogin = {};
    folders() = before;
}

void WsdpFixture::logIn(WsdpAccount::Kind kind)
{
    WsdpAccount account{.description = "Naše kancelář", .kind = kind};
    account.user = account.isFree() ? "urad" : "kancelar";
    ASSERT_TRUE(g_WsdpLogin.logInAndStore(0, account, WsdpServer::password, {}));
    usedLists += &wsdpOrderLists();
}

QStringList WsdpFixture::savedFiles() const
{
    QStringList found;
    for (QDirIterator file(folders().kn, {"*.*"}, QDir::Files, QDirIterator::Subdirectories); file.hasNext();)
        found += QDir(folders().kn).relativeFilePath(file.next());
    found.sort();
    return found;
}
