// A small sign beside a control that shows what it has to say when the mouse rests on it or clicks.
#pragma once

#include <QToolButton>

class InfoSign : public QToolButton {
    Q_OBJECT
public:
    explicit InfoSign(QWidget *parent = nullptr);
    void setText(const QString &text);
    // No higher than a line of text, or groups beside each other would begin at different heights.
    QSize sizeHint() const override { return {QToolButton::sizeHint().width(), iconSize().height()}; }
};
