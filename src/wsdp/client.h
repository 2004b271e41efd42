// The context in which calls to the cadastre's web services are made: one account's, for one job and its thread.
#pragma once

#include "wsdp/account.h"
#include "wsdp/answer.h"
#include "wsdp/request.h"

#include <atomic>

class CUZK_WSDP {
public:
    CUZK_WSDP(const WsdpAccount &account, const QString &password);

    const WsdpAccount account;
    const std::atomic<int> *stop = nullptr; // no longer waits for an answer once this isn't 0

    // Sends the request, once at most, and waits for its answer. After a refused password nothing more is sent: the
    // office would lock the account.
    WsdpAnswer call(const WsdpRequest &request);

    bool stopped() const { return stop && *stop != 0; }

    // What the calls so far mean for the login.
    bool loginEnded() const { return lastWord.endsLogin(); }
    const WsdpVerdict &loginEnd() const { return lastWord; }
    const std::vector<WsdpMessage> &notices() const { return heard; }

private:
    WsdpAnswer send(const WsdpRequest &request) const;

    QString password;
    QString root;
    WsdpVerdict lastWord;
    std::vector<WsdpMessage> heard;
};
