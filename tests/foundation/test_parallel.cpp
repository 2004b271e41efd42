#include "foundation/parallel.h"

#include <gmock/gmock.h>

TEST(Parallel, DoesEverythingOnceAndHandsOnWhatIsThrown)
{
    for (const std::size_t count : {0, 1, 1000}) {
        std::vector<int> calls(count);
        forEachInParallel(calls, [](int &call) { ++call; });
        EXPECT_THAT(calls, testing::Each(1));
    }
    const auto failAlways = [](std::size_t) { throw std::runtime_error("failed"); };
    EXPECT_THROW(inParallel(100, failAlways, 4), std::runtime_error);
}
