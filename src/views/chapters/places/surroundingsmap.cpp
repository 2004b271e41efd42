#include "views/chapters/places/surroundingsmap.h"

#include "foundation/files.h"
#include "foundation/job.h"
#include "foundation/notices.h"
#include "toolkit/forms/menu.h"
#include "toolkit/forms/picturebox.h"
#include "valuation/open/openvaluation.h"

#include <QFile>

namespace {

enum Control { SetMap = 1283, Distance = 1306, Problem = 1307, Picture = 25124 };

// As high as its picture is at the width that the form gives it, so that no empty bands stand around a map.
class MapBox : public PictureBox {
public:
    MapBox()
    {
        QSizePolicy policy(QSizePolicy::Expanding, QSizePolicy::Preferred);
        policy.setHeightForWidth(true);
        setSizePolicy(policy);
        setMinimumWidth(400);
    }
    int heightForWidth(int width) const override
    {
        constexpr int highest = 640;
        return pictureSize().scaled(width, highest, Qt::KeepAspectRatio).height();
    }
};

} // namespace

// What each file shows that this run of the program has drawn, by its path.
static QHash<QString, QString> drawnSubjects;

static QString workFile(const QString &name)
{
    return g_Posudek.folders.work + '/' + name;
}

MapPicture drawMapInJob(const QString &fileName, const std::function<MapPicture(const PictureFile &)> &draw)
{
    const notices::Hold hold;
    MapPicture picture;
    Progress2 job;
    runJob({.title = "Vytvářím mapu", .abortButton = "Přerušit"}, job, [&](Progress2 &) {
        picture = draw({workFile(fileName), &job.abortRequest()});
    });
    return job.aborted() && !picture.isWritten() ? MapPicture() : picture;
}

QString mainPropertyPlace()
{
    const auto point = mainPropertyPoint(g_Posudek);
    return point ? QString::fromLatin1(geo::PointToWkt(*point)) : QString();
}

std::optional<quint32> chooseMapDistance(const std::vector<quint32> &distances, const QString &unit, QWidget *button)
{
    ChoiceMenu menu;
    for (const quint32 distance : distances)
        menu.add(distance, QString(" okolí + %1 %2").arg(distance).arg(unit));
    return menu.line().add(0, " vypnout mapu").choose(button, ChoiceMenu::Below);
}

QString mapDistanceText(quint32 distance, const QString &unit)
{
    return distance ? QString("okolí +%1 %2").arg(distance).arg(unit) : "vypnutá mapa";
}

SurroundingsMap::SurroundingsMap(Form &form, Rules rules)
    : QObject(&form)
    , form(form)
    , rules(std::move(rules))
    , picture(new MapBox)
{
    form.button(SetMap, "Nastavit mapu", "map", [this] { chooseDistance(); });
    form.label(Distance, {}).beside();
    form.warning(Problem, {}).named("Proč mapa chybí");
    form.add(Picture, {}, picture).fill();
}

void SurroundingsMap::update(bool wanted)
{
    isWanted = wanted;
    const bool hasPlace = !rules.places().isEmpty();
    form.between(SetMap, Distance).setVisible(wanted && hasPlace);
    form[Distance].setText(mapDistanceText(rules.distance, rules.unit));
    if (wanted && hasPlace && rules.distance) {
        if (tried.isEmpty())
            showInstead({});
        QMetaObject::invokeMethod(this, &SurroundingsMap::showPicture, Qt::QueuedConnection);
        return;
    }
    tried.clear();
    if (!rules.distance)
        QFile::remove(workFile(rules.fileName));
    showInstead(wanted && !hasPlace ? rules.withoutPlaces : QString());
}

void SurroundingsMap::chooseDistance()
{
    const auto chosen = chooseMapDistance(rules.distances, rules.unit, form[SetMap].widget());
    if (!chosen)
        return;
    rules.distance = *chosen;
    if (rules.changed)
        *rules.changed = true;
    tried.clear();
    drawnSubjects.remove(workFile(rules.fileName));
    update(isWanted);
}

static size_t hashOfValued(const LoadedSheets &sheets)
{
    size_t hash = 0;
    for (const auto &sheet : sheets.items)
        sheet->forEachItem([&hash](const auto &item) { hash += item.inSubject ? qHash(item.IdKN) : 0; });
    return hash;
}

// Empty while there is nothing to draw. The valued properties count, since their outlines are in the picture.
QString SurroundingsMap::subject() const
{
    const QString places = rules.places();
    if (!isWanted || places.isEmpty() || !rules.distance)
        return {};
    return QString("%1 %2 %3").arg(places).arg(rules.distance).arg(hashOfValued(*g_Posudek.sheets));
}

void SurroundingsMap::showPicture()
{
    const QString wanted = subject(), path = workFile(rules.fileName);
    if (wanted.isEmpty() || std::exchange(tried, wanted) == wanted)
        return;
    if (drawnSubjects.value(path) != wanted || !FileExists(path)) {
        const quint32 distance = rules.distance;
        const MapPicture drawn = drawMapInJob(
            rules.fileName, [&](const PictureFile &file) { return rules.draw(g_Posudek, distance, file); });
        if (!drawn.isWritten())
            return showInstead(drawn.error);
        drawnSubjects[path] = wanted;
    }
    form[Problem].setVisible(false);
    const bool isLoaded = picture->LoadImageFile(path);
    picture->updateGeometry();
    form[Picture].setVisible(isLoaded);
    emit pictureShown(isLoaded);
}

void SurroundingsMap::showInstead(const QString &text)
{
    picture->Clear();
    form[Picture].setVisible(false);
    form[Problem].setText(text);
    form[Problem].setVisible(!text.isEmpty());
    emit pictureShown(false);
}
