#include "toolkit/grid/column.h"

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
    struct Area {
        double size = 1;
        quint8 pieces = 1;
        QString formula;
        DateDMY day = {1, 1, 2020};
        QString name = "sklep", remark = "první\ndruhý";
    } area;
    using Column = GridColumn<Area>;
    const Column real("", 0, &Area::size), whole("", 0, &Area::pieces), date("", 0, &Area::day);
    const Column name("", 0, &Area::name), remark("", 0, &Area::remark);
    const Column computed = Column(real).formula(), counted = Column(whole).formula();
    const Column written = Column("", 0, &Area::formula).formula(&Area::size);
    const QVariant refused, march = QVariant::fromValue(DateDMY{5, 3, 2024});
    const std::tuple<Column, const char *, QVariant> cases[] = {
        {real, "1 234,5", 1234.5},
        {real, "2*3", refused},
        {Column(real).max(100), "99,5", 99.5},
        {Column(real).max(100), "100,5", refused},
        {whole, "255", 255},
        {whole, "256", refused},
        {whole, "-3", refused},
        {whole, "2,5", refused},
        {computed, "1 000*2,5", 2500.0},
        {computed, "2500,-", 2500.0},
        {computed, "", 0.0},
        {computed, "1.500,50", refused},
        {computed, "5/0", refused},
        {computed, "12,5*", refused},
        {computed, "12\t13", refused},
        {computed, "12\n13", refused},
        {counted, "16*16", refused},
        {written, "12,5 * 7", "12,5 * 7"},
        {written, "(3+4", refused},
        {written, "12^", refused},
        {name, " spíž\r\n", " spíž"},
        {name, "spíž\t12", refused},
        {name, "spíž\nkuchyně", refused},
        {remark, "první\ntřetí", "první\ntřetí"},
        {date, " 5. 3.2024", march},
        {date, "5.3.24", march},
        {date, "..", QVariant::fromValue(DateDMY())},
        {date, "31.13.2024", refused},
        {date, "1.1.2101", refused},
    };
    for (const auto &[column, text, value] : cases) {
        Cell cell;
        column.fill.front()(&area, cell);
        EXPECT_EQ(column.read(text, cell).value, value) << text;
    }
}
