// The report on what panels on one building's roofs would deliver and cost.
#pragma once

#include "foundation/job.h"
#include "portfolio/solar/clientfile.h"
#include "portfolio/solar/solarrecord.h"

struct CUZK_RUIAN_Stavba;
struct LV_Item;
struct PM_Solar;

struct SolarReport {
    QString path;            // of the ".docx"
    QString buildingText;    // what the cadastre calls the building
    const Solar_Nem &record; // with its panels assigned
    const Solar_DORN &client;
    const CUZK_RUIAN_Stavba &building;
    const LV_Item &sheet;
    const PM_Solar &settings;
    QString mapPicture, roofPicture; // files; the second one is the orthophoto with the panels
};

// Why this computer can't write what the settings ask for; empty when it can.
QString obstacleToSolarReports(const PM_Solar &settings);

// The files that the settings ask for. The first one is opened: the PDF, unless the Word document is kept.
QStringList solarReportFiles(const QString &path, const PM_Solar &settings);
QStringList filesOfAnyFormat(const QString &path);

// Writes the Word document, its PDF or both, as the settings say, and touches no file of another format. The results
// are those of writeWordOutput (reports/output.h). It takes the job's first bar, so a batch gives it a Progress2 of its
// own. Any number of them may be written at once.
Progress2::Result WriteSolarReport(const SolarReport &solar, Progress2 &job);
// Makes the PDF beside a Word document that is there already, and leaves that as its user has edited it.
Progress2::Result convertSolarReport(const QString &path, Progress2 &job);
