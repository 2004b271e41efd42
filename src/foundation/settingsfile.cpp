#include "foundation/settingsfile.h"

#include "foundation/user.h"

#include <QDir>

void reportDamagedSettings(const QString &path)
{
    user::error("Soubor s nastavením je poškozený, jeho údaje chybí:\r\n\r\n" + QDir::toNativeSeparators(path)
                    + "\r\n\r\nNež ho program přepíše, uschová jeho kopii.",
                "Nastavení programu");
}
