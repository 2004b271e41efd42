// The commands that carry an analysis from one valuation to another in a zip archive.
#pragma once

#include "analysis/archive.h"

class Shell;

void installAnalysisArchives(Shell &shell);

// Both work on the open valuation, ask first and tell what has failed.
void saveAnalysisArchive(AnalysisKind kind);
void loadAnalysisArchive(AnalysisKind kind, const QString &path);
