// The dialog in which the appraiser evaluates a risk, comments on a restriction or describes a condition of the price.
#pragma once

#include "foundation/text.h"
#include "toolkit/forms/dialog.h"

// What a text is written about.
struct RiskTopic {
    QString header;      // the kind of risk
    QString description; // which one it is
    QString details = {};
};

class RizikoDlg : public MyDialog {
    Q_OBJECT
public:
    enum Mode { Evaluation, Condition }; // each has ready texts of its own

    // Each keystroke goes into the text, so it is kept in whatever way the dialog is closed.
    RizikoDlg(Mode mode, const QString &title, const QString &icon, const RiskTopic &topic, Text<4000> &text,
              QWidget *parent = nullptr);

private:
    void addTopic(const RiskTopic &topic);
};
