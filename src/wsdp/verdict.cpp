#include "wsdp/verdict.h"

#include "foundation/user.h"

#include <algorithm>

namespace {
// A code that means the same at any level.
struct Handling {
    quint32 kod;
    WsdpVerdict::Outcome outcome;
    const char *advice = nullptr;
};
} // namespace

static constexpr const char *tryLater = "Služba je zaneprázdněná. Zopakujte požadavek za chvíli.";
static constexpr const char *checkCase = "Zkontrolujte číslo jednací a účel: bezúplatný účet je vyžaduje.";

static constexpr quint32 listIsCut = 310;

static constexpr Handling handlings[] = {
    {392, WsdpVerdict::Nothing},
    {315, WsdpVerdict::Nothing},
    {520, WsdpVerdict::Nothing}, // a month without prices
    {listIsCut, WsdpVerdict::Done, "Seznam není úplný. Upřesněte zadání."},
    {316, WsdpVerdict::Done},
    {317, WsdpVerdict::Done},
    {371, WsdpVerdict::Done},
    {372, WsdpVerdict::Done},
    {514, WsdpVerdict::Done},
    {516, WsdpVerdict::Done},
    {304, WsdpVerdict::Gone},
    {210, WsdpVerdict::Busy, tryLater},
    {477, WsdpVerdict::Busy, tryLater},
    {205, WsdpVerdict::PasswordExpired,
     "Heslo změňte na webu ČÚZK (ČÚZK KN - Přihlášení a Administrace účtů WSDP) a přihlaste se s novým."},
    {118, WsdpVerdict::Refused, checkCase},
    {119, WsdpVerdict::Refused, checkCase},
    {454, WsdpVerdict::Refused, checkCase},
};

static bool isNotice(const WsdpMessage &message)
{
    constexpr quint32 lastOfRequests = 9000, passwordExpiresSoon = 206;
    return message.kod > lastOfRequests || message.kod == passwordExpiresSoon;
}

QString WsdpMessage::FormatText() const
{
    return QString::number(kod) + ": " + text;
}

WsdpVerdict WsdpVerdict::ofMessages(const std::vector<WsdpMessage> &messages)
{
    if (messages.empty())
        return {Unknown, "Odpověď služby neobsahuje výsledek."};

    WsdpVerdict verdict;
    QStringList lines, advice;
    for (const WsdpMessage &message : messages) {
        if (isNotice(message)) {
            verdict.notices.push_back(message);
            continue;
        }
        const auto known = std::ranges::find(handlings, message.kod, &Handling::kod);
        const Handling handling =
            known != std::end(handlings) ? *known : Handling{message.kod, message.isError ? Refused : Done};
        verdict.outcome = std::max(verdict.outcome, handling.outcome);
        verdict.isPartial |= message.kod == listIsCut;
        if (message.kod != 0 || message.isError)
            lines += message.FormatText();
        if (handling.advice)
            advice += handling.advice;
    }
    lines += advice;
    lines.removeDuplicates();
    verdict.text = lines.join("\r\n");
    return verdict;
}

WsdpVerdict WsdpVerdict::ofFault(const QString &code, const QString &text)
{
    if (code.section(':', -1) == "FailedAuthentication")
        return {LoginRefused, "Služba odmítla uživatelské jméno nebo heslo.\r\n"
                              "Po třech odmítnutích za sebou se účet na 15 minut zablokuje."};
    return {Unknown, QString("Služba ohlásila chybu (%1): %2").arg(code, text)};
}

void WsdpVerdict::tell() const
{
    if (!text.isEmpty())
        user::tell(text, wsdpCaption, failed() ? user::Icon::Error : user::Icon::Information);
}
