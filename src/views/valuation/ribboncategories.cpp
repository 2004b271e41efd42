#include "views/valuation/ribboncategories.h"

#include "toolkit/frame/commandids.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "views/shell/shell.h"

static void showCategories(Ribbon &ribbon, FrameMode mode, const PosudekMetodika &methodology)
{
    const bool started = mode != FrameMode::Starting;
    const bool open = mode == FrameMode::Valuation;
    const MetodikaCena &methods = methodology.soucasna;
    const bool compares = methodology.DeveloperskyProjekt || methods.Porovnavaci || methods.Porovnavaci_poz;
    const std::pair<CommandId, bool> categories[] = {
        {ID_TAB_UVOD, true},
        {ID_TAB_OCENENI, started},
        {ID_TAB_UDAJE, open},
        {ID_TAB_DEVELOPER, open && methodology.DeveloperskyProjekt},
        {ID_TAB_NAKLADY, false},
        {ID_TAB_SROVN, open && compares},
        {ID_TAB_NAJEM, open && (methods.Vynosova || methods.Vynosova_poz)},
        {ID_TAB_POZEMKY, false},
        {ID_TAB_ZAVER, open},
        {ID_TAB_PROTOKOLY, false},
        {ID_TAB_WSDP, started},
        {ID_TAB_FVE, open && methodology.Solar.ENABLE},
        {ID_TAB_MONITOR, open && methodology.Monitoring_ENABLE},
    };
    const CommandId current = ribbon.currentCategory();
    // The new ones first, so that there is always one to go to.
    for (const auto &[category, shown] : categories)
        if (shown)
            ribbon.setCategoryShown(category, true);
    for (const auto &[category, shown] : categories)
        if (!shown)
            ribbon.setCategoryShown(category, false);
    if (!ribbon.isCategoryShown(current))
        ribbon.setCurrentCategory(ID_TAB_OCENENI);
}

void linkRibbonCategories(Shell &shell)
{
    Ribbon &ribbon = shell.window().ribbon();
    const auto update = [&shell, &ribbon] { showCategories(ribbon, shell.mode(), *g_Posudek.metodika); };
    QObject::connect(&shell, &Shell::modeChanged, &shell, update);
    notices::receive({Notice::SolarSwitchChanged, Notice::MonitoringSwitchChanged}, &shell, update);
    notices::receive(Notice::MethodsChanged, &shell, [&ribbon, update] {
        ribbon.setCurrentCategory(ID_TAB_OCENENI);
        update();
    });
}
