#include "foundation/codelist.h"

#include <gmock/gmock.h>

TEST(CodeList, AValidNameWinsThenTheLastExpiredOne)
{
    static constexpr CodeRow rows[] = {
        {1, 0, "stavba pro služby", "", {1, 1, 2014}, {6, 9, 2018}},
        {2, 0, "stavba pro služby", "", {1, 1, 2014}, {}},
        {3, 0, "stavba pro služby", "", {1, 1, 2014}, {}},
        {4, 0, "Úřad", "ú.", {1, 1, 1993}, {1, 1, 1999}},
        {5, 0, "Úřad", "ú.", {1, 1, 1993}, {1, 1, 1998}},
        {5, 0, "jiný", "j.", {}, {}},
    };
    const CodeList list(rows);
    EXPECT_EQ(list.codeOf("STAVBA pro služby"), 2u);
    EXPECT_EQ(list.codeOf("Úřad"), 5u);
    EXPECT_EQ(list.codeOf("úřad"), 0u); // only A to Z lose their case
    EXPECT_EQ(list.codeOf("Úřa"), 0u);
    EXPECT_EQ(list.codeOfShort("J."), 5u);
    EXPECT_EQ(list.name(5), "Úřad");
    EXPECT_EQ(list.shortName(6), "");
}
