// One line of text, with a prompt while it is empty.
#pragma once

#include "toolkit/look/look.h"

#include <QLineEdit>

// What a control shows in the place of its text while it has none.
struct Prompt {
    QString text;
    look::Colour colour = look::Colour::Faint;

    // Draws the prompt into the place of the text.
    void paint(QWidget *control, const QRect &place) const;
};

class LineEdit : public QLineEdit {
    Q_OBJECT
public:
    explicit LineEdit(QWidget *parent = nullptr);

    // As wide as so many characters.
    void setColumns(int columns);
    void setPrompt(const Prompt &prompt);
    // Shows the text; the caret, the selection and what can be undone stay when it is already shown.
    void showText(const QString &text);

    // False when the text can't be used; the user has been told then, and is back in the box.
    virtual bool check() { return true; }

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

protected:
    // The user goes on to another control.
    virtual void leave() {}
    void focusOutEvent(QFocusEvent *event) override;
    // Tells what is wrong and takes the user back into the box.
    void refuse(const QString &reason);
    void paintEvent(QPaintEvent *event) override;

private:
    int columns = 20;
    Prompt prompt;
};
