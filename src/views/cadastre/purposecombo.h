// The purposes that a public authority names when it orders from the cadastre.
#pragma once

#include <QtGlobal>

class FormItem;

// Offers those that the office told at the last login; the code that is stored stays among them.
void FillUcelKodCombo(FormItem &combo, quint32 storedCode);
