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

// Tells below the control, without stopping the user, that it has taken no more than so many characters.
void showLengthLimit(QWidget *control, int maxLength);

class LineEdit : public QLineEdit {
    Q_OBJECT
public:
    explicit LineEdit(QWidget *parent = nullptr);

    // As wide as so many characters.
    void setColumns(int columns);
    // Grows beyond that for a longer text: a figure that is cut reads as another one.
    void setFitsText();
    void setPrompt(const Prompt &prompt);
    // Shows the text; the caret, the selection and what can be undone stay when it is already shown.
    void showText(const QString &text);

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

protected:
    // Within the frame.
    QRect textPlace() const;
    void paintEvent(QPaintEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;

private:
    int columns = 20;
    bool fitsText = false;
    Prompt prompt;
    int leftAt = -1; // where the caret stood in a text that now shows its beginning
};
