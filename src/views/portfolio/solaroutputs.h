// What the commands of the panel "Výstup" do, each after its question: the photovoltaic reports of valued buildings,
// their workbook, and the list of their codes. An output is opened only when this run has written it.
#pragma once

// The report of the building that is selected.
void writeSelectedFveReport();
enum class FveReports { All, OnlyNew };
void writeAllFveReports(FveReports which);
void writeFveWorkbook();
void writeRuianList();
