#include "views/map/searchdialog.h"

#include "cadastre/codelists.h"
#include "cadastre/registers/territorytables.h"
#include "foundation/joined.h"
#include "map/layers/search.h"
#include "toolkit/grid/grid.h"

#include <QKeyEvent>

static constexpr int numberBox = 1098;

static ComboItems areaChoices()
{
    ComboItems choices;
    for (const CUZK_RUIAN_Manager::Area &area : g_RuianManager.registered())
        choices.append({area->KOD, QString("%1  %2").arg(area->KOD).arg(KU_Table.name(area->KOD))});
    return choices;
}

MapSearchDlg::MapSearchDlg(Mode mode, QWidget *parent)
    : MyDialog(parent)
    , mode(mode)
    , grid(new Grid)
{
    using Column = GridColumn<>;
    setWindowTitle(mode == Parcel ? "Vyhledat parcelu" : "Vyhledat stavbu");
    if (mode == Parcel)
        grid->setColumns({Column("P.č.", 80), Column("Druh", 160).stretch(), Column("Využití", 160).stretch(),
                          Column("Výměra", 80).rightAligned(), Column("Stavba", 160)});
    else
        grid->setColumns({Column("Stavba", 80), Column("Využití", 160).stretch(), Column("Adresa", 260).stretch(),
                          Column("Identif. parcela", 120)});
    grid->setMinimumSize(700, 8 * look::rowHeight);
    connect(grid, &Grid::doubleClicked, this, [this](int row) {
        grid->select(row);
        OnOK();
    });

    form.edit(numberBox, mode == Parcel ? "Číslo parcely" : "Č.p. nebo č.e.", &typed).columns(10);
    if (mode == Parcel)
        form[numberBox].prompt("např. 418/2");
    form.combo(1045, "Katastrální území", &KU, areaChoices()).beside().fill();
    form.add(1166, {}, grid).fill();
    form[numberBox].widget()->installEventFilter(this);
    okButton(1, "Mapa", "map", [this] { OnOK(); });
    cancelButton(2, "Zpět");
    form.DataToControls();
}

// The hands stay on the keyboard: from the number, the arrow leads into what was found.
bool MapSearchDlg::eventFilter(QObject *object, QEvent *event)
{
    if (event->type() != QEvent::KeyPress || static_cast<QKeyEvent *>(event)->key() != Qt::Key_Down
        || parcelOfRow.empty())
        return MyDialog::eventFilter(object, event);
    grid->select(0);
    grid->setFocus();
    return true;
}

void MapSearchDlg::OnDataChanged(int)
{
    area = g_RuianManager.FindKU(KU);
    parcelOfRow.clear();
    // What was found for "12" stays in sight on the way to "12/3".
    const QString soFar = typed->trimmed();
    const auto number = parcelNumberFromText(soFar.endsWith('/') ? soFar.chopped(1) : soFar);
    grid->setEmptyText(!area || !area->loaded
                           ? joined({"RUIAN pro toto KÚ není načtený.", g_RuianManager.missingServer()}, "\n\n")
                       : soFar.isEmpty() ? QString()
                       : mode == Parcel  ? "Parcela s tímto číslem v KÚ není."
                                         : "Stavba s tímto číslem v KÚ není.");
    grid->clearSelection();
    grid->refill([&] {
        // A house may be written with its number in the street: "č.p. 212/5".
        if (area && number)
            mode == Parcel ? FillParcels(*number) : FillBuildings(number->stem);
    });
}

void MapSearchDlg::FillParcels(const ParcelNumber &number)
{
    parcelOfRow = parcelsNumbered(*area, number);
    for (const CUZK_RUIAN_Parcela *parcel : parcelOfRow) {
        GridRow &row = grid->addRow(parcel->Id);
        row[0] = parcel->number();
        row[1] = DRUPOZ_Table.name(parcel->DRUPOZ);
        row[2] = ZPVYPA_Table.name(parcel->ZPVYPA);
        row[3] = QString("%1  m2").arg(parcel->VYM);
        row[4] = buildingOnParcelText(*area, *parcel);
    }
}

void MapSearchDlg::FillBuildings(quint32 number)
{
    for (const CUZK_RUIAN_Stavba *building : buildingsNumbered(*area, number)) {
        const CUZK_RUIAN_Parcela *parcel = parcelOfRow.emplace_back(area->findParcel(building->IdParc));
        GridRow &row = grid->addRow(building->Id);
        row[0] = building->FormatNumbers();
        row[1] = ZPVYBU_Table.name(building->Vyuziti);
        row[2] = building->FormatLabel();
        row[3] = parcel ? parcel->number() : QString();
    }
}

void MapSearchDlg::OnOK()
{
    const int row = parcelOfRow.size() == 1 ? 0 : grid->currentRow();
    if (row < 0)
        return;
    chosen = parcelOfRow[std::size_t(row)];
    accept();
}
