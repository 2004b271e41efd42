#include "views/analysis/install.h"

#include "analysis/analysiswiring.h"
#include "views/analysis/archivecommands.h"
#include "views/analysis/comparablesview.h"
#include "views/analysis/evaluationview.h"
#include "views/shell/shell.h"

void installAnalysis(Shell &shell)
{
    connectAnalyses(&shell);
    addComparablesViews(shell);
    installAnalysisArchives(shell);
    addEvaluationViews(shell);
}
