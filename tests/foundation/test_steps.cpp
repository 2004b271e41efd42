#include "foundation/steps.h"

#include <gmock/gmock.h>

TEST(Steps, RunInTheirOrderAndOnceEach)
{
    Steps<std::string &> steps;
    const auto write = [](const char *letter) { return [letter](std::string &text) { text += letter; }; };
    steps.add(200, "second", write("b"));
    steps.add(300, "third", write("x"));
    steps.add(200, "beside the second", write("c"));
    steps.add(100, "first", write("a"));
    steps.add(300, "third", write("d")); // a subsystem that is set up again
    std::string text;
    steps.run(text);
    EXPECT_EQ(text, "abcd");
}
