#include "views/valuation/groupdialog.h"

#include "foundation/user.h"
#include "valuation/open/valuationlist.h"

static constexpr int createButton = 1059;

PosudekGroupDlg::PosudekGroupDlg(QWidget *parent)
    : MyDialog(parent)
{
    setWindowTitle("Nová skupina ocenění");
    form.edit(1058, "Název skupiny (adresáře)   ", &groupName);
    form.label("Doporučení: volit krátký název skupiny (adresáře) bez mezer a diakritiky (max. 20 znaků).\nPodrobnější "
               "určení pak zapište do popisu skupiny.");
    form.edit(1082, "Textový popis skupiny", &description).fill();
    form.info(
        1300, "Skupina",
        "Skupiny jsou samostatně oddělené ve vlastním podadresáři (stejného názvu).\nV rámci skupiny / roku nelze "
        "mít duplicitní číslo.\nV různých skupinách se může stejné číslo vyskytovat.\n\nJsou přednastavené 2 "
        "základní skupiny:   OCENENI  a  TEST.");
    okButton(createButton, "  Vytvořit skupinu", "folder-new", [this] { OnConfirm(); });
    cancelButton(2, "  Storno");
    form.DataToControls();
}

void PosudekGroupDlg::OnDataChanged(int)
{
    form[createButton].setEnabled(!name().isEmpty(), "Nejdříve zadejte název skupiny.");
}

void PosudekGroupDlg::OnConfirm()
{
    if (!user::confirm(QString("Vytvořit skupinu ?\r\n\r\n%1\r\n\r\n(%2)").arg(name(), *description), "Skupina"))
        return;
    QString error;
    if (createGroup(name(), description, error))
        accept();
    else
        user::error(error, "Skupina");
}
