#include "platform/webpage.h"

#include <QDesktopServices>
#include <QUrl>

namespace platform {

bool isWebPage(const QString &address)
{
    const QUrl url(address);
    return (url.scheme() == "https" || url.scheme() == "http") && !url.host().isEmpty();
}

bool openWebPage(const QString &address)
{
    return isWebPage(address) && QDesktopServices::openUrl(QUrl(address));
}

} // namespace platform
