#include "foundation/diskaway.h"

#include "foundation/user.h"

#include <QDir>
#include <QMutex>

#include <algorithm>
#include <optional>

static QMutex mutex; // jobs create folders, too
static std::vector<WorkFolder> expected;

bool WorkFolder::isThere() const
{
    const QDir folder(path);
    if (content.isEmpty())
        return folder.exists() && !folder.isEmpty(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot);
    return std::ranges::any_of(content, [&](const QString &name) { return folder.exists(name); });
}

void expectWorkFolders(const std::vector<WorkFolder> &folders)
{
    const QMutexLocker lock(&mutex);
    expected = folders;
}

// One may lie in another, on a disk of its own.
static std::optional<WorkFolder> missingFolderAround(const QString &path)
{
    QMutexLocker lock(&mutex);
    const std::vector<WorkFolder> folders = expected;
    lock.unlock(); // a share may answer slowly
    const auto found = std::ranges::find_if(folders, [&](const WorkFolder &folder) {
        return (path + '/').startsWith(folder.path + '/') && !folder.isThere();
    });
    return found == folders.end() ? std::nullopt : std::optional(*found);
}

bool isDiskAway(const QString &path)
{
    return missingFolderAround(path).has_value();
}

bool waitForFolder(const WorkFolder &folder)
{
    while (!folder.isThere()) {
        const QString anything = folder.content.isEmpty() ? "libovolný soubor" : "složku " + folder.content.front();
        const QString question = "Adresář s vašimi daty teď chybí nebo je prázdný:\r\n\r\n"
                                 + QDir::toNativeSeparators(folder.path)
                                 + "\r\n\r\nNejspíš není připojený disk, na kterém leží. Připojte ho a zkuste to "
                                   "znovu.\r\n\r\n(Pokud má být "
                                   "opravdu prázdný, vytvořte v něm "
                                 + anything + ".)\r\n\r\nZkusit znovu ?";
        if (!user::confirm(question, "Nedostupný adresář", user::Icon::Question))
            return false;
    }
    return true;
}

bool waitForDisk(const QString &path)
{
    while (const auto missing = missingFolderAround(path))
        if (!waitForFolder(*missing))
            return false;
    return true;
}
