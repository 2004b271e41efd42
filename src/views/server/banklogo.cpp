#include "views/server/banklogo.h"

#include "toolkit/forms/form.h"
#include "toolkit/forms/picturebox.h"
#include "views/valuation/bankfiles.h"

void addBankLogo(Form &form, quint64 ICO, const QSize &size)
{
    constexpr int id = 1206;
    auto *logo = new PictureBox;
    logo->setFixedSize(size);
    form.add(id, {}, logo).setVisible(logo->LoadImageFile(bankLogoPath(ICO)));
}
