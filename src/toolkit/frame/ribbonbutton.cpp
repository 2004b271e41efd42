#include "toolkit/frame/ribbonbutton.h"

#include "toolkit/forms/openinput.h"
#include "toolkit/frame/ribbonmeasures.h"
#include "toolkit/look/look.h"

#include <QAction>
#include <QEvent>
#include <QMenu>
#include <QPainter>
#include <QStyleOptionFocusRect>

#include <algorithm>

static constexpr int padding = 7;
static constexpr int tallIcon = 24;
static constexpr int rowIcon = 16;
static constexpr int iconGap = 6;
static constexpr int arrowWidth = 12;
static constexpr int leastTallWidth = 54;

QStringList twoLines(const QString &text, const QFontMetrics &metrics)
{
    const QStringList words = text.split(' ', Qt::SkipEmptyParts);
    QStringList best{words.join(' ')};
    int narrowest = metrics.horizontalAdvance(best.first());
    for (int first = 1; first < words.size(); ++first) {
        const QStringList candidate{words.mid(0, first).join(' '), words.mid(first).join(' ')};
        const int width = std::max(metrics.horizontalAdvance(candidate[0]), metrics.horizontalAdvance(candidate[1]));
        if (width < narrowest) {
            narrowest = width;
            best = candidate;
        }
    }
    return best;
}

RibbonButton::RibbonButton(QAction *action, QWidget *parent)
    : QToolButton(parent)
    , action(action)
{
    if (!action->menu())
        exemptFromInput(this); // the command takes over what was typed itself
    setFocusPolicy(Qt::NoFocus);
    setToolTipDuration(30000);
    connect(this, &QToolButton::clicked, action, &QAction::trigger);
    connect(action, &QAction::changed, this, &RibbonButton::followAction);
    followAction();
}

RibbonButton::RibbonButton(const QString &text, const QIcon &icon, QWidget *parent)
    : QToolButton(parent)
{
    setFocusPolicy(Qt::NoFocus);
    setText(text);
    setIcon(icon);
}

void RibbonButton::followAction()
{
    setText(action->text());
    setIcon(action->icon());
    setToolTip(action->toolTip() == action->text() ? QString() : action->toolTip());
    setEnabled(action->isEnabled());
    setCheckable(action->isCheckable());
    setChecked(action->isChecked());
    if (action->menu() != menu()) {
        setMenu(action->menu());
        setPopupMode(InstantPopup);
    }
    updateGeometry();
    update();
}

bool RibbonButton::hasArrow() const
{
    return !action || menu();
}

void RibbonButton::setForm(Form newForm)
{
    form = newForm;
    update();
}

const QStringList &RibbonButton::lines() const
{
    if (wrapped != text() || wrappedLines.isEmpty()) {
        wrapped = text();
        wrappedLines = twoLines(wrapped, fontMetrics());
    }
    return wrappedLines;
}

int RibbonButton::widthIn(Form form) const
{
    const int arrow = hasArrow() ? arrowWidth : 0;
    if (form == Row)
        return padding + (icon().isNull() ? 0 : rowIcon + iconGap) + fontMetrics().horizontalAdvance(text()) + arrow
               + padding;
    int width = 0;
    for (const QString &line : lines())
        width = std::max(width, fontMetrics().horizontalAdvance(line) + (&line == &lines().last() ? arrow : 0));
    return std::max(leastTallWidth, padding + width + padding);
}

QSize RibbonButton::sizeHint() const
{
    return {widthIn(form), form == Tall ? 3 * ribbon::rowHeight : ribbon::rowHeight};
}

// A dialog that opens from the button's menu takes the mouse away, and nobody tells the button.
bool RibbonButton::event(QEvent *event)
{
    if (event->type() == QEvent::WindowDeactivate) {
        setAttribute(Qt::WA_UnderMouse, false);
        update();
    }
    return QToolButton::event(event);
}

void RibbonButton::changeEvent(QEvent *event)
{
    if (event->type() == QEvent::FontChange)
        wrappedLines.clear();
    QToolButton::changeEvent(event);
}

void RibbonButton::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const bool pressed = isDown() || (menu() && menu()->isVisible());
    const QRectF frame = QRectF(rect()).adjusted(1.5, 0.5, -1.5, -0.5);
    if (pressed || isChecked() || (isEnabled() && underMouse()) || hasFocus()) {
        painter.setPen(pressed || isChecked() ? look::colour(look::Colour::Active)
                                              : look::colour(look::Colour::Border));
        painter.setBrush(pressed || isChecked() ? look::colour(look::Colour::Selection)
                                                : look::colour(look::Colour::Ground));
        painter.drawRoundedRect(frame, 4, 4);
    }
    if (hasFocus()) {
        QStyleOptionFocusRect option;
        option.rect = rect().adjusted(1, 0, -1, 0);
        style()->drawPrimitive(QStyle::PE_FrameFocusRect, &option, &painter);
    }
    const QColor colour = palette().color(QPalette::WindowText);
    if (form == Tall)
        paintTall(painter, colour);
    else
        paintRow(painter, colour);
}

void RibbonButton::paintTall(QPainter &painter, const QColor &colour)
{
    const int lineHeight = fontMetrics().height();
    icon().paint(&painter, QRect((width() - tallIcon) / 2, 7, tallIcon, tallIcon), Qt::AlignCenter,
                 isEnabled() ? QIcon::Normal : QIcon::Disabled);
    painter.setPen(colour);
    int top = 7 + tallIcon + 5;
    for (const QString &line : lines()) {
        const bool withArrow = hasArrow() && &line == &lines().last();
        const QRect place(0, top, width() - (withArrow ? arrowWidth : 0), lineHeight);
        painter.drawText(place, Qt::AlignCenter, line);
        if (withArrow) {
            const int end = place.center().x() + fontMetrics().horizontalAdvance(line) / 2;
            paintArrow(painter, {end + arrowWidth - 4, top + lineHeight / 2}, colour);
        }
        top += lineHeight;
    }
}

void RibbonButton::paintRow(QPainter &painter, const QColor &colour)
{
    int left = padding;
    if (!icon().isNull()) {
        icon().paint(&painter, QRect(left, (height() - rowIcon) / 2, rowIcon, rowIcon), Qt::AlignCenter,
                     isEnabled() ? QIcon::Normal : QIcon::Disabled);
        left += rowIcon + iconGap;
    }
    painter.setPen(colour);
    painter.drawText(QRect(left, 0, width() - left, height()), Qt::AlignLeft | Qt::AlignVCenter, text());
    if (hasArrow())
        paintArrow(painter, {left + fontMetrics().horizontalAdvance(text()) + 8, height() / 2}, colour);
}

void RibbonButton::paintArrow(QPainter &painter, const QPoint &centre, const QColor &colour)
{
    painter.setPen(QPen(colour, 1.2, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    const QPointF middle = QPointF(centre) + QPointF(0.5, 0.5);
    const QPointF points[] = {middle + QPointF(-3, -1), middle + QPointF(0, 2), middle + QPointF(3, -1)};
    painter.drawPolyline(points, 3);
}
