// What views and panes tell each other. A sender knows no receiver, and a notice that nobody receives does nothing.
//
//     notices::post(Notice::MapChanged);
//     notices::post(Notice::OpenProtocol, {.number = 7});
//     notices::receive(Notice::OpenProtocol, &shell, [&](const ProtocolNotice &asked) { open(asked.number); });
//     notices::receive({Notice::ValuesChanged, Notice::CardsChanged}, pane, [pane] { pane->refresh(); });
//
// A notice is an object that knows the type of what it carries. A new one is a line below, in its group.
#pragma once

#include "foundation/propertykey.h"

#include <concepts>
#include <functional>
#include <memory>
#include <vector>

class QObject;

// Which notice it is, whatever it carries.
class AnyNotice {
public:
    bool operator==(const AnyNotice &) const = default;
    friend size_t qHash(const AnyNotice &notice, size_t seed = 0) { return ::qHash(notice.identity, seed); }

protected:
    constexpr explicit AnyNotice(const void *identity)
        : identity(identity)
    {
    }

private:
    const void *identity;
};

struct NothingMore {
    bool operator==(const NothingMore &) const = default;
};

template <class Content = NothingMore> class NoticeOf : public AnyNotice {
public:
    constexpr NoticeOf()
        : AnyNotice(this)
    {
    }
};

// ---- what notices carry

struct PropertyNotice {
    PropertyKey property;
    bool operator==(const PropertyNotice &) const = default;
};

enum MapFlags { CreateMap = 1, RefreshMap = 2, ActivateMap = 4 };
struct MapNotice {
    PropertyKey property;
    int flags = 0; // MapFlags
    bool operator==(const MapNotice &) const = default;
};

struct SaleNotice {
    qint64 record = -1; // its index among the price records, or none
    bool opensMap = false;
    bool operator==(const SaleNotice &) const = default;
};

struct RelationsNotice {
    PropertyKey property;
    quint64 relation = 0; // the one to select
    bool operator==(const RelationsNotice &) const = default;
};

struct RouteNotice {
    quint64 id = 0;
    bool comesToFront = false;
    bool operator==(const RouteNotice &) const = default;
};

struct ProtocolNotice {
    quint64 number = 0;
    bool operator==(const ProtocolNotice &) const = default;
};

struct PhotosNotice {
    bool opens = false; // them when they aren't open
    bool operator==(const PhotosNotice &) const = default;
};

struct CardsNotice {
    quint64 upToDate = 0; // the property whose card needs no refresh
    bool operator==(const CardsNotice &) const = default;
};

struct ValuesNotice {
    quint64 onlyOf = 0; // the one property whose values changed
    bool operator==(const ValuesNotice &) const = default;
};

struct AnalysesNotice {
    const QObject *sender = nullptr; // the view that made the change, and shows it
    bool operator==(const AnalysesNotice &) const = default;
};

namespace Notice {

// ---- requests to the main window
inline constexpr NoticeOf<> RefreshInspector; // show the object inspector and rebuild it from the selection
inline constexpr NoticeOf<> OpenInspector;    // also one that the user has closed: a link leads there
inline constexpr NoticeOf<MapNotice> ShowOnMap;
inline constexpr NoticeOf<SaleNotice> ShowPriceRecordOnMap;
inline constexpr NoticeOf<RelationsNotice> OpenLegalRelations;
inline constexpr NoticeOf<PropertyNotice> OpenDataCard;
inline constexpr NoticeOf<PropertyNotice> OpenSolarView;
inline constexpr NoticeOf<PropertyNotice> RefreshSolarIcon;
inline constexpr NoticeOf<PropertyNotice> ValuedShareChanged; // of a sheet; not set: of several
inline constexpr NoticeOf<SaleNotice> SelectPriceRecord;
inline constexpr NoticeOf<RouteNotice> OpenAccessRoute;
inline constexpr NoticeOf<ProtocolNotice> OpenProtocol;

// ---- switches of the valuation changed
inline constexpr NoticeOf<> SolarSwitchChanged;
inline constexpr NoticeOf<> MonitoringSwitchChanged;
inline constexpr NoticeOf<> MethodsChanged; // which ribbon categories are needed

// ---- something shown elsewhere changed
inline constexpr NoticeOf<> PropertyListChanged;
inline constexpr NoticeOf<> SubjectChanged; // for the valuation's head
inline constexpr NoticeOf<> MapChanged;
inline constexpr NoticeOf<> MapTilesDeleted;      // from the cache
inline constexpr NoticeOf<> SolarFilesChanged;    // imports have written some; the view of one reads it anew
inline constexpr NoticeOf<> AccessRoutesChanged;  // on the map
inline constexpr NoticeOf<> PriceRecordsReplaced; // loaded anew or forgotten: their indices mean nothing any more
inline constexpr NoticeOf<PhotosNotice> PhotosChanged;
inline constexpr NoticeOf<> LegalRelationsChanged; // or the deeds and reports that their views show
inline constexpr NoticeOf<CardsNotice> CardsChanged;
inline constexpr NoticeOf<ValuesNotice> ValuesChanged; // for overview tables and the inspector

// ---- settings that all data cards take over
inline constexpr NoticeOf<> CardMethodsChanged;
inline constexpr NoticeOf<> CardDateChanged;
inline constexpr NoticeOf<> CardCoefficientsChanged;

// ---- the selection
inline constexpr NoticeOf<PropertyNotice> SelectedInList;
inline constexpr NoticeOf<PropertyNotice> SelectedOnMap;
inline constexpr NoticeOf<PropertyNotice> SelectedInOverview;
inline constexpr NoticeOf<PropertyNotice> SelectedCard;

// ---- analyses
inline constexpr NoticeOf<AnalysesNotice> AnalysesChanged;
inline constexpr NoticeOf<> AnalysesRecalculate;
inline constexpr NoticeOf<CardsNotice> CardsRecalculate; // the cards are refreshed afterwards as it says

} // namespace Notice

namespace notices {

namespace detail {

struct Letter {
    AnyNotice notice;
    std::shared_ptr<const void> content;
    bool (*areEqual)(const void *, const void *);

    bool operator==(const Letter &other) const
    {
        return notice == other.notice && areEqual(content.get(), other.content.get());
    }
};

template <class Content> Letter letter(const NoticeOf<Content> &notice, const Content &content)
{
    return {notice, std::make_shared<const Content>(content), [](const void *one, const void *other) {
                return *static_cast<const Content *>(one) == *static_cast<const Content *>(other);
            }};
}

void receive(const AnyNotice &notice, QObject *owner, std::function<void(const void *content)> receiver);
void post(const Letter &letter);
void send(const Letter &letter);

} // namespace detail

// The receiver hears the notice for as long as its owner lives. Receivers are told in the order in which they came.
template <class Content, std::invocable<const Content &> Receiver>
void receive(const NoticeOf<Content> &notice, QObject *owner, Receiver receiver)
{
    detail::receive(notice, owner, [receiver = std::move(receiver)](const void *content) mutable {
        receiver(*static_cast<const Content *>(content));
    });
}
// The same for whom it is enough to know that something happened.
void receive(const std::vector<AnyNotice> &notices, QObject *owner, const std::function<void()> &receiver);
template <class Content, std::invocable Receiver>
void receive(const NoticeOf<Content> &notice, QObject *owner, Receiver receiver)
{
    receive(std::vector<AnyNotice>{notice}, owner, receiver);
}

// Tells the receivers once the present event has been handled, and those that wait in a message box for an earlier one
// after that. Equal notices that wait are told once, at the place of the last. May be called from any thread.
template <class Content> void post(const NoticeOf<Content> &notice, const std::type_identity_t<Content> &content = {})
{
    detail::post(detail::letter(notice, content));
}

// Tells at once what waits. Quick hands press the next key before the notices of the last one are told; a command that
// depends on them asks for them first. On the UI thread only.
void deliverPosted();

// Tells them before it returns; on the UI thread only. A notice that is on its way is not sent again from within.
template <class Content> void send(const NoticeOf<Content> &notice, const std::type_identity_t<Content> &content = {})
{
    detail::send(detail::letter(notice, content));
}

// Several that carry nothing in particular, one after the other.
template <class... Contents>
    requires(sizeof...(Contents) > 1)
void post(const NoticeOf<Contents> &...notices)
{
    (post(notices), ...);
}
template <class... Contents>
    requires(sizeof...(Contents) > 1)
void send(const NoticeOf<Contents> &...notices)
{
    (send(notices), ...);
}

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
