#include "foundation/codetable.h"

#include <gmock/gmock.h>

TEST(CodeTable, TranslatesBothWaysByTheFirstMatch)
{
    static constexpr IdText table[] = {{0, ""}, {3, "dobrý"}, {3, "výborný"}, {5, "dobrý"}};
    EXPECT_EQ(codeText(table, 3), "dobrý");
    EXPECT_EQ(codeText(table, 4), "");
    EXPECT_EQ(codeOfText(table, "dobrý"), 3);
    EXPECT_EQ(codeOfText(table, "Dobrý", -1), -1);
}
