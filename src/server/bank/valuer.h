// Who values, as the bank is told: the person whom its settings name for a company, else the user or his contact.
#pragma once

#include <QString>

struct ValuerAtBank {
    QString name; // "Ing. Novák Jan Ph.D.", or that of the company
    QString firstName, surname;
};
ValuerAtBank valuerAtBank();
