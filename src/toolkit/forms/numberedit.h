// Boxes for whole and for real numbers. Blanks are ignored and a comma counts as decimal separator.
#pragma once

#include "toolkit/forms/lineedit.h"

#include <optional>

// A whole number. What lies outside the range has no value: when the user leaves the box he is told, and stays in it.
class IntegerEdit : public LineEdit {
    Q_OBJECT
public:
    IntegerEdit(qint64 lowest, qint64 highest, QWidget *parent = nullptr);

    // Only from 0 to this.
    void setMaximum(qint64 maximum);
    void setBlankZero(bool on) { blankZero = on; }

    void setValue(qint64 value);
    std::optional<qint64> value() const;
    bool check() override;

protected:
    void leave() override;

private:
    qint64 lowest, highest;
    bool blankZero = false;
};

class RealEdit : public LineEdit {
    Q_OBJECT
public:
    explicit RealEdit(QWidget *parent = nullptr);

    // Shows the number rounded to so many decimals, its digits in groups; without this all its digits.
    void setGrouped(int shownDecimals) { decimals = shownDecimals; }
    void setBlankZero(bool on) { blankZero = on; }

    void setValue(double value);
    double value() const;

protected:
    void leave() override;

private:
    int decimals = -1;
    bool blankZero = false;
};
