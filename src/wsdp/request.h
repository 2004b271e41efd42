// A request to the cadastre's web services: an operation with its fields in the order of the office's schema.
//
//     WsdpRequest("vyhledat", "najdiParcelu").number("katastrUzemiKod", 693936).number("kmenoveCislo", 77)
//
// A value outside the office's limits makes it a request with a problem, which is never sent.
#pragma once

#include "foundation/date.h"

#include <vector>

class WsdpRequest {
public:
    // The action is the operation's name unless another is given.
    WsdpRequest(const char *service, const char *operation, const char *action = nullptr);

    WsdpRequest &number(const char *name, quint64 value);
    WsdpRequest &text(const char *name, const QString &value);
    // These leave out a field that is 0 or empty.
    WsdpRequest &optionalNumber(const char *name, quint64 value);
    WsdpRequest &optionalText(const char *name, const QString &value);
    // The day to which the answer is to be valid; left out unless isHistoricDay.
    WsdpRequest &datumK(const DateDMY &day);
    // For a problem that no single field has.
    WsdpRequest &require(bool holds, const QString &problem);

    // For people; empty when the request can be sent.
    const QString &problem() const { return firstProblem; }

    const QByteArray &service() const { return serviceName; }
    // The value of the header SOAPAction.
    QByteArray soapAction() const;
    // The SOAP message. It holds the password in the clear.
    QByteArray envelope(const QString &user, const QString &password) const;

private:
    QByteArray serviceName, operation, action;
    std::vector<std::pair<const char *, QString>> fields;
    QString firstProblem;
};

// True for a past day to which the office can look back. An extract to such a day has no seal.
bool isHistoricDay(const DateDMY &day);
