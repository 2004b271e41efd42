#include "toolkit/forms/lineedit.h"

#include "foundation/user.h"

#include <QFocusEvent>
#include <QPainter>
#include <QStyle>
#include <QStyleOptionFrame>

void Prompt::paint(QWidget *control, const QRect &place) const
{
    QPainter painter(control);
    painter.setPen(look::colour(control->isEnabled() ? colour : look::Colour::Faint));
    const QString shown = control->fontMetrics().elidedText(text, Qt::ElideRight, place.width());
    painter.drawText(place, Qt::AlignLeft | Qt::AlignVCenter | Qt::TextSingleLine, shown);
}

LineEdit::LineEdit(QWidget *parent)
    : QLineEdit(parent)
{
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
}

void LineEdit::setColumns(int number)
{
    columns = number;
    updateGeometry();
}

void LineEdit::setPrompt(const Prompt &shown)
{
    prompt = shown;
    setAccessibleDescription(prompt.text);
    updateGeometry();
    update();
}

void LineEdit::showText(const QString &shown)
{
    if (shown != text()) {
        setText(shown);
        setCursorPosition(0);
    }
}

QSize LineEdit::sizeHint() const
{
    const QSize frame = QLineEdit::minimumSizeHint() - QSize(fontMetrics().maxWidth(), 0);
    const int text = std::max(columns * fontMetrics().averageCharWidth(), fontMetrics().horizontalAdvance(prompt.text));
    return {frame.width() + text + 8, QLineEdit::sizeHint().height()};
}

QSize LineEdit::minimumSizeHint() const
{
    const QSize size = sizeHint();
    return {std::min(size.width(), 80), size.height()};
}

void LineEdit::focusOutEvent(QFocusEvent *event)
{
    QLineEdit::focusOutEvent(event);
    if (event->reason() != Qt::PopupFocusReason && event->reason() != Qt::ActiveWindowFocusReason)
        leave();
}

void LineEdit::refuse(const QString &reason)
{
    user::warn(reason);
    setFocus();
    selectAll();
}

void LineEdit::paintEvent(QPaintEvent *event)
{
    QLineEdit::paintEvent(event);
    if (prompt.text.isEmpty() || !text().isEmpty())
        return;
    QStyleOptionFrame frame;
    initStyleOption(&frame);
    prompt.paint(this, style()->subElementRect(QStyle::SE_LineEditContents, &frame, this).adjusted(2, 0, 0, 0));
}
