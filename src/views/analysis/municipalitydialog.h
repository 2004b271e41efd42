// Chooses the municipality of a comparable, and perhaps its part.
#pragma once

#include "toolkit/forms/dialog.h"

struct PorovnavaciDB;

class ObecVyberDlg : public MyDialog {
    Q_OBJECT
public:
    // Both codes of the comparable are set when the dialog is accepted, and none otherwise. Its territory stays.
    explicit ObecVyberDlg(PorovnavaciDB &comparable, QWidget *parent = nullptr);
};
