// What the tests' cadastre (wsdp_server.h) knows: the sheets of tests/samples, and a few invented persons and deeds.
#pragma once

#include "support/wsdp_server.h"

// <name>content</name>; nothing for an empty text or 0.
QString wsdpElement(const char *name, const QString &content);
QString wsdpElement(const char *name, quint64 number);

// What follows the messages in the answer to a free operation. Empty when nothing is found.
QString wsdpLookUp(const QString &operation, XmlNode asked);

// The report of an order, without content when its subject is unknown.
WsdpServer::Report wsdpMakeReport(const QString &operation, XmlNode asked);
