#include "toolkit/grid/cell.h"

#include <gtest/gtest.h>

TEST(Cell, ShowsItsValue)
{
    struct Case {
        Cell cell;
        QVariant value;
        QString text;
    };
    const auto date = [](int day, int month, int year) {
        return QVariant::fromValue(DateDMY{quint8(day), quint8(month), quint16(year)});
    };
    const Case cases[] = {
        {{}, 1234567, "1 234 567"},
        {{.grouped = false}, -1234567, "-1234567"},
        {{}, 1234.5, "1 234.50"},
        {{.decimals = 0}, 0.0, ""},
        {{.decimals = 1, .showZero = true, .suffix = " %"}, 0.0, "0.0 %"},
        {{.suffix = " %"}, 12, "12 %"},
        {{.suffix = " %"}, 0, ""},
        {{}, date(5, 3, 2024), "05.03.2024"},
        {{}, date(0, 0, 0), ""},
        {{}, "byt", "byt"},
    };
    for (const Case &each : cases) {
        Cell cell = each.cell;
        if (each.value.typeId() == QMetaType::Int)
            cell = each.value.toInt();
        else
            cell = each.value;
        EXPECT_EQ(cell.text(), each.text);
    }
}

TEST(Cell, ReadsWhatIsTyped)
{
    Cell real, whole, date;
    real = 1.0;
    whole = 1u;
    date = DateDMY{1, 1, 2020};
    const DateDMY march{5, 3, 2024}, none;

    EXPECT_EQ(real.valueOf("1 234,5"), 1234.5);
    EXPECT_EQ(real.valueOf(""), 0.0);
    EXPECT_FALSE(real.valueOf("12a").isValid());
    EXPECT_EQ(whole.valueOf("-3"), 0u);
    EXPECT_GT(whole.valueOf("99999999999999999999").toULongLong(), 1u << 31);
    EXPECT_EQ(date.valueOf(" 5. 3.2024").value<DateDMY>(), march);
    EXPECT_EQ(date.valueOf("..").value<DateDMY>(), none);
    for (const char *unusable : {"31.13.2024", "31.2.2024", "1.1.999", "5.3"})
        EXPECT_FALSE(date.valueOf(unusable).isValid()) << unusable;
}
