#include "toolkit/forms/lineedit.h"

#include "toolkit/forms/altletters.h"

#include <QApplication>
#include <QFocusEvent>
#include <QPainter>
#include <QStyle>
#include <QStyleOptionFrame>
#include <QToolTip>

void Prompt::paint(QWidget *control, const QRect &place) const
{
    QPainter painter(control);
    painter.setPen(control->isEnabled() ? look::colour(colour)
                                        : QApplication::palette().color(QPalette::Disabled, QPalette::Text));
    const QString shown = control->fontMetrics().elidedText(text, Qt::ElideRight, place.width());
    painter.drawText(place, Qt::AlignLeft | Qt::AlignVCenter | Qt::TextSingleLine, shown);
}

void showLengthLimit(QWidget *control, int maxLength)
{
    static constexpr int shownFor = 3000; // ms; it covers the next control
    QToolTip::showText(control->mapToGlobal(QPoint(0, control->height() - look::wideSpacing)),
                       QString("Delší text se sem nevejde (nejvyšší počet znaků: %1).").arg(maxLength), control, {},
                       shownFor);
}

LineEdit::LineEdit(QWidget *parent)
    : QLineEdit(parent)
{
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    ignoreAltLetters(*this);
    connect(this, &QLineEdit::inputRejected, this, [this] {
        if (inputMask().isEmpty())
            showLengthLimit(this, maxLength());
    });
}

void LineEdit::setFitsText()
{
    fitsText = true;
    connect(this, &QLineEdit::textChanged, this, &QWidget::updateGeometry);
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
    const int needed = fontMetrics().horizontalAdvance(fitsText ? text() : prompt.text);
    QFont plain = font();
    plain.setWeight(QFont::Normal); // a bold result ends where the boxes above it do
    return {frame.width() + std::max(columns * QFontMetrics(plain).averageCharWidth(), needed) + 8,
            QLineEdit::sizeHint().height()};
}

QSize LineEdit::minimumSizeHint() const
{
    const QSize size = sizeHint();
    return fitsText ? size : QSize(std::min(size.width(), 80), size.height());
}

QRect LineEdit::textPlace() const
{
    QStyleOptionFrame frame;
    initStyleOption(&frame);
    return style()->subElementRect(QStyle::SE_LineEditContents, &frame, this);
}

void LineEdit::paintEvent(QPaintEvent *event)
{
    QLineEdit::paintEvent(event);
    if (!prompt.text.isEmpty() && text().isEmpty())
        prompt.paint(this, textPlace().adjusted(2, 0, 0, 0));
}

void LineEdit::focusInEvent(QFocusEvent *event)
{
    if (const int caret = std::exchange(leftAt, -1); caret >= 0 && event->reason() != Qt::MouseFocusReason)
        setCursorPosition(caret);
    QLineEdit::focusInEvent(event);
}

// A long text is read from its beginning, unless the user only looks into another window or a menu.
void LineEdit::focusOutEvent(QFocusEvent *event)
{
    QLineEdit::focusOutEvent(event);
    const bool comesBack = event->reason() == Qt::ActiveWindowFocusReason || event->reason() == Qt::PopupFocusReason;
    if (comesBack || fontMetrics().horizontalAdvance(text()) <= textPlace().width() - look::spacing)
        return;
    leftAt = cursorPosition();
    setCursorPosition(0);
}
