// The picture of the main property's surroundings in a form, or of those of other places, with the button that says how
// far it reaches. It is drawn once and kept in the valuation's work folder, until the distance or what it shows changes.
#pragma once

#include "foundation/codetable.h"
#include "map/pictures/chaptermaps.h"
#include "toolkit/forms/form.h"

class PictureBox;

// Does the drawing in a job that the user can stop. One that he stopped has nothing to show.
MapPicture drawMapInJob(const QString &fileName, const std::function<MapPicture(const PictureFile &)> &draw);

// As a text; empty while it isn't known.
QString mainPropertyPlace();

// Offers those distances below the button, and 0 for no map.
std::optional<quint32> chooseMapDistance(const std::vector<quint32> &distances, const QString &unit, QWidget *button);
// "okolí +50 m", "vypnutá mapa"
QString mapDistanceText(quint32 distance, const QString &unit);

class SurroundingsMap : public QObject {
    Q_OBJECT

public:
    struct Rules {
        QString fileName;
        QString unit;
        std::vector<quint32> distances; // that are offered
        quint32 &distance;              // in the chapter's record; 0: no map
        bool *changed = nullptr;        // that record's flag, if it has one
        std::function<MapPicture(const PosudekData &, quint32 distance, const PictureFile &)> draw;
        // A text that changes with the places which the map is about. While it is empty, the user reads the other.
        std::function<QString()> places = mainPropertyPlace;
        QString withoutPlaces = "Poloha hlavní nemovitosti není známa, mapu nelze vytvořit.";
    };
    // Adds its controls to the form, and belongs to it.
    SurroundingsMap(Form &form, Rules rules);

    // Shows or hides it. What has to be drawn is drawn once the form is on the screen.
    void update(bool wanted = true);

signals:
    void pictureShown(bool shown);

private:
    void chooseDistance();
    void showPicture();
    void showInstead(const QString &text);
    QString subject() const;

    Form &form;
    const Rules rules;
    PictureBox *picture;
    bool isWanted = false;
    QString tried; // so that a map which can't be had isn't asked for again and again
};
