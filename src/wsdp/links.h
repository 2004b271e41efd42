// The web pages that belong to the cadastre's services. Their addresses come from the services file.
#pragma once

#include <QString>

enum class WsdpLink { Viewer, Accounts, Outages, Guide };

// Empty for a page whose site isn't set.
QString wsdpLink(WsdpLink link);
