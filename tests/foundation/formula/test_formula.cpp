#include "foundation/formula/formula.h"

#include <gtest/gtest.h>

TEST(Formula, IsWorkedOut)
{
    const std::pair<const char *, double> cases[] = {
        // what people type
        {"12,5*3+4,2", 41.7},
        {" (2 + 3) * 4 ", 20},
        {"1e3", 1000},
        {".5", 0.5},
        {"0,33333333333333333333333333333333*3", 1}, // pasted from a calculator
        // what binds tighter, and in which order
        {"2^3^2", 64},
        {"-2^2", 4},
        {"-3!", -6},
        {"2*1:30", 180},
        {"1+2?", 1},
        {"3 max 1+5", 6},
        {"10-2-3", 5},
        // the longest symbol wins, and a sign has two meanings
        {"!0 != 5!", 1},
        {"3<<3", 27},
        {"54>>3", 6},
        {"exp1", 2.718281828459045},
        {"sin(90 deg)", 1},
        {"7\\2", 3},
        {"2**0.5", 1.4142135623730951},
        {"3 root 27", 3},
        {"fact 3", 6},
        {"6 band 3 bor 8", 10},
        {"~0", -1},
        // other bases and characters
        {"$FF", 255},
        {"@17", 15},
        {"#101", 5},
        {"$A.8", 10.5},
        {"'AB'", 16706},
        {"ucase 'ab'", 16706},
        {"'''", 39},
    };
    for (const auto &[text, value] : cases)
        EXPECT_DOUBLE_EQ(formulaResultOf(text).value, value) << text;
}

TEST(Formula, ErrorsGiveZero)
{
    const QByteArray manyBrackets = QByteArray(30, '(') + '1' + QByteArray(30, ')');
    const std::pair<QByteArray, FormulaError> cases[] = {
        {"10/0", FormulaError::DivisionByZero},
        {"0 root 5", FormulaError::DivisionByZero},
        {"abc", FormulaError::UnknownSymbol},
        {"$", FormulaError::UnknownSymbol},
        {"(1+2", FormulaError::BracketNotClosed},
        {"1+2)", FormulaError::BracketNotOpened},
        {"1 000", FormulaError::UnexpectedValue},
        {"", FormulaError::UnexpectedValue},
        {"2*", FormulaError::UnexpectedValue},
        {"*2", FormulaError::UnexpectedOperator},
        {"'a' ucase", FormulaError::UnexpectedOperator},
        {manyBrackets, FormulaError::TooManyOperators},
        {"171!", FormulaError::OutsideDomain},
        {"(-8)^(1/3)", FormulaError::OutsideDomain},
        {"2147483648 & 1", FormulaError::OutsideDomain},
        {"log 0", FormulaError::OutsideDomain},
        {"5%0", FormulaError::OutsideDomain},
        {"'a", FormulaError::CharacterNotClosed},
    };
    for (const auto &[text, error] : cases) {
        const FormulaResult result = FormulaParse(text);
        EXPECT_EQ(result.error, error) << text.constData();
        EXPECT_EQ(result.value, 0) << text.constData();
    }
}

TEST(Formula, RandomNumbersFollowTheirSequence)
{
    EXPECT_EQ(formulaResultOf("rnd*65536").value, 74);
    EXPECT_EQ(formulaResultOf("rnd*65536").value, 5624);
}
