// A box whose text stands for a value: a number or a day. Its value follows each keystroke, and is that from before the
// input while the text can't be read. toolkit/forms/openinput.h tells how the input ends.
#pragma once

#include "toolkit/forms/lineedit.h"
#include "toolkit/forms/typed.h"

#include <memory>

class ValueEdit : public LineEdit {
    Q_OBJECT
public:
    ~ValueEdit() override;

    // Shows the value, or nothing for an invalid one. What is being typed stays, unless this is another value.
    void setValue(const QVariant &value);
    const QVariant &value() const { return current; }

signals:
    void valueEdited();
    void inputEnded();

protected:
    explicit ValueEdit(QWidget *parent);

    virtual Typed read() const = 0;
    virtual QString textOf(const QVariant &value) const = 0;
    // False for a text that may be only the beginning of another value, and so counts no sooner than it is taken over.
    virtual bool isComplete() const { return true; }

    const QVariant &valueBefore() const { return before; }
    // The user has given the value by other means than typing.
    void choose(const QVariant &value);
    void keyPressEvent(QKeyEvent *event) override;

private:
    class Input;

    void typed();
    void change(const QVariant &value);
    void endInput();

    QVariant current, before;
    const std::unique_ptr<Input> input;
};
