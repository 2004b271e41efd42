// Who values, as the bank is told: whom the settings name for a company, else the report's author or his contact.
#pragma once

#include "valuation/reportauthor.h"

struct ValuerAtBank {
    QString name; // "Ing. Novák Jan Ph.D.", or that of the company
    QString firstName, surname;
};
ValuerAtBank valuerAtBank(const ReportAuthor &author);
