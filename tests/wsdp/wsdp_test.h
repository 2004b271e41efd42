// A test that orders from an office of its own, and can stop its jobs.
#pragma once

#include "foundation/job.h"
#include "support/test_user.h"
#include "support/wsdp_fixture.h"
#include "support/wsdp_matchers.h"
#include "wsdp/ordering.h"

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
