// Check boxes and radio buttons whose text breaks into lines where a form is narrow.
#pragma once

#include <QCheckBox>
#include <QRadioButton>
#include <QStyleOptionButton>

// What both have in common.
class WrappedText {
public:
    explicit WrappedText(QAbstractButton &button)
        : button(button)
    {
    }

    int heightForWidth(int width) const;
    void paint(QStyleOptionButton state) const;

private:
    QRect place(int width) const;

    QAbstractButton &button;
};

template <class Button> class WrappingButton : public Button {
public:
    explicit WrappingButton(const QString &text, QWidget *parent = nullptr)
        : Button(text, parent)
    {
        QSizePolicy policy(QSizePolicy::Preferred, QSizePolicy::Minimum); // a fixed height would be that of one line
        policy.setHeightForWidth(true);
        this->setSizePolicy(policy);
    }

    bool hasHeightForWidth() const override { return true; }
    int heightForWidth(int width) const override { return wrapped.heightForWidth(width); }
    QSize minimumSizeHint() const override
    {
        const QSize size = this->sizeHint();
        return {std::min(size.width(), 160), size.height()};
    }

protected:
    void paintEvent(QPaintEvent *) override
    {
        QStyleOptionButton state;
        this->initStyleOption(&state);
        wrapped.paint(state);
    }
    bool hitButton(const QPoint &position) const override { return this->rect().contains(position); }

private:
    const WrappedText wrapped{*this};
};

using CheckBox = WrappingButton<QCheckBox>;
