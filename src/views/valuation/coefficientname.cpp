#include "views/valuation/coefficientname.h"

FormItem &addCoefficientName(Form &form, int id, const QString &label, const FieldRef &name, int textsId)
{
    static constexpr IdText usualNames[] = {
        {1, "umístění"}, {2, "velikost"}, {3, "technický stav"}, {4, "kvalita ploch"}};
    return form.edit(id, label, name)
        .fill()
        .userTexts(textsId, "metody_koeficienty", UserTextPlace::Replace, usualNames);
}
