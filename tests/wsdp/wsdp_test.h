#pragma once

#include "foundation/job.h"
#include "support/test_user.h"
#include "support/wsdp_fixture.h"
#include "wsdp/ordering.h"

#include <gmock/gmock.h>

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

class WsdpTest : public testing::Test, public WsdpFixture {
protected:
    ~WsdpTest() override { installJobRunner(plainRunner); }

    // The office carries out the next such call but never answers, and the user stops the job.
    void stopDuring(const QString &operation)
    {
        office.meddle(operation, [this](HttpServer::Reply &reply) {
            reply.withheld = true;
            running.load()->abort();
        });
    }

    // The reports `first` and `second`.
    void orderHouseAndFarm()
    {
        wsdpOrderLists().sheets.items = {house, farm};
        ASSERT_EQ(orderSheets({}, false).accepted, 2);
    }

    TestUser person;

private:
    std::atomic<Progress2 *> running = nullptr;
    const JobRunner plainRunner = installJobRunner([this](const JobWindow &, Progress2 &job, const JobTask &task) {
        running = &job;
        task(job);
    });
};
