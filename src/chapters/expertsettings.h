// The settings for experts' opinions while they are being changed. Nothing of the program's settings and of their
// signature files is lost before save(), and a draft that is never saved leaves no file behind.
#pragma once

#include "valuation/experts.h"

class ExpertSettingsDraft {
public:
    // Begins as a copy of g_ZPCfg.
    ExpertSettingsDraft() = default;
    ~ExpertSettingsDraft();
    ExpertSettingsDraft(const ExpertSettingsDraft &) = delete;

    ZP_Cfg settings = g_ZPCfg;

    // Copies a scan into the user's folder as the person's signature, or tells the user why not.
    void addSignature(ZP_Osoby &person, const QString &scan);
    void removePerson(std::size_t index);

    // Writes the settings and makes them the program's. False when they can't be written; the user knows then, and the
    // draft stays as it is.
    bool save();

private:
    bool isNamed(const QString &signature) const;

    QStringList copied;  // signature files that only the draft knows
    QStringList dropped; // those of removed persons
};

// Where the signature scan or the template of that name lies.
QString userFilePath(const QString &name);

// The path of one of the user's own texts for experts' opinions, such as "_ZP_Ukol.docx", which begins as an empty
// document. Empty when it can't be edited, and the user knows why.
QString prepareExpertText(const QString &name);

// True when the file can be written. Otherwise the user is told, with what he probably may not do: "ho upravovat".
bool checkEditable(const QString &path, const QString &deniedWork, const QString &caption);
