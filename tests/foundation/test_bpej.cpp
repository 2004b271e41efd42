#include "foundation/bpej.h"

#include <gtest/gtest.h>

TEST(Bpej, ClassesAndPricesOfSoilUnits)
{
    const struct {
        quint32 code;
        unsigned protectionClass;
        double price;
    } cases[] = {{100, 1, 16.77}, {110, 2, 14.94}, {1543, 5, 0}, {98650, 3, 0},
                 {98913, 5, 0},   {99999, 0, 0},   {0, 0, 0}};
    for (const auto &[code, protectionClass, price] : cases) {
        EXPECT_EQ(GetBpejProtectionClass(code), protectionClass) << code;
        EXPECT_EQ(bpejPrice(code), price) << code;
    }
    int sizes[6] = {};
    for (quint32 code = 0; code < 100000; ++code)
        ++sizes[GetBpejProtectionClass(code)];
    EXPECT_EQ(sizes[1], 108);
    EXPECT_EQ(sizes[2], 231);
    EXPECT_EQ(sizes[3], 501);
    EXPECT_EQ(sizes[4], 852);
    EXPECT_EQ(sizes[5], 1303);
}
