// Small arithmetic formulas that people type into number cells, such as 12,5*3+4,2.
#pragma once

#include <QByteArray>
#include <QString>

enum class FormulaError {
    None = 0,
    DivisionByZero = 1,
    UnknownSymbol = 2,
    BracketNotClosed = 3,
    BracketNotOpened = 4,
    UnexpectedValue = 5,    // or the end, or a bracket, where the other kind is expected
    UnexpectedOperator = 7, // of the wrong kind for its place
    TooManyOperators = 8,
    TooManyValues = 9,
    MissingOperand = 10,
    OutsideDomain = 11, // an operand that the function isn't defined for, or a result beyond all numbers
    CharacterNotClosed = 12,
};

struct FormulaResult {
    double value = 0; // 0 after any error
    FormulaError error = FormulaError::None;
};

// With comma or full stop as decimal separator.
FormulaResult formulaResultOf(const QString &text);

// The same for a text in Windows-1250 with the full stop as decimal separator.
FormulaResult FormulaParse(const QByteArray &text);
