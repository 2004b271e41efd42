// The button "search in the company register" of a form.
#pragma once

class QWidget;
struct AresSubjekt;

// Looks a company up by its number, or else by the name of the company or person, where the user chooses among the
// hits. True when the subject was replaced by what the register says; otherwise the user knows why not.
bool lookUpInRegister(AresSubjekt &subject, QWidget *button);
