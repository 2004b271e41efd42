// What views and panes tell each other. A sender knows no receiver, and a notice that nobody receives does nothing.
#pragma once

#include "foundation/propertykey.h"

#include <functional>

class QObject;

enum class Notice {
    // ---- requests to the main window
    RefreshInspector,     // show the object inspector and rebuild it from the selection
    ShowOnMap,            // property; flags: MapFlags
    ShowPriceRecordOnMap, // number: index of the record or -1; on: show the layer and the map, too
    OpenLegalRelations,   // property: its sheet; number: id of the relation to select or 0
    OpenDataCard,         // property
    OpenSolarView,        // property: the one that is selected
    RefreshSolarIcon,     // property
    ValuedShareChanged,   // property: the sheet whose valued share changed; not set: several
    SelectPriceRecord,    // number: index of the record
    OpenAccessRoute,      // number: its id; on: bring it to the front
    OpenProtocol,         // number: of the protocol

    // ---- switches of the valuation changed
    SolarSwitchChanged,
    MonitoringSwitchChanged,
    MethodsChanged, // which ribbon categories are needed

    // ---- something shown elsewhere changed
    PropertyListChanged, // on: fill it anew, else only redraw it
    SubjectChanged,      // for the valuation's head
    MapChanged,
    MapTilesDeleted,       // from the cache
    SolarFilesChanged,     // imports have written some; the view of one reads it anew
    AccessRoutesChanged,   // on the map
    PriceRecordsReplaced,  // loaded anew or forgotten: indices of price records mean nothing any more
    PhotosChanged,         // on: open them when they aren't
    LegalRelationsChanged, // number: of deeds or reports that the views of legal relations show
    CardsChanged,          // number: id of the property whose card needs no refresh; on: windows keep their tab
    ValuesChanged,         // number: as for CardsChanged; overview tables and the inspector

    // ---- settings that all data cards take over
    CardMethodsChanged,
    CardDateChanged,
    CardCoefficientsChanged,

    // ---- the selection; property
    SelectedInList,
    SelectedOnMap,
    SelectedInOverview,
    SelectedCard,

    // ---- analyses; sender: the view that made the change
    AnalysesChanged,
    AnalysesRecalculate,
    CardsRecalculate, // number: as for CardsChanged

    Count
};

enum MapFlags { CreateMap = 1, RefreshMap = 2, ActivateMap = 4 };

struct NoticeData {
    PropertyKey property = {};
    qint64 number = 0;
    int flags = 0;
    bool on = false;
    const QObject *sender = nullptr;

    bool operator==(const NoticeData &) const = default;
};

namespace notices {

using Receiver = std::function<void(const NoticeData &)>;

// The receiver hears the notice for as long as its owner lives. Receivers are told in the order in which they came.
void receive(Notice notice, QObject *owner, Receiver receiver);

// Tells the receivers once the present event has been handled. Equal notices that wait are told once, at the place of
// the last. May be called from any thread.
void post(Notice notice, const NoticeData &data = {});

// Tells at once what waits. Quick hands press the next key before the notices of the last one are told; a command that
// depends on them asks for them first. On the UI thread only.
void deliverPosted();

// Tells them before it returns; on the UI thread only. A notice that is on its way is not sent again from within.
void send(Notice notice, const NoticeData &data = {});

// While one exists, posted notices wait. For jobs that read the open valuation: the window of their progress goes on
// handling events, and receivers would change what the job reads. On the UI thread only.
class Hold {
public:
    Hold();
    ~Hold();
    Hold(const Hold &) = delete;
    Hold &operator=(const Hold &) = delete;
};

} // namespace notices
