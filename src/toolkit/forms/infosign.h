// A small sign beside a control. The mouse over it, a click or the keyboard show what it has to say.
#pragma once

#include <QToolButton>

class InfoSign : public QToolButton {
    Q_OBJECT
public:
    explicit InfoSign(QWidget *parent = nullptr);
    void setText(const QString &text);
};
