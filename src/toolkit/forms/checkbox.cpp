#include "toolkit/forms/checkbox.h"

#include <QStyleOptionButton>
#include <QStylePainter>

static constexpr int textFlags = Qt::AlignLeft | Qt::AlignTop | Qt::TextShowMnemonic | Qt::TextWordWrap;

CheckBox::CheckBox(const QString &text, QWidget *parent)
    : QCheckBox(text, parent)
{
    QSizePolicy policy(QSizePolicy::Preferred, QSizePolicy::Minimum); // a fixed height would be that of one line
    policy.setHeightForWidth(true);
    setSizePolicy(policy);
}

// Where the text stands when the box is that wide.
QRect CheckBox::textRect(int width) const
{
    const int indent = style()->pixelMetric(QStyle::PM_IndicatorWidth, nullptr, this)
                       + style()->pixelMetric(QStyle::PM_CheckBoxLabelSpacing, nullptr, this);
    const int room = std::max(width - indent, 40);
    return fontMetrics().boundingRect(QRect(indent, 0, room, 10000), textFlags, text());
}

int CheckBox::heightForWidth(int width) const
{
    return std::max(textRect(width).height(), style()->pixelMetric(QStyle::PM_IndicatorHeight, nullptr, this)) + 4;
}

QSize CheckBox::minimumSizeHint() const
{
    const QSize size = sizeHint();
    return {std::min(size.width(), 160), size.height()};
}

void CheckBox::paintEvent(QPaintEvent *)
{
    QStylePainter painter(this);
    QStyleOptionButton option;
    initStyleOption(&option);
    const QRect place = textRect(width());
    const int top = (height() - place.height()) / 2;

    // The box stands beside the first line.
    option.rect = QRect(0, top, width(), fontMetrics().height());
    option.rect = style()->subElementRect(QStyle::SE_CheckBoxIndicator, &option, this);
    painter.drawPrimitive(QStyle::PE_IndicatorCheckBox, option);
    const int hidden = style()->styleHint(QStyle::SH_UnderlineShortcut, &option, this) ? 0 : Qt::TextHideMnemonic;
    painter.drawItemText(place.translated(0, top).adjusted(0, 0, 1, 1), textFlags | hidden, palette(), isEnabled(),
                         text(), foregroundRole());
    if (!hasFocus())
        return;
    QStyleOptionFocusRect focus;
    focus.initFrom(this);
    focus.rect = place.translated(0, top).adjusted(-4, -2, 4, 2);
    painter.drawPrimitive(QStyle::PE_FrameFocusRect, focus);
}
