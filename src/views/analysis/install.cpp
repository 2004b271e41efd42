#include "views/analysis/install.h"

#include "analysis/analysiswiring.h"
#include "views/shell/shell.h"

void installAnalysis(Shell &shell)
{
    connectAnalyses(&shell);
}
