#include "app/window/noticehub.h"

#include "app/window/mainframe.h"
#include "foundation/notices.h"
#include "toolkit/frame/documents.h"
#include "toolkit/frame/documentview.h"
#include "valuation/open/openvaluation.h"
#include "valuation/open/selection.h"
#include "views/valuation/headview.h"
#include "views/valuation/inspector.h"
#include "views/valuation/legalrelations.h"
#include "views/valuation/propertiespane.h"

#include <QApplication>

static void refreshViews(Documents &documents, const QString &kind)
{
    for (QWidget *view : documents.views(kind))
        if (auto *document = dynamic_cast<DocumentView *>(view))
            document->refresh();
}

// ---- the selection

// What the switches of the property list ask for. A whole sheet has no card and no solar data.
static void followSelection(const PropertyKey &property, const LVView::Switches &switches)
{
    notices::post(Notice::PhotosChanged, {.on = switches.photos});
    if (property.isItem() && switches.dataCard)
        notices::post(Notice::OpenDataCard, {.property = property});
}

static void showOnMap(const PropertyKey &property, bool openMap)
{
    const int flags = openMap ? CreateMap | RefreshMap | ActivateMap : RefreshMap;
    notices::post(Notice::ShowOnMap, {.property = property, .flags = flags});
}

// The views that open take the keyboard, but the user walks through the list with the arrow keys.
static void keepKeyboard(LVView &properties)
{
    const auto takeBack = [&properties] {
        properties.activateWindow();
        properties.setFocus();
    };
    if (properties.isAncestorOf(QApplication::focusWidget()))
        QMetaObject::invokeMethod(&properties, takeBack, Qt::QueuedConnection);
}

static void connectSelection(CMainFrame &frame, LVView &properties)
{
    notices::receive(Notice::SelectedInList, &frame, [&properties](const NoticeData &data) {
        const LVView::Switches &switches = properties.switches();
        g_Selected.select(data.property);
        showOnMap(data.property, switches.map);
        followSelection(data.property, switches);
        if (data.property.isItem() && switches.solar)
            notices::post(Notice::OpenSolarView, {.property = data.property});
        if (!data.property.isItem())
            notices::post(Notice::OpenLegalRelations, {.property = data.property});
        keepKeyboard(properties);
    });
    notices::receive(Notice::SelectedOnMap, &frame, [&properties](const NoticeData &data) {
        g_Selected.select(data.property);
        properties.SelectRow(data.property);
        followSelection(data.property, properties.switches());
    });
    notices::receive(Notice::SelectedInOverview, &frame, [&properties](const NoticeData &data) {
        g_Selected.select(data.property);
        properties.SelectRow(data.property);
        showOnMap(data.property, properties.switches().map);
        followSelection(data.property, properties.switches());
    });
    notices::receive(Notice::SelectedCard, &frame, [&properties](const NoticeData &data) {
        if (g_Selected.property == data.property)
            return;
        g_Selected.select(data.property);
        properties.SelectRow(data.property);
        showOnMap(data.property, false);
        notices::post(Notice::PhotosChanged);
    });
}

// ---- legal relations

static void openLegalRelations(Documents &documents, const NoticeData &data)
{
    QWidget *view = documents.open(View_LV_JPV2::kind, View_LV_JPV2::documentKey(data.property));
    if (auto *relations = qobject_cast<View_LV_JPV2 *>(view); relations && data.number)
        relations->SelectRelationRow(quint64(data.number));
}

static void connectLegalRelations(CMainFrame &frame)
{
    Documents &documents = frame.documents();
    notices::receive(Notice::OpenLegalRelations, &frame,
                     [&documents](const NoticeData &data) { openLegalRelations(documents, data); });
    notices::receive(Notice::LegalRelationsChanged, &frame,
                     [&documents](const NoticeData &) { refreshViews(documents, View_LV_JPV2::kind); });
    notices::receive(Notice::ValuedShareChanged, &frame, [&documents](const NoticeData &data) {
        QWidget *view = documents.find(View_LV_JPV2::kind, View_LV_JPV2::documentKey(data.property));
        if (auto *relations = qobject_cast<View_LV_JPV2 *>(view))
            relations->refresh();
    });
}

// ---- changes

static void connectChanges(CMainFrame &frame, LVView &properties)
{
    notices::receive(Notice::PropertyListChanged, &frame, [&properties](const NoticeData &) { properties.refill(); });
    notices::receive(Notice::SubjectChanged, &frame,
                     [&frame](const NoticeData &) { refreshViews(frame.documents(), View_PosudekHead::kind); });
    notices::receive(Notice::SolarSwitchChanged, &frame, [&](const NoticeData &) {
        properties.refill();
        frame.updateCategories();
    });
    notices::receive(Notice::MonitoringSwitchChanged, &frame,
                     [&frame](const NoticeData &) { frame.updateCategories(); });
    notices::receive(Notice::MethodsChanged, &frame, [&frame](const NoticeData &) {
        frame.ribbon().setCurrentCategory(1001);
        frame.SetMode(frame.mode());
    });
}

void connectNotices(CMainFrame &frame, LVView &properties, CPropertiesWnd &inspector)
{
    connectSelection(frame, properties);
    connectLegalRelations(frame);
    connectChanges(frame, properties);
    notices::receive(Notice::RefreshInspector, &frame, [&](const NoticeData &) {
        if (frame.hasValuation())
            frame.showPane(CMainFrame::Inspector);
        inspector.ShowSelection();
    });
    notices::receive(Notice::ValuesChanged, &frame, [&inspector](const NoticeData &) { inspector.ShowSelection(); });
}
