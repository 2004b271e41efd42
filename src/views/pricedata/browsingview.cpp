#include "views/pricedata/browsingview.h"

#include "foundation/notices.h"
#include "inspector/selection.h"
#include "platform/platform.h"
#include "pricedata/exports.h"
#include "pricedata/loaded.h"
#include "pricedata/sorting.h"
#include "toolkit/forms/form.h"
#include "toolkit/forms/waitcursor.h"
#include "views/pricedata/salesgrids.h"

#include <QGridLayout>
#include <QScrollBar>

namespace {

enum Control {
    Count = 1092,
    ExportLand = 1093,
    Map = 1094,
    ExportUnitSales = 1097,
    PropertiesHeading = 1344,
    Order = 1376,
};

constexpr char notLoaded[] = "Žádné cenové údaje nejsou načtené.\n\nVyberte a načtěte je na záložce Výběr obcí a KÚ.";

constexpr int filterWidth = 290;
// From here on the records have room beside the filter. In a narrower window it is shown only while it is set, and takes
// the place of the selected record's properties.
constexpr int wideView = 1250;

// On a low screen the page scrolls, so that some records stay in sight and each button can be reached.
QGridLayout *createParts(QScrollArea &page)
{
    auto *content = new QWidget;
    content->setProperty("look", "form");
    content->setAttribute(Qt::WA_StyledBackground);
    auto *parts = new QGridLayout(content);
    parts->setRowStretch(0, 3);
    parts->setRowStretch(1, 2);
    parts->setColumnStretch(0, 1);
    parts->setContentsMargins(look::wideSpacing, look::spacing, look::wideSpacing, look::spacing / 2);
    parts->setHorizontalSpacing(look::wideSpacing);
    parts->setVerticalSpacing(0); // it would get lost where two parts share a place
    page.setFrameShape(QFrame::NoFrame);
    page.setWidgetResizable(true);
    page.setFocusPolicy(Qt::ClickFocus); // Tab goes through its controls only
    page.setWidget(content);
    return parts;
}

Form *createPart(QWidget *parent)
{
    auto *form = new Form(parent);
    form->layout()->setContentsMargins({});
    form->wide(QWIDGETSIZE_MAX);
    return form;
}

void exportAndOpen(const std::function<QString()> &writeWorkbook)
{
    const WaitCursor wait;
    if (const QString path = writeWorkbook(); !path.isEmpty())
        platform::openWithDesktop(path);
}

} // namespace

// ---- the parts

View_CenoveUdajeShow::View_CenoveUdajeShow(QWidget *parent)
    : QScrollArea(parent)
    , parts(createParts(*this))
    , recordsPart(createPart(widget()))
    , propertiesPart(createPart(widget()))
    , filterPart(createPart(widget()))
    , records(new CU_GridCtrl)
    , properties(new CU_Item_GridCtrl)
    , filterTree(new PriceFilterTree)
{
    addRecords();
    addProperties();
    addExports();
    addFilter();
    recordsPart->layout()->setContentsMargins(0, 0, 0, look::spacing / 2);
    parts->addWidget(recordsPart, 0, 0);
    parts->addWidget(propertiesPart, 1, 0);
    showFilter(false);
    Rebuild();

    notices::receive(Notice::PriceRecordsReplaced, this, [this] { Rebuild(); });
    notices::receive(Notice::SelectPriceRecord, this,
                     [this](const SaleNotice &data) { OnSelectRecord(quint32(data.record)); });
}

void View_CenoveUdajeShow::addRecords()
{
    Form &form = *recordsPart;
    form.computed(Count, "Cenové údaje  ", shownPriceRecordsText).columns(14).alignRight();
    form.combo(Order, "Řazení CÚ  ", &order, priceOrders).beside();
    form.button(Map, "  Mapa", "map", [this] { showOnMap(true); }).beside();
    const FormItem &filterSwitch = form.check("Filtrace", &isFilterShown).beside();
    records->setRoomForRows(3);
    form.add(1342, {}, records).named("Cenové údaje").fill();
    form.onChange([this, &filterSwitch](int id) {
        if (id == Order)
            sort();
        else if (id == filterSwitch.id())
            showFilter(isFilterShown);
    });
    connect(records, &Grid::selectionChanged, this, &View_CenoveUdajeShow::OnRecordSelChanged);
    connect(records, &Grid::clickedAgain, this, &View_CenoveUdajeShow::OnRecordSelChanged);
}

void View_CenoveUdajeShow::addProperties()
{
    properties->setRoomForRows(2);
    propertiesPart->label(PropertiesHeading, {});
    propertiesPart->add(1343, {}, properties).named("Nemovitosti cenového údaje").fill();
}

void View_CenoveUdajeShow::addExports()
{
    const auto exportLand = [this] { return OnExportLandPrices(exportLandKind); };
    Form &form = *propertiesPart;
    form.button(ExportUnitSales, "  Export jednotek", "x-office-spreadsheet", [] { exportAndOpen(OnExportUnits); })
        .tip("(vhodné pouze pro jednotky)");
    form.button(ExportLand, "  Export průměrných cen pozemků", "x-office-spreadsheet",
                [=] { exportAndOpen(exportLand); })
        .tip("(pro pouze jeden druh parcel)\r\n\r\nVe filtru ponechte jediný druh parcel, zvolte \"CÚ pouze s "
             "vybranými nem.\" a filtrujte.")
        .beside();
}

void View_CenoveUdajeShow::addFilter()
{
    Form &form = *filterPart;
    form.label("Filtrace cenových údajů  podle druhu / využití nemovitosti:  ");
    filterTree->setRoomForRows(4);
    form.add(1043, {}, filterTree).named("Druh a využití nemovitosti").fill();
    form.column(filterWidth);
    form.radio(1090, "CÚ s výskytem vybraných nem.", &mode, PriceFilter::Any);
    form.radio(1091, "CÚ pouze s vybranými nem.  ", &mode, PriceFilter::Only);
    form.button(1089, "  Filtrovat podle\nvýběru", "view-filter", [this] { OnFilter(); }).primary();
    form.DataToControls();
}

void View_CenoveUdajeShow::showFilter(bool shown)
{
    isFilterShown = shown;
    parts->removeWidget(filterPart);
    parts->addWidget(filterPart, isWide ? 0 : 1, isWide ? 1 : 0, isWide ? 2 : 1, 1);
    filterPart->setMaximumWidth(isWide ? filterWidth : QWIDGETSIZE_MAX);
    filterPart->setMinimumWidth(isWide ? filterWidth : 0);
    filterPart->setVisible(shown);
    propertiesPart->setVisible(isWide || !shown);
    recordsPart->DataToControls();
}

void View_CenoveUdajeShow::resizeEvent(QResizeEvent *event)
{
    QScrollArea::resizeEvent(event);
    if (const bool wide = width() >= wideView; std::exchange(isWide, wide) != wide)
        showFilter(wide);
}

// ---- which records are shown

void View_CenoveUdajeShow::Rebuild()
{
    showAllLoadedPriceData(order);
    exportLandKind = 0;
    records->clearSelection();
    filterTree->Fill(g_CenoveUdajeCounts);
    showRecords();
}

void View_CenoveUdajeShow::OnFilter()
{
    const PriceFilter filter = filterTree->filter(mode);
    filterLoadedPriceData(filter, order);
    exportLandKind = filter.exportLandKind();
    showFilter(isWide);
    showRecords();
}

void View_CenoveUdajeShow::sort()
{
    sortPriceRecords(g_CenoveUdajeShown, g_CenoveUdaje, order);
    showRecords();
}

// The selected record stays selected, and in sight, as long as it is shown.
void View_CenoveUdajeShow::showRecords()
{
    const bool isNothingLoaded = g_CenoveUdaje.records.empty();
    const QString whyEmpty = isNothingLoaded ? notLoaded : "Filtru nevyhovuje žádný cenový údaj.";
    records->setEmptyText(whyEmpty);
    records->refresh();
    if (records->selectedRecord())
        records->select(records->currentRow());
    else
        records->verticalScrollBar()->setValue(0);
    Form &form = *propertiesPart;
    form[ExportLand].setEnabled(exportLandKind != 0, isNothingLoaded ? notLoaded : "");
    form[ExportUnitSales].setEnabled(!g_CenoveUdajeShown.empty(), whyEmpty);
    recordsPart->DataToControls();
    showSelected();
}

// ---- the selected record

void View_CenoveUdajeShow::showSelected()
{
    const std::optional<quint32> index = records->selectedRecord();
    selectLoadedPriceRecord(index);
    const KN_CenovyUdaj *record = index ? &g_CenoveUdaje.records[*index] : nullptr;
    properties->Fill(record);
    (*propertiesPart)[PropertiesHeading].setText("Nemovitosti vybraného cenového údaje  "
                                                 + (record ? *record->Rizeni_V : QString()));
    (*recordsPart)[Map].setEnabled(index.has_value(), "Nejdříve vyberte cenový údaj.");
    notices::post(Notice::ShowPriceRecordOnMap, {.record = -1}); // its layer is drawn anew where it is
}

void View_CenoveUdajeShow::OnRecordSelChanged()
{
    showSelected();
    if (const auto index = records->selectedRecord()) {
        showOnMap(false);
        g_Selected.selectPrices(relatedSales(g_CenoveUdaje, *index, g_CenoveUdajeShown));
    }
}

void View_CenoveUdajeShow::OnSelectRecord(quint32 index)
{
    if (index != records->selectedRecord() && records->selectRecord(index))
        showSelected();
}

void View_CenoveUdajeShow::showOnMap(bool opensMap) const
{
    if (const auto index = records->selectedRecord())
        notices::post(Notice::ShowPriceRecordOnMap, {.record = *index, .opensMap = opensMap});
}
