// The box in which one of the coefficients K1 to K3 is named, with the menu of the usual names.
#pragma once

#include "toolkit/forms/form.h"

FormItem &addCoefficientName(Form &form, int id, const QString &label, const FieldRef &name, int textsId);
