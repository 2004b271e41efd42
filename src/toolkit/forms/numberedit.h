// Boxes for whole and for real numbers. toolkit/forms/typed.h tells how they are read.
#pragma once

#include "toolkit/forms/valueedit.h"

class NumberEdit : public ValueEdit {
    Q_OBJECT
public:
    // Shows the digits in groups, and a real number rounded to so many decimals; without this all its digits.
    void setGrouped(int shownDecimals) { decimals = shownDecimals; }
    // In groups, with both decimals or, where they are zeros, none.
    void setMoney() { decimals = 2, isMoney = true; }
    void setBlankZero(bool on) { blankZero = on; }
    // Stands in the box behind the number.
    void setUnit(const QString &text);
    // Only from 0 to this.
    void setMaximum(qint64 maximum);

protected:
    using ValueEdit::ValueEdit;

    QString textOf(const QVariant &value) const override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void changeEvent(QEvent *event) override;

    std::optional<WholeRange> range;

private:
    void makeRoomForUnit();

    int decimals = -1;
    bool isMoney = false;
    bool blankZero = false;
    QString unit;
};

class IntegerEdit : public NumberEdit {
    Q_OBJECT
public:
    explicit IntegerEdit(WholeRange range, QWidget *parent = nullptr);

protected:
    Typed read() const override { return typedWhole(text(), *range); }
};

class RealEdit : public NumberEdit {
    Q_OBJECT
public:
    explicit RealEdit(QWidget *parent = nullptr);

protected:
    Typed read() const override { return typedReal(text(), range); }
};
