#include "views/valuation/groupmovedialog.h"

#include "valuation/open/valuationlist.h"
#include "views/valuation/groupitems.h"

static QString namesOf(const std::vector<PosudekBase> &valuations)
{
    constexpr std::size_t mostNames = 15;
    QStringList names;
    for (const PosudekBase &valuation : valuations) {
        if (names.size() == mostNames) {
            names += QString("(a další, celkem %1)").arg(valuations.size());
            break;
        }
        names += listedName(valuation);
    }
    return names.join("\r\n");
}

GroupMoveDialog::GroupMoveDialog(const std::vector<PosudekBase> &valuations, QWidget *parent)
    : MyDialog(parent)
    , groupBefore(g_PosudkyList.FindSkupina())
    , chosen(groupBefore)
{
    setWindowTitle("Přesunout ocenění do jiné skupiny");
    form.combo("Skupina   ", &chosen, groupItems(false)).fill();
    form.info(QString("Vybraná ocenění: %1").arg(valuations.size()),
              namesOf(valuations)
                  + "\r\n\r\nNesmí být otevřený adresář ani žádný soubor z těchto ocenění v žádném programu.\r\nCo "
                    "přesunout nejde, zůstane na svém místě a program to vypíše.");
    moveButton = &okButton("Přesunout", "folder", {});
    cancelButton("  Storno");
    form.DataToControls();
}

QString GroupMoveDialog::group() const
{
    return g_PosudkyList.groups[std::size_t(chosen)].name;
}

void GroupMoveDialog::OnDataChanged(int)
{
    moveButton->setEnabled(chosen != groupBefore, "Nejdříve vyberte jinou skupinu.");
}
