#include "views/chapters/settings/identitydialog.h"

#include "foundation/settingsfile.h"
#include "views/valuation/personrows.h"

IdentityDialog::IdentityDialog(QWidget *parent)
    : SettingsDialog("Zpracovatel", g_UserIdentity.path, parent)
{
    const PersonIds ids;
    form.group("Zpracovatel ocenění")
        .info("Zpracovatel ocenění\r\n\r\nFirma nebo osoba, která s programem pracuje. Uvádí se jako autor ocenění.");
    addClientRows(form, ids, identity, identity.changed);
    form[ids.search].setEnabled(isEditable);
    form.check(1204, "fyzická osoba", &AresSubjekt::pravni_osoba);

    form.group("Kontaktní osoba");
    ContactPerson &contact = identity.kontakt;
    addNameRow(form, {1344, 1237, 1238, 1345},
               {&contact.titulPredJmenem, &contact.jmeno, &contact.prijmeni, &contact.titulZaJmenem});
    finish();
}

bool IdentityDialog::save()
{
    if (!saveOwnChanges(identity, g_UserIdentity, identity.path))
        return false;
    g_UserIdentity = identity;
    return true;
}
