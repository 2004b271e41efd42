// "O programu": the program's version with its notes, and whose data and services it shows.
#pragma once

#include "toolkit/frame/informationdialog.h"

class AboutDialog : public InformationDialog {
    Q_OBJECT

public:
    // The notes are an RTF file; without it their place stays empty.
    explicit AboutDialog(const QString &notesPath, QWidget *parent = nullptr);
};
