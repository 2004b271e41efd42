// The property chapters of a sample valuation as their reader meets them.
#pragma once

#include "datacard/card.h"
#include "reports/property/propertywriter.h"
#include "reports/sections/written.h"
#include "support/sample_valuation.h"
#include "valuation/methodology.h"

inline void writeAll(Report &report)
{
    NemovitostiWordWriter(report, g_Posudek, g_DKarty, g_Posudek.metodika->SetupPrintPosudek).writeAllSheets();
}

inline auto chapterOf(const DKartaBase &card)
{
    return [&card](Report &report) { writeCardChapter(report, g_Posudek, g_DKarty, {card.KU, card.IdKN}); };
}

inline QStringList linesOf(const Written &written)
{
    return QString::fromStdString(written.text).split('\n');
}

template <class Block> QList<Block> blocksOf(const std::function<void(Report &)> &write)
{
    Progress2 job;
    Report report(job);
    write(report);
    QList<Block> found;
    for (const Report::Block &block : report.blocks())
        if (const auto *wanted = std::get_if<Block>(&block))
            found += *wanted;
    return found;
}

// Turns on what the samples leave off in a building's card.
inline void useEverything(DKartaStavba &house)
{
    house.Vymery.K1 = house.Vymery.K2 = house.Vymery.K3 = true;
    house.Vynosova.K1 = house.Vynosova.K2 = house.Vynosova.K3 = true;
    house.PozOdpocet = {.Odpocet = true, .vymera = 41.5, .cena_m2 = 1333.33};
    house.PozOdpocet.Calculate();
    house.NakladovaP.rozdelit = true;
    house.NakladovaP.cast_vymera = 55;
    house.NakladovaP.cast_cena_m2 = 310.45;
    house.Nakladova.pripojky_proc_set = house.Nakladova.pripojky_opotrebeni_set = true;
    house.Nakladova.pripojky_proc = 7.5;
    house.Nakladova.pripojky_opotrebeni = 41;
    house.CenyRekap.SB_stav = DKarta_Ceny::BothStates;
    house.Provedeni.rozestavenost = DKarta_Provedeni::ByElements;
    house.Provedeni.Konstrukce.at(1).Dokonceno = 35;
    house.Provedeni.Konstrukce.at(1).Naklady = 640'000;
    house.Provedeni.Recalculate();
}
