#include "views/analysis/land/install.h"

#include "toolkit/frame/commandids.h"
#include "views/analysis/land/chartview.h"
#include "views/analysis/land/landview.h"
#include "views/shell/shell.h"

void installLand(Shell &shell)
{
    shell.addValuationView<View_Pozemky>(ID_POSUDEK_POZEMKY, "Pozemky", "parcel",
                                         {Notice::SubjectChanged, Notice::MethodsChanged, Notice::ValuesChanged});
    shell.addValuationView<View_Prehledy>(ID_POSUDEK_PREHLEDY, "Přehledy", "view-statistics", {Notice::SubjectChanged});
}
