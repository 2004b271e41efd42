// The property chapters of a sample valuation as their reader meets them.
#pragma once

#include "foundation/job.h"
#include "reports/property/propertywriter.h"
#include "support/qt_print.h"
#include "support/sample_valuation.h"

#include <gmock/gmock.h>

class Printed {
public:
    // Of the whole open valuation, or of one card's property.
    Printed()
    {
        NemovitostiWordWriter(report, g_Posudek, g_DKarty, g_Posudek.metodika.SetupPrintPosudek).writeAllSheets();
    }
    explicit Printed(const DKartaBase &card) { writeCardChapter(report, g_Posudek, g_DKarty, {card.KU, card.IdKN}); }

    template <class Block> QList<Block> all() const
    {
        QList<Block> found;
        for (const Report::Block &block : report.blocks())
            if (const auto *wanted = std::get_if<Block>(&block))
                found += *wanted;
        return found;
    }
    // A line for each heading ("# …"), paragraph, row and picture, with "|" between the cells that hold anything and
    // plain blanks for those that don't break.
    QStringList lines() const
    {
        QStringList lines;
        for (const Report::Block &block : report.blocks())
            std::visit([&lines](const auto &own) { add(lines, own); }, block);
        return lines.replaceInStrings("\u00A0", " ");
    }
    std::string text() const { return lines().join('\n').toStdString(); }
    std::string log() const { return job.log().toStdString(); }

private:
    static void add(QStringList &lines, const Report::Heading &heading) { lines += "# " + heading.title; }
    static void add(QStringList &lines, const Report::Paragraphs &text) { lines += text.lines; }
    static void add(QStringList &lines, const Facts &facts)
    {
        for (const Fact &fact : facts)
            lines += fact.label + '|' + fact.value;
    }
    static void add(QStringList &lines, const Table &table)
    {
        for (const Table::Row &row : table.rows)
            lines += print::joined(row.cells, "|");
    }
    static void add(QStringList &lines, const Report::Figures &pictures)
    {
        for (const Figure &figure : pictures.figures)
            lines += (figure.draw ? "map: " : "photo: ") + figure.caption;
    }
    static void add(QStringList &, const auto &) {}

    Progress2 job;
    Report report{job};
};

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
