#include "toolkit/forms/checkbox.h"

#include <QStylePainter>

static constexpr int textFlags = Qt::AlignLeft | Qt::AlignTop | Qt::TextShowMnemonic | Qt::TextWordWrap;

WrappedText::WrappedText(QAbstractButton &button)
    : button(button)
    , isRadio(qobject_cast<QRadioButton *>(&button))
{
}

// Where the text stands when the button is that wide.
QRect WrappedText::place(int width) const
{
    const auto measure = [this](QStyle::PixelMetric ofRadio, QStyle::PixelMetric ofBox) {
        return button.style()->pixelMetric(isRadio ? ofRadio : ofBox, nullptr, &button);
    };
    const int indent = measure(QStyle::PM_ExclusiveIndicatorWidth, QStyle::PM_IndicatorWidth)
                       + measure(QStyle::PM_RadioButtonLabelSpacing, QStyle::PM_CheckBoxLabelSpacing);
    const int room = std::max(width - indent, 40);
    return button.fontMetrics().boundingRect(QRect(indent, 0, room, 10000), textFlags, button.text());
}

int WrappedText::heightForWidth(int width) const
{
    const auto indicator = isRadio ? QStyle::PM_ExclusiveIndicatorHeight : QStyle::PM_IndicatorHeight;
    return std::max(place(width).height(), button.style()->pixelMetric(indicator, nullptr, &button)) + 4;
}

void WrappedText::paint(QStyleOptionButton state) const
{
    QStylePainter painter(&button);
    const QStyle &style = *button.style();
    const QRect text = place(button.width());
    const int top = (button.height() - text.height()) / 2;

    // The box stands beside the first line.
    state.rect = QRect(0, top, button.width(), button.fontMetrics().height());
    state.rect =
        style.subElementRect(isRadio ? QStyle::SE_RadioButtonIndicator : QStyle::SE_CheckBoxIndicator, &state, &button);
    painter.drawPrimitive(isRadio ? QStyle::PE_IndicatorRadioButton : QStyle::PE_IndicatorCheckBox, state);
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
