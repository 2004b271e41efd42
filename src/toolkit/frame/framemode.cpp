#include "toolkit/frame/framemode.h"

#include "toolkit/frame/ribbon.h"

void showCategories(Ribbon &ribbon, FrameMode mode, const ValuationNeeds &needs)
{
    const bool started = mode != FrameMode::Starting;
    const bool open = mode == FrameMode::Valuation;
    const std::pair<int, bool> categories[] = {
        {1000, true},                                                 // Úvod
        {1001, started},                                              // Ocenění
        {1002, open},                                                 // Údaje
        {1003, open && needs.developerProject},                       // Developerský projekt
        {1004, false},                                                // Nákladová hodnota
        {1005, open && (needs.developerProject || needs.comparison)}, // Analýza trhu
        {1006, open && needs.income},                                 // Analýza nájemného
        {1007, false},                                                // Pozemky
        {1008, open},                                                 // Závěr / Výstupy
        {1009, false},                                                // Protokoly
        {1010, started},                                              // ČÚZK KN
        {1011, open && needs.solar},                                  // FVE - Soláry
        {1012, open && needs.monitoring},                             // Monitoring
    };
    // The new ones first, so that there is always one to go to.
    for (const auto &[category, shown] : categories)
        if (shown)
            ribbon.setCategoryShown(category, true);
    for (const auto &[category, shown] : categories)
        if (!shown)
            ribbon.setCategoryShown(category, false);
}
