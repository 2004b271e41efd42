// What a person types is never lost or changed silently. A box or cell whose text has still to be read is an open
// input. It is taken over before anything else happens: when the keyboard leaves it, before a click elsewhere or a
// shortcut, and before every command, save and closing:
//
//     if (!takeOverInput())
//         return;
//
// A text that can't be read is refused: the user is told once and stays in the box with the text as he typed it, and
// the record has the value from before that input. Texts and lists of forms need none of this: their records have each
// keystroke at once.
#pragma once

#include <QObject>
#include <QPointer>

class QAction;
class QFocusEvent;
class QWidget;

// Takes over what is open within the widget, or in any window; false when it was refused.
[[nodiscard]] bool takeOverInput(const QWidget *within = nullptr);
// For what leads nowhere else, as saving: the records get what was typed, and the user types on where he was. False when it
// was refused.
[[nodiscard]] bool storeInput();
// Gives the records what can be read so far, without a message; the user types on.
void keepInput();
// Whether something was typed that its record doesn't have yet.
bool hasNewInput();
// For a window that closes whatever was typed: takes over what can be read, and drops the rest without a message.
void abandonInput(const QWidget *within);
// This button can be pressed whatever was typed, as a dialog's cancel button.
void exemptFromInput(QWidget *button);
// This shortcut takes over what was typed itself.
void exemptFromInput(QAction *action);

// Scrolls whatever the control stands in.
void bringIntoSight(QWidget *control);

class OpenInput : public QObject {
public:
    ~OpenInput() override;

    bool isOpen() const { return state != State::Closed; }
    // The user begins to type.
    void open();
    // Forgets the input without touching its record.
    void close();

    // Ends the input with its value in the record; false when it was refused. This and the next two may destroy it.
    bool takeOver();
    void keep();
    // Stores a text that can be read. One that can't, typed later, brings this value back and no older one.
    void keepForGood();
    // Ends the input with the value from before in the record.
    void drop();

    // Why the text can't be read, for the user; empty when it can.
    virtual QString problem() const = 0;
    QWidget *box() const { return widget; }

protected:
    void setBox(QWidget *box) { widget = box; }

    // Gives the record the value of the text, or that from before the input. Both may come several times.
    virtual void store() = 0;
    virtual void restore() = 0;
    // The stored value is now the one from before the input.
    virtual void settle() {}
    // The input has ended.
    virtual void finish() = 0;
    // Brings the box into sight and selects its text.
    virtual void reveal() = 0;

    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    enum class State { Closed, Open, Storing, Refusing };

    bool write(bool typed);
    void end();
    void refuse(const QString &reason);
    void enter();
    void focusLost(const QFocusEvent &event);
    bool leadsAway(const QObject *watched, const QEvent &event) const;

    QPointer<QWidget> widget;
    State state = State::Closed;
};
