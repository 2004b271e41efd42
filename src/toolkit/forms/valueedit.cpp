#include "toolkit/forms/valueedit.h"

#include "toolkit/forms/openinput.h"

#include <QKeyEvent>

class ValueEdit::Input : public OpenInput {
public:
    explicit Input(ValueEdit &edit)
        : edit(edit)
    {
        setBox(&edit);
    }
    QString problem() const override { return edit.read().problem; }

private:
    void store() override { edit.change(edit.read().value); }
    void restore() override { edit.change(edit.before); }
    void settle() override { edit.before = edit.current; }
    void finish() override { edit.endInput(); }
    void reveal() override { edit.selectAll(); }

    ValueEdit &edit;
};

ValueEdit::ValueEdit(QWidget *parent)
    : LineEdit(parent)
    , input(std::make_unique<Input>(*this))
{
    connect(this, &QLineEdit::textEdited, this, &ValueEdit::typed);
}

ValueEdit::~ValueEdit() = default;

void ValueEdit::setValue(const QVariant &value)
{
    if (input->isOpen() && value == current)
        return;
    input->close();
    current = before = value;
    showText(value.isValid() ? textOf(value) : QString());
}

void ValueEdit::typed()
{
    input->open();
    if (!isComplete())
        return change(before);
    const QVariant value = read().value;
    current = value.isValid() ? value : before;
    emit valueEdited();
}

void ValueEdit::change(const QVariant &value)
{
    if (std::exchange(current, value) != value)
        emit valueEdited();
}

void ValueEdit::choose(const QVariant &value)
{
    input->close();
    change(value);
    endInput();
}

void ValueEdit::endInput()
{
    const QString asTyped = text();
    setValue(current);
    if (hasFocus() && text() != asTyped)
        end(false); // where the user would go on
    emit inputEnded();
}

// Enter and Esc go on to the dialog afterwards.
void ValueEdit::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Escape && !input->problem().isEmpty())
        input->drop();
    if ((event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter) && !input->takeOver())
        return;
    LineEdit::keyPressEvent(event);
}
