// Keeps the file of a report. It is paid for, so it is written before anybody looks into it, and only then moved:
//
//     LV/LV_<territory>_<number>_<report>.xml, and the sheet's PDF under the same stem
//     PV/PV_<person>_<report>.xml
//     CENY/CENY-[732630]_2020-09-12_[Prachatice].zip
//     LISTINY/<deed>_V-1234_2020-101.pdf
//     _SESTAVY/sestava-<report>.<format>     whatever else, what can't be read, or what couldn't be moved yet
//     _SESTAVY/odpoved-<report>.txt          an answer without a readable file, until there is one
#pragma once

#include "wsdp/orderrecord.h"

struct WsdpSavedFile {
    quint64 report = 0;
    WsdpKind kind = WsdpKind::Other; // by its content
    QString path;
    QString problem; // why it isn't at its place yet, for people
};

// Saves the file and notes it in its record. Nothing, with the reason in error, when it could be written nowhere.
std::optional<WsdpSavedFile> saveReportFile(WsdpOrderRecord record, const QString &format, const QByteArray &content,
                                            QString &error);

// Only a sheet's XML file tells both its number and its id, so its PDF learns them from there.
void tellPdfItsSheet(quint64 report, const WsdpOrderRecord &sheet);

// Moves the user's saved files that couldn't come to their places before. Returns those that now have.
std::vector<WsdpSavedFile> sortWaitingFiles(const WsdpAccount &account);

// Returns where it lies.
QString keepUnreadableAnswer(const WsdpOrderRecord &record, const QByteArray &answer);
void removeUnreadableAnswer(const WsdpOrderRecord &record);
