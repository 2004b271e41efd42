// Ownership sheets and overviews come into the open valuation, and leave it.
#pragma once

#include <QStringList>

class Shell;

void addSheetCommands(Shell &shell);

// A valuation holds sheets or overviews, never both. False after telling the user so; adding doesn't look at that.
bool checkTakesSheets();
bool checkTakesOverviews();

// Takes files of ownership sheets in, after the user agreed.
void AddLVFilesToPosudek(const QStringList &paths);
// Takes files of overviews in, without a question.
void AddPVFilesToPosudek(const QStringList &paths);
// Loads what is new among the sheets and shows it.
void OnRefreshRUIAN();
