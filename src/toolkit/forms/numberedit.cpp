#include "toolkit/forms/numberedit.h"

#include "foundation/number.h"

#include <QMouseEvent>

static constexpr int gapBeforeUnit = 3;

void NumberEdit::setUnit(const QString &text)
{
    unit = text;
    makeRoomForUnit();
}

// Short units take the same room, so that the figures of boxes below each other stand in one column.
void NumberEdit::makeRoomForUnit()
{
    if (unit.isEmpty())
        return;
    const int width = std::max(fontMetrics().horizontalAdvance(unit), fontMetrics().height() * 5 / 4);
    setTextMargins(0, 0, gapBeforeUnit + width + 1, 0);
}

void NumberEdit::setMaximum(qint64 maximum)
{
    range = {0, maximum};
    setColumns(std::max(int(QString::number(maximum).size()), 4));
}

QString NumberEdit::textOf(const QVariant &value) const
{
    if (blankZero && value.toDouble() == 0)
        return {};
    if (value.typeId() != QMetaType::Double)
        return decimals < 0 ? value.toString() : groupDigits(value.toString());
    if (decimals < 0)
        return QString::number(value.toDouble(), 'g', 15);
    const QString text = FormatGroupedPrec(value.toDouble(), decimals);
    return isMoney && text.endsWith(".00") ? text.chopped(3) : text;
}

// Who clicks at a 0, or into the empty room before a figure, is about to type another one. Typed before the old digits,
// 7000 would become 70000.
void NumberEdit::mouseReleaseEvent(QMouseEvent *event)
{
    ValueEdit::mouseReleaseEvent(event);
    const bool isBefore =
        cursorPosition() == 0 && alignment() & Qt::AlignRight && event->position().x() < cursorRect().left();
    const bool isZero = value().toDouble() == 0 && text() == textOf(value());
    if (!isReadOnly() && !hasSelectedText() && (isBefore || isZero))
        selectAll();
}

void NumberEdit::paintEvent(QPaintEvent *event)
{
    ValueEdit::paintEvent(event);
    if (unit.isEmpty())
        return;
    QRect place = textPlace();
    place.setLeft(place.right() + 1 - textMargins().right() + gapBeforeUnit);
    Prompt{unit, look::Colour::Muted}.paint(this, place);
}

void NumberEdit::changeEvent(QEvent *event)
{
    ValueEdit::changeEvent(event);
    if (event->type() == QEvent::FontChange)
        makeRoomForUnit();
}

IntegerEdit::IntegerEdit(WholeRange range, QWidget *parent)
    : NumberEdit(parent)
{
    this->range = range;
    setColumns(10);
}

RealEdit::RealEdit(QWidget *parent)
    : NumberEdit(parent)
{
    setColumns(12);
}
