#include "foundation/settingsfile.h"

#include "foundation/files.h"
#include "foundation/user.h"

#include <QDir>

QString sharedSettingsPath(const QString &folder, const QString &name)
{
    const QString own = folder + '/' + name, office = MakeAbsolutePath("CFG/" + name);
    return !FileExists(own) && FileExists(office) ? office : own;
}

void reportDamagedSettings(const QString &path)
{
    user::error("Soubor s nastavením je poškozený, jeho údaje chybí:\r\n\r\n" + QDir::toNativeSeparators(path)
                    + "\r\n\r\nNež ho program přepíše, uschová jeho kopii.",
                "Nastavení programu");
}
