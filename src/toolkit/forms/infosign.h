// A small sign beside a control that shows what it has to say when the mouse rests on it or clicks.
#pragma once

#include <QToolButton>

class InfoSign : public QToolButton {
    Q_OBJECT
public:
    explicit InfoSign(QWidget *parent = nullptr);
    void setText(const QString &text);
    // No higher than a line of text, so that the boxes of neighbouring groups begin at the same height.
    QSize sizeHint() const override;
};
