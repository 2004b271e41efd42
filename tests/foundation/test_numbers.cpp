#include "foundation/date.h"
#include "foundation/number.h"
#include "foundation/unitprice.h"

#include <gtest/gtest.h>

TEST(Numbers, GroupTheirDigits)
{
    EXPECT_EQ(FormatGrouped2(1234567.891), "1 234 567.89");
    EXPECT_EQ(FormatGrouped2(0.5), "0.50");
    EXPECT_EQ(FormatGrouped0(999), "999");
    EXPECT_EQ(FormatGroupedInt64(-123456), "-123 456");
    EXPECT_EQ(FormatGroupedInt64(12345678901), "12 345 678 901");
}

TEST(Numbers, UnitPricesKeepWhatMatters)
{
    const std::pair<double, const char *> cases[] = {
        {850, "850"}, {24.4, "24.40"},  {40061.7283, "40 061.73"}, {1.456, "1.456"},     {0.5, "0.50"},
        {0, "0"},     {0.401, "0.401"}, {0.0245, "0.0245"},        {0.024537, "0.0245"}, {-0.0245, "-0.0245"},
    };
    for (const auto &[price, text] : cases)
        EXPECT_EQ(FormatUnitPrice(price), text);
}

TEST(Numbers, AreUnderstoodAsPeopleTypeThem)
{
    EXPECT_EQ(numberFromText("1 234,5"), 1234.5);
    bool ok = true;
    EXPECT_EQ(numberFromText("12 m2", &ok), 0);
    EXPECT_FALSE(ok);
}

TEST(Numbers, RealsComeBackFromFiles)
{
    const std::pair<double, const char *> cases[] = {{0.25, "0.25"},
                                                     {1e6, "1e+06"},
                                                     {1.5e6, "1.5e+06"},
                                                     {1234567.89, "1234567.89"},
                                                     {12345678, "12345678"},
                                                     {1.2345678, "1.2345678"},
                                                     {-0.1, "-0.1"},
                                                     {0, "0"},
                                                     {1.0 / 3, "0.3333333333333333"}};
    for (const auto &[value, text] : cases) {
        EXPECT_EQ(realToXml(value), text);
        EXPECT_EQ(realFromXml(text), value);
    }
}

TEST(Numbers, IntegersSaturateAndWrap)
{
    EXPECT_EQ(uintFromXml("4294967295"), 4294967295u);
    EXPECT_EQ(uintFromXml("99999999999"), 4294967295u);
    EXPECT_EQ(uintFromXml("-1"), 4294967295u);
    EXPECT_EQ(uintFromXml("  12abc"), 12u);
    EXPECT_EQ(uintFromXml("\u00A0\u00A0 77"), 77u);
    EXPECT_EQ(uint64FromXml("18446744073709551616"), 18446744073709551615u);
    EXPECT_EQ(intFromXml("-5"), -5);
    EXPECT_EQ(intFromXml("-2147483648"), -2147483647 - 1);
    for (const char *nonsense : {"", "--2147483648", "+-5"})
        EXPECT_EQ(intFromXml(nonsense), 0) << nonsense;
}

TEST(Dates, CountDays)
{
    EXPECT_EQ(DaysBetween({31, 12, 2023}, {1, 1, 2024}), 1);
    EXPECT_EQ(DaysBetween({}, {1, 1, 2024}), 0);
    EXPECT_EQ(DaysBetweenDbDates({1, 3, 2024}, {1, 2, 2024}), 29);
    EXPECT_EQ(DaysBetweenDbDates({}, {1, 2, 2024}), 1);
    EXPECT_EQ(DaysBetweenDbDates({}, {}), 0);
}
