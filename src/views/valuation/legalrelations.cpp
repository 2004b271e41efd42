#include "views/valuation/legalrelations.h"

#include "foundation/notices.h"
#include "inspector/selection.h"
#include "platform/platform.h"
#include "toolkit/frame/commandids.h"
#include "toolkit/grid/grid.h"
#include "valuation/open/deeds.h"
#include "valuation/open/openvaluation.h"
#include "views/valuation/deedsearch.h"
#include "views/valuation/propertiespane.h"
#include "views/valuation/relationrows.h"
#include "wsdp/deedorder.h"

#include <QVBoxLayout>

QString View_LV_JPV2::documentKey(const PropertyKey &sheet)
{
    return QString("%1/%2").arg(sheet.territory).arg(sheet.sheet);
}

View_LV_JPV2 *View_LV_JPV2::create(const QString &documentKey)
{
    const QStringList codes = documentKey.split('/');
    const LV_Item *sheet = g_Posudek.sheets->find(codes.value(0).toUInt(), codes.value(1).toUInt());
    const bool hasAny = sheet && (sheet->hasRelations() || !sheet->CastE.empty());
    return hasAny ? new View_LV_JPV2(sheet->key()) : nullptr;
}

View_LV_JPV2::View_LV_JPV2(const PropertyKey &sheet, QWidget *parent)
    : QWidget(parent)
    , key{sheet.territory, sheet.sheet, PropertyKind::SheetRights, 0}
    , grid(new Grid)
    , filter(commands, key, [this] { filterChanged(); })
{
    setWindowTitle(QString("LV %1").arg(sheet.sheet));
    ribbonCategory = ID_JPV;
    commands.on(
        ID_LV_CLEARMAP, [this] { clearRow(); },
        enabledWhen([this] { return !grid->selectedRows().empty(); }, "Není vybraný žádný řádek."));
    commands.on(ID_LV_FIND, FindValuationDeedsInStore);

    RelationRows::setColumns(
        *grid, [this](const GridRow &row) { openDeed(row.id); },
        [this](const GridRow &row) { OnPriceRecordLink(row.id); });
    connect(grid, &Grid::selectionChanged, this, &View_LV_JPV2::rowSelected);
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(grid);
    refresh();
}

LV_Item *View_LV_JPV2::sheet() const
{
    return g_Posudek.sheets->find(key);
}

void View_LV_JPV2::refresh()
{
    LV_Item *shown = sheet();
    if (shown)
        filter.update(*shown);
    grid->refill([this, shown] {
        if (shown)
            RelationRows(*grid, *shown).add();
    });
}

// The map now shows all that passes the filter, and no longer one row.
void View_LV_JPV2::filterChanged()
{
    grid->clearSelection();
    refresh();
}

void View_LV_JPV2::SelectRelationRow(quint64 HJPV_ID)
{
    const LV_Item *shown = sheet();
    for (int row = 0; shown && row < grid->rowCount(); ++row) {
        const RelationPlace place = RelationPlace::of(grid->row(row).id);
        const KN_JPV *relation = place.relation(*shown);
        if (relation && relation->HJPV_ID == HJPV_ID) {
            grid->select(row);
            return rowSelected();
        }
    }
}

// ---- the map

void View_LV_JPV2::showOnMap() const
{
    notices::send(Notice::ShowOnMap,
                  {.property = key, .flags = LVView::switches().map ? CreateMap | RefreshMap : int(RefreshMap)});
}

void View_LV_JPV2::rowSelected()
{
    LV_Item *shown = sheet();
    if (!shown || grid->currentRow() < 0)
        return;
    shown->filter.clearProperties();
    if (const KN_JPV *relation = RelationPlace::of(grid->currentId()).relation(*shown))
        shown->filter.CollectProperties(*relation, shown->KU_Kod);
    showOnMap();
}

void View_LV_JPV2::clearRow()
{
    grid->clearSelection();
    if (LV_Item *shown = sheet()) {
        shown->filter.Apply(*shown);
        showOnMap();
    }
}

// ---- deeds

KN_JPV_Listina *View_LV_JPV2::deedOf(quint64 row) const
{
    LV_Item *shown = sheet();
    return shown ? RelationPlace::of(row).deedIn(*shown) : nullptr;
}

void View_LV_JPV2::OnPriceRecordLink(quint64 row) const
{
    if (const KN_JPV_Listina *deed = deedOf(row))
        g_Selected.selectPurchase(deed->IDENT_RIZENI.label());
    notices::post(Notice::OpenInspector);
}

void View_LV_JPV2::openDeed(quint64 row)
{
    KN_JPV_Listina *deed = deedOf(row);
    if (!deed)
        return;
    if (deed->inStore) {
        ListinyStore own(g_Posudek.folders.listiny);
        own.Scan();
        for (const QString &file : deedFiles(*deed, own))
            platform::openWithDesktop(own.root + '/' + file);
        return;
    }
    if (!FindDeedInStore(*deed) && offerDeedForOrder(*deed))
        emit deedOrderWanted();
}
