// Folders with the user's work may lie on a disk that isn't always there, such as an office's share. While it is away, such
// a folder is missing, or an empty place that waits for its disk. What the program made there would vanish from everybody's
// sight when the disk returns, so it makes nothing and offers to try again.
#pragma once

#include <QString>
#include <QStringList>

#include <vector>

struct WorkFolder {
    QString path;
    QStringList content; // of which it always has something; empty when any content will do

    // Whether there is anything of what it always has.
    bool isThere() const;
};

// These have been seen with their content. From now on nothing is created in one that has lost it.
void expectWorkFolders(const std::vector<WorkFolder> &folders);
// Whether the path lies in such a folder, whose disk is away.
bool isDiskAway(const QString &path);

// While the folder isn't there, names it and asks whether to try again. False when the user gives up.
bool waitForFolder(const WorkFolder &folder);
// The same for the expected folders in which the path lies.
bool waitForDisk(const QString &path);
