#include "wsdp/account.h"

std::span<const Field> WsdpAccount::fields()
{
    static constexpr Field table[] = {
        field<&WsdpAccount::description>("Description"),
        field<&WsdpAccount::user>("User"),
        field<&WsdpAccount::kind>("Kind"),
    };
    return table;
}

QString WsdpAccount::FormatText() const
{
    return "Účet:  " + *user + (description.isEmpty() ? QString() : " (" + *description + ')')
           + (isFree() ? ", bezúplatný" : "") + "\r\nProstředí:  " + (isTrial() ? "na zkoušku" : "ostrý provoz");
}
