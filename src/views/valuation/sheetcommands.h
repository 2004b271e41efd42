// Ownership sheets and overviews come into the open valuation, and leave it.
#pragma once

#include <QStringList>

class Shell;

void addSheetCommands(Shell &shell);

// Takes files of ownership sheets in, after the user agreed.
void AddLVFilesToPosudek(Shell &shell, const QStringList &paths);
// Loads what is new among the sheets and shows it.
void OnRefreshRUIAN();
