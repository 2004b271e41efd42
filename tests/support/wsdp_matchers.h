// The words in which the tests of the cadastre's web services say what they expect.
#pragma once

#include "foundation/user.h"
#include "support/wsdp_server.h"

#include <gmock/gmock.h>

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

constexpr auto Yes = user::Answer::Yes, No = user::Answer::No;
constexpr quint64 first = WsdpServer::firstReport, second = first + 1, third = first + 2;

MATCHER_P(Says, part, "")
{
    return arg.contains(QString(part));
}
