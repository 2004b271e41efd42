#include "chapters/expertsettings.h"

#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/settingsfile.h"
#include "foundation/user.h"
#include "platform/documentlock.h"
#include "platform/platform.h"

#include <QDir>
#include <QFileInfo>
#include <QImageReader>

#include <cerrno>

QString userFilePath(const QString &name)
{
    return folders().user + '/' + name;
}

static void deleteSignatures(const QStringList &names)
{
    for (const QString &name : names)
        if (const QString path = existingPath(userFilePath(name)); QFileInfo(path).isFile())
            DeleteFileChecked(path);
}

ExpertSettingsDraft::~ExpertSettingsDraft()
{
    deleteSignatures(copied);
}

// The record must hold the whole name, and the ending tells the kind of picture.
static QString fittingName(const QFileInfo &scan)
{
    const QString ending = '.' + scan.suffix();
    Text<80> name = scan.fileName();
    if (*name != scan.fileName())
        name = scan.completeBaseName().left(name->size() - ending.size()) + ending;
    return name;
}

void ExpertSettingsDraft::addSignature(ZP_Osoby &person, const QString &scan)
{
    if (!QImageReader(scan).canRead())
        return user::error("Soubor není obrázek ve formátu JPG nebo PNG:\r\n\r\n" + QDir::toNativeSeparators(scan),
                           "Sken podpisu");
    const QString name = fittingName(QFileInfo(scan));
    if (dropped.contains(name))
        return user::error("Podpis tohoto názvu patří vymazané osobě a odstraní se až při uložení.\r\n\r\nNejprve "
                           "nastavení uložte, nebo soubor přejmenujte.",
                           "Sken podpisu");
    if (!CopyFileChecked(scan, userFilePath(name), true))
        return;
    copied += name;
    person.Podpis = name;
    settings.changed = true;
}

bool ExpertSettingsDraft::isNamed(const QString &signature) const
{
    return std::ranges::any_of(settings.Osoby, [&](const ZP_Osoby &person) { return *person.Podpis == signature; });
}

void ExpertSettingsDraft::removePerson(std::size_t index)
{
    const QString signature = settings.Osoby[index].Podpis;
    settings.Osoby.erase(settings.Osoby.begin() + std::ptrdiff_t(index));
    settings.changed = true;
    if (signature.isEmpty() || isNamed(signature))
        return;
    if (copied.removeOne(signature))
        deleteSignatures({signature});
    else
        dropped += signature;
}

bool ExpertSettingsDraft::save()
{
    // Not every difference is an edit: a natural person's capacity is set by the list that has no other.
    settings.changed |= !sameFields(settings, g_ZPCfg);
    if (!saveOwnChanges(settings, g_ZPCfg, settings.path))
        return false;
    g_ZPCfg = settings;
    copied.clear();
    dropped.removeIf([this](const QString &signature) { return isNamed(signature); }); // by a colleague
    deleteSignatures(std::exchange(dropped, {}));
    return true;
}

bool checkEditable(const QString &path, const QString &deniedWork, const QString &caption)
{
    if (CanWriteFile(path))
        return true;
    const auto lock = platform::lockOf(path);
    user::error(
        QString("Nelze editovat soubor\r\n\r\n%1\r\n\r\nPravděpodobně nemáte práva %2.\r\n\r\n%3")
            .arg(QDir::toNativeSeparators(path), deniedWork, lock ? lock->explanation() : platform::errorText(EACCES)),
        caption);
    return false;
}

QString prepareExpertText(const QString &name)
{
    const QString path = existingPath(userFilePath(name));
    const bool isReady = checkEditable(path, "ho upravovat", "Úprava šablony")
                         && (FileExists(path) || CopyFileChecked(programData("Sablony/_prazdny.docx"), path, true));
    return isReady ? path : QString();
}
