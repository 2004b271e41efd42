#include "foundation/date.h"
#include "toolkit/forms/typed.h"

#include <gtest/gtest.h>

static const QVariant refused;

static void expect(const Typed &typed, const QVariant &value, const char *text)
{
    EXPECT_EQ(typed.value, value) << text;
    EXPECT_EQ(typed.problem.isEmpty(), value.isValid()) << text;
}

TEST(Typed, NumbersAreReadAsPeopleWriteThemOrNotAtAll)
{
    struct Case {
        const char *text;
        QVariant real, whole;
    };
    const Case cases[] = {
        {"", 0.0, 0},
        {"2500,-", 2500.0, 2500},
        {"12 500", 12500.0, 12500},
        {"12\u00A0500 Kč", 12500.0, 12500},
        {"12abc", 12.0, 12},
        {"1 234,5", 1234.5, refused},
        {"1.500", 1.5, refused},
        {",5", 0.5, refused},
        {"1e-05", 0.00001, refused},
        {"-3", -3.0, refused},
        {"100000", 100000.0, refused},
        {"99999999999999999999", 1e20, refused},
        {"1.500,50", refused, refused},
        {"1.500,-", refused, refused},
        {"1.900.000,-", refused, refused},
        {"12\r\n", 12.0, 12},
        {"12\t13", refused, refused},
        {"12\n13\n", refused, refused},
        {"12 m2", refused, refused},
        {"12/3", refused, refused},
        {"120+", refused, refused},
        {"12 *", refused, refused},
        {"12,*", refused, refused},
        {"1e999", refused, refused},
        {"asi 12", refused, refused},
        {"-", refused, refused},
    };
    for (const Case &each : cases) {
        expect(typedReal(each.text), each.real, each.text);
        expect(typedWhole(each.text, {0, 99999}), each.whole, each.text);
    }
}

TEST(Typed, DatesMayBeShortButMustExist)
{
    const auto day = [](DateDMY date) { return QVariant::fromValue(date); };
    const std::pair<const char *, QVariant> cases[] = {
        {" ", day({})},
        {"15.3.25", day({15, 3, 2025})},
        {"24. 12.", day({24, 12, 1975})},
        {"31.2.2026", refused},
        {"1.1.999", refused},
        {"1.1.67562", refused},
        {"zítra", refused},
    };
    for (const auto &[text, value] : cases)
        expect(typedDate(text, day({1, 1, 1975})), value, text);
}
