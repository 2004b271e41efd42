#include "views/analysis/comparablemapbox.h"

#include "analysis/comparable.h"
#include "foundation/files.h"
#include "map/pictures/comparablemaps.h"
#include "toolkit/forms/picturebox.h"
#include "valuation/open/openvaluation.h"
#include "views/chapters/places/surroundingsmap.h"

#include <QFile>
#include <QProgressBar>

struct ComparableMapBox::Rules {
    const char *name;
    MapLayer layer;
    const char *fileName; // with the comparable's id
    quint32 PorovnavaciDB::*distance;
    int button, status, busy, problem, picture;
};

const ComparableMapBox::Rules &ComparableMapBox::rulesOf(Base base)
{
    static constexpr Rules table[] = {
        {"OpenStreetMap", MapLayer::OpenStreetMap, "OSM_%1.png", &PorovnavaciDB::osm_okoli, 1283, 1306, 1389, 1308,
         25124},
        {"Ortofoto", MapLayer::Orthophoto, "OFT_%1.jpg", &PorovnavaciDB::orto_okoli, 1285, 1307, 1390, 1309, 25125},
    };
    return table[base];
}

// What each picture shows that has been drawn, by its path.
static QHash<QString, QString> drawnSubjects;

ComparableMapBox::ComparableMapBox(Form &form, Base base, quint32 colour, std::function<AnalyzaItem *()> item)
    : QObject(&form)
    , form(form)
    , rules(rulesOf(base))
    , colour(colour)
    , item(std::move(item))
    , picture(new PictureBox)
{
    auto *busy = new QProgressBar;
    busy->setRange(0, 0);
    busy->setFixedSize(80, 8);
    picture->setMinimumHeight(300);
    controls = form.range([&] {
        form.button(rules.button, " Nastavit mapu", "map", [this] { chooseDistance(); })
            .named(QString("Nastavit mapu: ") + rules.name);
        form.label(rules.status, {}).beside();
        form.add(rules.busy, {}, busy).named(QString("Kreslí se ") + rules.name).beside();
        form.warning(rules.problem, {});
        form.add(rules.picture, {}, picture).named(rules.name).fill();
    });
}

QString ComparableMapBox::pathOf(const AnalyzaItem &shown) const
{
    return g_Posudek.folders.work + '/' + QString(rules.fileName).arg(shown.id().toString(QUuid::WithoutBraces));
}

void ComparableMapBox::update()
{
    const AnalyzaItem *shown = item();
    const geo::Box place = shown ? shown->GetBox().box : geo::Box();
    if (place.isEmpty()) {
        asked.clear();
        picture->Clear();
        return controls.setVisible(false);
    }
    const quint32 distance = shown->db.*rules.distance;
    const QString path = pathOf(*shown);
    const QString wanted = path + QString::asprintf(" %u %u %f %f", distance, shown->number, place.min.x, place.min.y);
    if (std::exchange(asked, wanted) == wanted)
        return;

    controls.setVisible(true);
    form[rules.status].setText(mapDistanceText(distance, "m"));
    if (!distance)
        QFile::remove(path);
    if (!distance || (FileExists(path) && drawnSubjects.value(path) == wanted))
        showResult(distance ? path : QString());
    else
        draw(*shown);
}

void ComparableMapBox::draw(const AnalyzaItem &shown)
{
    showResult({});
    form[rules.busy].setVisible(true);
    form[rules.picture].setVisible(true); // so that the form doesn't jump when the picture comes

    const QString path = pathOf(shown);
    drawnSubjects.remove(path);
    const auto done = [this, path, request = asked](const MapPicture &drawn) {
        if (drawn.isWritten())
            drawnSubjects[path] = request;
        if (request == asked)
            showResult(path, drawn.error);
    };
    StartComparableMapRender(shown, {rules.layer, shown.db.*rules.distance, colour}, path, this, done);
}

void ComparableMapBox::showResult(const QString &path, const QString &problem)
{
    form[rules.busy].setVisible(false);
    form[rules.problem].setText(problem);
    form[rules.problem].setVisible(!problem.isEmpty());
    form[rules.picture].setVisible(picture->LoadImageFile(path));
}

void ComparableMapBox::chooseDistance()
{
    const auto chosen = chooseMapDistance({10, 20, 30, 40, 50, 75, 100}, "m", form[rules.button].widget());
    AnalyzaItem *shown = item();
    if (!chosen || !shown)
        return;
    shown->db.*rules.distance = *chosen;
    shown->db.changed = true;
    drawnSubjects.remove(pathOf(*shown));
    asked.clear();
    update();
}
