// The base of all dialogs: a form, and a row of buttons below it. Ctrl+Enter presses the primary one of them from wherever
// the user is, and so does Ctrl+S.
#pragma once

#include "toolkit/forms/form.h"

#include <QDialog>

class QHBoxLayout;
class QShortcut;

class MyDialog : public QDialog {
    Q_OBJECT
public:
    explicit MyDialog(QWidget *parent = nullptr);

    int DoModalWithTitle(const QString &title);
    void SetReadOnly(bool readOnly) { form.SetReadOnly(readOnly); }
    void done(int result) override;

protected:
    // The user changed the control with that id; 0 after all of them were shown.
    virtual void OnDataChanged(int /*id*/) {}

    // The button that ends the work, and that Enter presses; not before the open input is taken over. Without an
    // action it accepts the dialog.
    FormItem &okButton(int id, const QString &text, const QString &icon, std::function<void()> action = {});
    FormItem &cancelButton(int id, const QString &text);
    // Any other button of the row.
    FormItem &lowerButton(int id, const QString &text, const QString &icon, std::function<void()> action);
    // A short text at the left end of the row.
    FormItem &lowerLabel(int id, const QString &text);
    // The same without a number, see toolkit/forms/form.h.
    FormItem &okButton(const QString &text, const QString &icon, std::function<void()> action = {})
    {
        return okButton(0, text, icon, std::move(action));
    }
    FormItem &cancelButton(const QString &text) { return cancelButton(0, text); }
    FormItem &lowerButton(const QString &text, const QString &icon, std::function<void()> action)
    {
        return lowerButton(0, text, icon, std::move(action));
    }
    FormItem &lowerLabel(const QString &text) { return lowerLabel(0, text); }
    // Enter goes on to the next control; only a button closes the dialog.
    void setEnterMovesFocus() { enterMovesFocus = true; }
    // Its primary button sends or buys something, which nobody means by Ctrl+S.
    void setSavesNothing();
    // Makes room for controls that have just been shown, as far as the screen has it.
    void growWithForm();

    void keyPressEvent(QKeyEvent *event) override;
    void showEvent(QShowEvent *event) override;

    Form form;

private:
    FormItem &addButton(int id, const QString &text, const QString &icon, std::function<void()> action);
    void pressPrimaryButton();
    void enterFirstField();
    QSize fittingSize();

    QHBoxLayout *buttons;
    QShortcut *saveKey;
    bool enterMovesFocus = false;
};
