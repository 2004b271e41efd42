// Lets the user choose a folder.
#pragma once

#include <QString>

class QWidget;

// Begins in the given folder; false leaves it as it was.
bool BrowseForFolder(QWidget *owner, const QString &title, QString &folder);
