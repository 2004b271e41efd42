#include "toolkit/forms/checkbox.h"

#include <QStylePainter>

static constexpr int textFlags = Qt::AlignLeft | Qt::AlignTop | Qt::TextShowMnemonic | Qt::TextWordWrap;

namespace {

// What the style calls the parts of such a button.
struct Parts {
    QStyle::PixelMetric width, height, gap; // of the indicator, and behind it
    QStyle::SubElement place;
    QStyle::PrimitiveElement indicator;
};
constexpr Parts ofCheckBox = {QStyle::PM_IndicatorWidth, QStyle::PM_IndicatorHeight, QStyle::PM_CheckBoxLabelSpacing,
                              QStyle::SE_CheckBoxIndicator, QStyle::PE_IndicatorCheckBox};
constexpr Parts ofRadioButton = {QStyle::PM_ExclusiveIndicatorWidth, QStyle::PM_ExclusiveIndicatorHeight,
                                 QStyle::PM_RadioButtonLabelSpacing, QStyle::SE_RadioButtonIndicator,
                                 QStyle::PE_IndicatorRadioButton};

} // namespace

static const Parts &partsOf(const QAbstractButton &button)
{
    return qobject_cast<const QRadioButton *>(&button) ? ofRadioButton : ofCheckBox;
}

static int measure(const QAbstractButton &button, QStyle::PixelMetric part)
{
    return button.style()->pixelMetric(part, nullptr, &button);
}

// Where the text stands when the button is that wide.
QRect WrappedText::place(int width) const
{
    const int indent = measure(button, partsOf(button).width) + measure(button, partsOf(button).gap);
    const int room = std::max(width - indent, 40);
    return button.fontMetrics().boundingRect(QRect(indent, 0, room, 10000), textFlags, button.text());
}

int WrappedText::heightForWidth(int width) const
{
    return std::max(place(width).height(), measure(button, partsOf(button).height)) + 4;
}

void WrappedText::paint(QStyleOptionButton state) const
{
    QStylePainter painter(&button);
    const QStyle &style = *button.style();
    const QRect text = place(button.width());
    const int top = (button.height() - text.height()) / 2;

    // The box stands beside the first line.
    state.rect = QRect(0, top, button.width(), button.fontMetrics().height());
    state.rect = style.subElementRect(partsOf(button).place, &state, &button);
    painter.drawPrimitive(partsOf(button).indicator, state);
    const int hidden = style.styleHint(QStyle::SH_UnderlineShortcut, &state, &button) ? 0 : Qt::TextHideMnemonic;
    painter.drawItemText(text.translated(0, top).adjusted(0, 0, 1, 1), textFlags | hidden, button.palette(),
                         button.isEnabled(), button.text(), button.foregroundRole());
    if (!button.hasFocus())
        return;
    QStyleOptionFocusRect focus;
    focus.initFrom(&button);
    focus.rect = text.translated(0, top).adjusted(-4, -2, 4, 2);
    painter.drawPrimitive(QStyle::PE_FrameFocusRect, focus);
}
