#include "views/chapters/settings/settingsdialog.h"

#include "chapters/expertsettings.h"
#include "foundation/user.h"
#include "toolkit/forms/openinput.h"

SettingsDialog::SettingsDialog(const QString &title, const QString &path, QWidget *parent)
    : MyDialog(parent)
    , isEditable(checkEditable(path, "nastavení upravovat", "Změna nastavení"))
{
    setWindowTitle(title);
    setEnterMovesFocus();
}

void SettingsDialog::finish()
{
    const auto saveAndClose = [this] {
        if (save())
            accept();
    };
    okButton(1002, "Uložit", "document-save", saveAndClose).setVisible(isEditable);
    cancelButton(2, "Zpět");
    SetReadOnly(!isEditable);
    form.DataToControls();
}

void SettingsDialog::reject()
{
    keepInput(); // an open cell is a change, too
    if (!isChanged() || user::confirm("Ukončit bez uložení provedených změn ?", "Nastavení", user::Icon::Warning))
        MyDialog::reject();
}
