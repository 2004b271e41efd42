// Where the program's data lie. The application fills this in at start-up; an empty path means that the folder
// is not known, and nothing may then be written, cleaned or deleted in it.
#pragma once

#include <QString>

struct Folders {
    QString cfg;  // shared settings
    QString data; // the valuations
    QString kn;   // what came from the cadastre: LV, PV, LISTINY ...
    QString mapCache;
    QString ruianCache;
    QString user; // the user's own templates and settings
    QString exports;
    QString temp;
    QString own; // on this computer and shared with nobody: passwords and keys
};

Folders &folders();

// A file in the folder `own`; empty while that isn't known.
QString ownFile(const QString &name);

// A file of the program's own data, such as programData("Sablony/Sablona.docx") below BIN/DATA.
QString programData(const QString &relative);
