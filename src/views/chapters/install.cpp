#include "views/chapters/install.h"

#include "views/chapters/installphotos.h"
#include "views/chapters/installplaces.h"
#include "views/chapters/installsettings.h"
#include "views/chapters/pledgeview.h"
#include "views/chapters/riskview.h"
#include "views/shell/shell.h"

void installChapters(Shell &shell)
{
    installPhotosAndSources(shell);
    installRisks(shell);
    installPledges(shell);
    installSettings(shell);
    installPlaces(shell);
}
