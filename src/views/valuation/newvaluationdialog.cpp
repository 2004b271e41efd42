#include "views/valuation/newvaluationdialog.h"

#include "foundation/net/services.h"
#include "foundation/user.h"
#include "platform/webpage.h"
#include "toolkit/forms/infobox.h"
#include "views/valuation/groupitems.h"

#include <QKeyEvent>
#include <QLineEdit>

namespace {

struct ModeTexts {
    const char *caption, *heading, *explanation, *button, *icon;
    const char *question = nullptr, *danger = nullptr; // before an existing valuation is touched
};

constexpr ModeTexts modes[] = {
    {"Nové ocenění", "Vytvořit nové ocenění",
     "Číslo ocenění se nesmí opakovat v rámci roku a skupiny.\r\nNázev ocenění je obvykle jen pro účely přehledné "
     "evidence ocenění.\r\nMetodika některých bank (např. FIO) může vyžadovat pojmenování ocenění určitým "
     "způsobem.\r\n(název se pak použije při odesílání dat bance).",
     "Vytvořit ocenění", "document-new"},
    {"Přejmenovat / přesunout ocenění", "Přejmenovat / přesunout ocenění",
     "V rámci přejmenování / přesunu lze:\r\n - Přesunout ocenění do jiné skupiny.\r\n - Změnit číslo ocenění (pokud "
     "nové číslo není obsazené).\r\n - Změnit název ocenění.\r\n\r\nNesmí být otevřený adresář ani žádný soubor z "
     "tohoto ocenění v žádném programu (jinak může přesun selhat).",
     "Přejmenovat", "edit-rename", "Přejmenovat / přesunout posudek", "přejmenování selže!"},
    {"Zkopírovat ocenění", "Zkopírovat ocenění",
     "Zkopíruje ocenění (původní je zachováno) kopie musí:\r\n - Změnit skupinu.\r\n - Změnit číslo ocenění (pokud "
     "nové číslo není obsazené).\r\n   (alespoň jedno z toho, nebo oboje).\r\n - Změnit název ocenění.",
     "Zkopírovat", "edit-copy", "Zkopírovat posudek", "kopírování může selhat!"},
};

// The controls that are looked for again.
enum Control {
    FirstNumber = 1007,
    SecondNumber = 1008,
    Year = 1064,
    Group = 1053,
    Explanation = 1300,
    TakeFirst = 1301,
    TakeSecond = 1302,
    EmptyNumber = 1303,
};

} // namespace

static constexpr char emptyNumberText[] = "Prázdné číslo se počítá jako 0. Následující číslo doplníte šipkou dolů.";

PosudekNewDlg::PosudekNewDlg(Mode mode, const PosudekBase &identity, QWidget *parent)
    : MyDialog(parent)
    , mode(mode)
    , before(identity)
    , entered(identity)
{
    const quint32 thisYear = quint32(QDate::currentDate().year());
    if (mode == New)
        entered.rok = thisYear;
    g_PosudkyList.LoadSkupinySeznam();
    group = g_PosudkyList.FindSkupina();
    if (g_PosudkyList.groups[std::size_t(group)].deleted)
        group = 0;
    groupBefore = group;

    const ModeTexts &texts = modes[mode];
    setWindowTitle(texts.caption);
    form.group(" Číslo ");
    form.edit(FirstNumber, {}, &entered.cislo1).blankZero().columns(16);
    form.label(" / ").beside();
    form.edit(SecondNumber, {}, &entered.cislo2).named("Druhé číslo").blankZero().columns(16).beside();
    form.label(" / ").beside();
    form.combo(Year, {}, &entered.rok, ComboItems::numbers(entered.rok, std::max(entered.rok, thisYear + 1)))
        .named("Rok")
        .beside()
        .info("Číslo ocenění.\n\nVolitelně lze použít číslování v jedné řadě (druhé číslo se nevyplní)\nnebo použít "
              "dvě čísla.\n\nKontroluje se unikátnost čísla v rámci skupiny a roku.\n\nPozději lze číslo změnit "
              "přejmenováním ocenění.\n\nPro některé banky (ČS) se může předávat pouze jedno číslo i když odhadce "
              "použije obě.");
    if (mode == New)
        form.label(EmptyNumber, emptyNumberText);
    form.group(" Název ");
    form.edit(1058, {}, &entered.nazev)
        .fill()
        .info("Název ocenění.\n\nNázev je pro účely přehledné evidence ocenění.\n\nTento název se nikde v tisku "
              "ocenění neobjeví.");
    form.plain();
    form.combo(Group, "Skupina   ", &group, groupItems(false)).fill();
    form.label(1404, "Pokud chcete novou skupinu - lze ji založit v seznamu ocenění.");
    form.info(Explanation, texts.heading, texts.explanation);
    if (mode != Rename)
        offerNumbers();
    if (mode == New)
        addGuide();
    okButton(1059, texts.button, texts.icon, [this] { OnConfirm(); });
    cancelButton(2, "  Storno");
    form.DataToControls();
    if (mode != Rename)
        SuggestNumbers();
}

void PosudekNewDlg::addGuide()
{
    const QString address = services().valuationGuide;
    if (!address.isEmpty())
        form[Explanation].widget<InfoBox>()->setLink(address, [address] { platform::openWebPage(address); });
}

void PosudekNewDlg::OnDataChanged(int id)
{
    if (id == Group)
        g_PosudkyList.group = g_PosudkyList.groups[std::size_t(group)].name;
    if (mode != Rename && (id == Group || id == Year))
        SuggestNumbers();
    if (mode == New) // no line moves for it
        form[EmptyNumber].setText(form[FirstNumber].text().isEmpty() ? emptyNumberText : " ");
}

// An empty box stays 0, so what it proposes is taken over by the button beside it or by the arrow key.
void PosudekNewDlg::offerNumbers()
{
    for (const int id : {FirstNumber, SecondNumber}) {
        const int button = id == FirstNumber ? TakeFirst : TakeSecond;
        form[id].sideButton(button, "tools-wizard", "Doplnit následující číslo  (v prázdném poli také šipkou dolů)",
                            [this, id] { takeSuggestion(id); });
        form[button].widget()->setFocusPolicy(Qt::NoFocus); // Tab goes on to the next box
        form[id].widget()->installEventFilter(this);
    }
}

void PosudekNewDlg::SuggestNumbers()
{
    const auto largest = GetNextPosudekNumber(g_PosudkyList.groups[std::size_t(group)].name, entered.rok);
    next = {largest.cislo1 + 1, largest.cislo2 + 1};
    form[FirstNumber].prompt(QString("Následující %1").arg(next.cislo1));
    form[SecondNumber].prompt(QString("Následující %1").arg(next.cislo2));
}

void PosudekNewDlg::takeSuggestion(int id)
{
    form[id].enterText(QString::number(id == FirstNumber ? next.cislo1 : next.cislo2));
    form[id].setFocus();
}

bool PosudekNewDlg::eventFilter(QObject *object, QEvent *event)
{
    if (event->type() == QEvent::KeyPress && static_cast<QKeyEvent *>(event)->key() == Qt::Key_Down)
        for (const int id : {FirstNumber, SecondNumber})
            if (form[id].widget() == object && form[id].text().isEmpty()) {
                takeSuggestion(id);
                return true;
            }
    return MyDialog::eventFilter(object, event);
}

bool PosudekNewDlg::hasNewNumber() const
{
    return entered.cislo1 != before.cislo1 || entered.cislo2 != before.cislo2 || entered.rok != before.rok;
}

bool PosudekNewDlg::hasNewPlace() const
{
    return group != groupBefore || hasNewNumber();
}

void PosudekNewDlg::refuse(const std::vector<PosudekHead> &others)
{
    QString text = "Ocenění s tímto číslem už existuje!\r\n";
    for (const PosudekHead &other : others)
        text += "\r\n" + listedName(other);
    if (mode == New && !entered.cislo1)
        text += QString("\r\n\r\n") + emptyNumberText;
    user::error(text, "Chyba");
    form[FirstNumber].setFocus();
    form[FirstNumber].widget<QLineEdit>()->selectAll();
}

// Whoever says No finds everything as he has typed it.
bool PosudekNewDlg::agrees(const QString &groupName) const
{
    if (mode == New)
        return true;
    const ModeTexts &texts = modes[mode];
    const QString groupNameBefore = g_PosudkyList.groups[std::size_t(groupBefore)].name;
    return user::confirm(
        QString("%1 ?\r\n\r\n%2 %3\r\nna\r\n%4 %5\r\n\r\nPosudek ani jakýkoli z adresářů nebo souborů "
                "posudku nesmí být otevřen žádným programem - jinak %6\r\n")
            .arg(texts.question, groupNameBefore, listedName(before), groupName, listedName(entered), texts.danger),
        texts.question, user::Icon::Warning);
}

void PosudekNewDlg::OnConfirm()
{
    const QString groupName = g_PosudkyList.groups[std::size_t(group)].name;
    entered.nazev = entered.nazev->trimmed();
    if (mode != Rename || hasNewPlace()) {
        if (const auto others = CheckPosudekNumberFree(groupName, entered); !others.empty())
            return refuse(others);
    } else if (entered.nazev == before.nazev) {
        user::error("Není zadána žádná změna v identifikaci ocenění.", "Chyba");
        return;
    }
    if (!agrees(groupName))
        return;
    g_PosudkyList.group = groupName;
    accept();
}
