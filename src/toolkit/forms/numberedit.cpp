#include "toolkit/forms/numberedit.h"

#include "foundation/number.h"

#include <QTimer>
#include <QValidator>

#include <charconv>

// Lets only some characters and blanks into a box, also when others are pasted with them.
class OnlyCharacters : public QValidator {
public:
    OnlyCharacters(const QString &allowed, QObject *parent)
        : QValidator(parent)
        , allowed(allowed)
    {
    }
    State validate(QString &input, int &position) const override
    {
        for (qsizetype i = input.size(); i-- > 0;) {
            if (allowed.contains(input[i]) || input[i].isSpace())
                continue;
            input.remove(i, 1);
            if (position > i)
                --position;
        }
        return Acceptable;
    }

private:
    QString allowed;
};

IntegerEdit::IntegerEdit(qint64 lowest, qint64 highest, QWidget *parent)
    : LineEdit(parent)
    , lowest(lowest)
    , highest(highest)
{
    setColumns(10);
    setMaxLength(20);
    setValidator(new OnlyCharacters(lowest < 0 ? "0123456789-" : "0123456789", this));
}

void IntegerEdit::setMaximum(qint64 maximum)
{
    lowest = 0;
    highest = maximum;
    const int digits = int(QString::number(maximum).size());
    setMaxLength(digits);
    setColumns(std::max(digits, 4));
}

void IntegerEdit::setValue(qint64 value)
{
    showText(blankZero && value == 0 ? QString() : QString::number(value));
}

std::optional<qint64> IntegerEdit::value() const
{
    QByteArray digits;
    for (const QChar c : text())
        if (!c.isSpace())
            digits += c.toLatin1();
    qint64 value = 0;
    const auto error = std::from_chars(digits.begin(), digits.end(), value).ec;
    if (error == std::errc::result_out_of_range || value < lowest || value > highest)
        return {};
    return value;
}

void IntegerEdit::leave()
{
    if (!value())
        // The focus is still on its way to the next control.
        QTimer::singleShot(0, this, &IntegerEdit::check);
    else if (isModified())
        setValue(*value());
}

bool IntegerEdit::check()
{
    if (value() || !isVisible())
        return true;
    refuse(QString("Vložte číslo mezi %1 a %2.").arg(lowest).arg(highest));
    return false;
}

RealEdit::RealEdit(QWidget *parent)
    : LineEdit(parent)
{
    setColumns(12);
    setValidator(new OnlyCharacters("0123456789-.,", this));
}

void RealEdit::setValue(double value)
{
    if (blankZero && value == 0)
        showText({});
    else
        showText(decimals < 0 ? QString::number(value, 'g', 15) : FormatGroupedPrec(value, decimals));
}

double RealEdit::value() const
{
    return numberFromText(text());
}

void RealEdit::leave()
{
    if (isModified())
        setValue(value());
}
