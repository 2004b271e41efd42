// A map in a form, with the button that says how far around it reaches. The form never waits for it: it is drawn while the
// user goes on, once, and kept in the valuation's work folder until the distance or what it shows changes.
//
//     map = new FormMap(form, {.unit = "km",
//                              .distances = {10, 20, 30},
//                              .shown = [] { return surroundings(); },
//                              .setDistance = [](quint32 distance) { ... }});
//     map->update(); // whenever there may be something else to show
#pragma once

#include "map/pictures/backgroundmap.h"
#include "toolkit/forms/form.h"

class LoadedSheets;

struct ShownMap {
    QString fileName;
    quint32 distance = 0; // around what it shows; 0: no map
    // Changes with whatever else would change the picture. Empty while there is no place to show, and the user reads why.
    QString subject;
    QString unknownPlace;
    std::function<MapSketch()> sketch;
    QString emptySketch; // read when there is nothing to show after all
};

// The valued properties, whose outlines most maps show, as a part of such a subject.
QString valuedOnMap(const LoadedSheets &sheets);

class FormMap : public QObject {
    Q_OBJECT
public:
    // The numbers of its controls, for forms with several maps.
    struct Controls {
        int button = 1283, distance = 1306, busy = 1389, failure = 1307, picture = 25124;
    };
    struct Rules {
        QString unit;
        std::vector<quint32> distances;                    // that are offered
        std::function<std::optional<ShownMap>()> shown;    // none: the form has no use for a map
        std::function<void(quint32 distance)> setDistance; // as the user has chosen
        int height = 0;                                    // of the picture; 0: whatever its width asks for
        Controls controls = {};
        QString name = {}; // what tells it from other maps of the form
    };
    // Adds its controls to the form, and belongs to it.
    FormMap(Form &form, Rules rules);

    void update();

signals:
    void pictureShown(bool shown); // or its place, while it is drawn

private:
    class BusyBar;
    class Picture;

    void draw(const ShownMap &shown, const QString &subject);
    void showPicture();
    void showFailure(const QString &reason);
    void showNothing(const QString &why = {});
    void showStates(bool isBusy, const QString &failed = {}, const QString &nothing = {});
    void chooseDistance();
    void tryAgain();

    Form &form;
    const Rules rules;
    BusyBar *busy;
    Picture *picture;
    FormRange settings;
    FormItem *reason; // why there is nothing to show
    QString path;     // of the picture
    QString asked;    // what is shown, on its way or can't be had; so nothing is asked for again and again
    BackgroundMap drawing;
};
