// The picture of a bank in the dialogs that are about it.
#pragma once

#include <QSize>

class Form;

// Adds it in that size; it stays hidden when the program has no file of it.
void addBankLogo(Form &form, quint64 ICO, const QSize &size);
