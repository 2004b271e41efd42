#include "toolkit/forms/browse.h"

#include <QFileDialog>

bool BrowseForFolder(QWidget *owner, const QString &title, QString &folder)
{
    const QString chosen = QFileDialog::getExistingDirectory(owner, title, folder);
    if (!chosen.isEmpty())
        folder = chosen;
    return !chosen.isEmpty();
}
