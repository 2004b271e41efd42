#include "views/chapters/photos/protocollist.h"

#include "foundation/user.h"
#include "toolkit/frame/documents.h"
#include "toolkit/grid/grid.h"
#include "valuation/open/openvaluation.h"
#include "valuation/protocols.h"
#include "views/chapters/photos/protocolview.h"

namespace {
enum Control { OpenButton = 1060, NewButton = 1059, DeleteButton = 1063 };
}

static std::vector<const Protokol *> allProtocols()
{
    std::vector<const Protokol *> protocols;
    for (const auto &protocol : g_Posudek.protokoly->list())
        protocols.push_back(protocol.get());
    return protocols;
}

View_ProtokolList::View_ProtokolList(Documents &documents, QWidget *parent)
    : MyFormView(parent)
    , documents(documents)
    , grid(new Grid)
{
    g_Posudek.protokoly->load(g_Posudek.folders.protokoly);

    using Column = GridColumn<Protokol>;
    grid->setRecords(allProtocols,
                     {Column("Číslo protokolu", 120, &Protokol::Poradi).ungrouped(),
                      Column("Datum", 100, &Protokol::Vyhotoveni),
                      Column("Poznámka", 400, &Protokol::Poznamka).stretch()},
                     [](const Protokol &protocol, GridRow &row) { row.id = protocol.Poradi; });
    grid->setEmptyText("Zatím žádný protokol.\n\nZaložte ho tlačítkem Nový protokol.");
    connect(grid, &Grid::selectionChanged, this, &View_ProtokolList::enableButtons);
    connect(grid, &Grid::doubleClicked, this, &View_ProtokolList::OnOpen);

    form.button(OpenButton, "Otevřít protokol", "document-open", [this] { OnOpen(); });
    form.button(NewButton, "Nový protokol", "document-new", [this] { OnNew(); }).beside();
    form.button(DeleteButton, "Vymazat protokol", "edit-delete", [this] { OnDelete(); }).beside();
    form.add(1166, {}, grid).named("Protokoly").fill();
    enableButtons();
}

// A protocol may have been changed in its own window meanwhile.
void View_ProtokolList::showEvent(QShowEvent *event)
{
    grid->refresh();
    MyFormView::showEvent(event);
}

void View_ProtokolList::Fill(quint32 selected)
{
    grid->refresh();
    grid->clearSelection();
    grid->selectId(selected);
    grid->setFocus();
    enableButtons();
}

void View_ProtokolList::enableButtons()
{
    for (const int button : {OpenButton, DeleteButton})
        form[button].setEnabled(!grid->selectedRows().empty(), "Nejdříve vyberte protokol.");
}

void View_ProtokolList::OnOpen()
{
    if (const quint64 number = grid->currentId())
        notices::post(Notice::OpenProtocol, {.number = number});
}

void View_ProtokolList::OnNew()
{
    const quint32 number = g_Posudek.protokoly->nextNumber();
    const user::Answer answer = user::show({.caption = "Nový protokol",
                                            .heading = QString("Vytvořit protokol č. %1").arg(number),
                                            .icon = user::Icon::Question,
                                            .buttons = user::Buttons::YesNo});
    if (answer == user::Answer::Yes && g_Posudek.protokoly->add(g_Posudek.folders.protokoly, number) == 0)
        Fill(number);
}

void View_ProtokolList::OnDelete()
{
    const auto number = quint32(grid->currentId());
    const user::Answer answer =
        user::show({.text = "Vymazání protokolu je nevratné !\r\n\r\nPokud jde o poslední protokol v pořadí, tak ho "
                            "lze následně vytvořit a vyplnit znovu.\r\n\r\nPokud je otevřený nějaký soubor protokolu "
                            "(např. Word výstup), tak vymazání selže.",
                    .caption = "Vymazat protokol",
                    .heading = QString("VYMAZAT protokol č. %1").arg(number),
                    .icon = user::Icon::Error,
                    .buttons = user::Buttons::YesNo});
    if (answer != user::Answer::Yes)
        return;
    // Its window goes first, since that saves into the protocol's folder.
    QWidget *window = documents.find(View_Protokol_Tabs::kind, QString::number(number));
    if (window && !documents.close(window))
        return;
    if (g_Posudek.protokoly->remove(g_Posudek.folders.protokoly, number) == 0)
        Fill(0);
}
