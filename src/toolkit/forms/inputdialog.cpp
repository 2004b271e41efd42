#include "toolkit/forms/inputdialog.h"

#include <QLineEdit>

static constexpr int inputBox = 1007;

InputDlg::InputDlg(const QString &caption, const QString &prompt, QWidget *parent)
    : MyDialog(parent)
{
    setWindowTitle(caption);
    form.label(1245, prompt);
    form.edit(inputBox, {}).font(1.4, 600).columns(40).fill();
    okButton(1, "OK", "dialog-ok");
    cancelButton(2, "Storno");
}

void InputDlg::hideText()
{
    form[inputBox].widget<QLineEdit>()->setEchoMode(QLineEdit::Password);
}

void InputDlg::accept()
{
    value = form[inputBox].text();
    MyDialog::accept();
}
