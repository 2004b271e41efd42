#include "wsdp/client.h"

#include "foundation/net/http.h"
#include "foundation/net/services.h"

CUZK_WSDP::CUZK_WSDP(const WsdpAccount &account, const QString &password)
    : account(account)
    , password(password)
    , root((account.isTrial() ? services().wsdpTrial : services().wsdp)->trimmed())
{
    if (!root.endsWith('/'))
        root += '/';
}

WsdpAnswer CUZK_WSDP::call(const WsdpRequest &request)
{
    if (loginEnded())
        return WsdpAnswer(lastWord);
    if (!request.problem().isEmpty())
        return WsdpAnswer(WsdpVerdict{WsdpVerdict::Refused, request.problem()});
    if (!root.startsWith("https://", Qt::CaseInsensitive))
        return WsdpAnswer(WsdpVerdict{WsdpVerdict::NotSent, "Adresa služby WSDP v nastavení musí začínat https://."});
    if (stopped())
        return WsdpAnswer();

    WsdpAnswer answer = send(request);
    // Whoever has stopped the call needn't be told that no answer came.
    if (stopped() && !answer.response())
        answer.verdict.text.clear();
    heard.insert(heard.end(), answer.verdict.notices.begin(), answer.verdict.notices.end());
    if (answer.verdict.endsLogin())
        lastWord = answer.verdict;
    return answer;
}

WsdpAnswer CUZK_WSDP::send(const WsdpRequest &request) const
{
    // A deed of many scanned pages is paid for when it sets out, so limits must not be what loses it.
    return WsdpAnswer(httpFetch({.url = root + QString::fromLatin1(request.service()),
                                 .body = request.envelope(account.user, password),
                                 .contentType = "text/xml; charset=utf-8",
                                 .headers = {"SOAPAction: " + request.soapAction()},
                                 .followRedirects = false,
                                 .sizeLimit = 512 << 20,
                                 .idleSeconds = 180,
                                 .totalSeconds = 3600,
                                 .watch = {.stop = stop}}));
}
