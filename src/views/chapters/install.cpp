#include "views/chapters/install.h"

#include "toolkit/frame/commandids.h"
#include "views/chapters/conclusionview.h"
#include "views/chapters/methodologyview.h"
#include "views/chapters/monitoringview.h"
#include "views/chapters/photos/installphotos.h"
#include "views/chapters/places/installplaces.h"
#include "views/chapters/risks/pledgeview.h"
#include "views/chapters/risks/riskview.h"
#include "views/chapters/settings/installsettings.h"
#include "views/shell/shell.h"

void installChapters(Shell &shell)
{
    installPhotosAndSources(shell);
    installRisks(shell);
    installPledges(shell);
    installSettings(shell);
    installPlaces(shell);
    shell.addValuationView<View_Metodika>(ID_POSUDEK_METODIKA, "Metodika", "adjustlevels");
    shell.addValuationView<View_Monitor>(ID_MONITOR_CENY, "Ceny přehled", "price", {Notice::SubjectChanged});
    shell.addValuationView<View_Zaver>(ID_ZAVER_CENA, "Závěr", "price",
                                       {Notice::ValuesChanged, Notice::CardsChanged, Notice::SubjectChanged,
                                        Notice::PropertyListChanged, Notice::ValuedShareChanged});
}
