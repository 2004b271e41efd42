// The picture of the main property's surroundings in a chapter's form, with the button that says how far it reaches.
// It is drawn once and kept in the valuation's work folder, until the distance or what is valued changes.
#pragma once

#include "foundation/codetable.h"
#include "map/pictures/chaptermaps.h"
#include "toolkit/forms/form.h"

class PictureBox;

// Does the drawing in a job that the user can stop. One that he stopped has nothing to show.
MapPicture drawMapInJob(const QString &fileName, const std::function<MapPicture(const PictureFile &)> &draw);

class SurroundingsMap : public QObject {
    Q_OBJECT

public:
    struct Rules {
        QString fileName;
        QString unit;
        std::vector<quint32> distances; // that are offered
        quint32 &distance;              // in the chapter's record; 0: no map
        bool &changed;                  // that record's flag
        MapPicture (*draw)(const PosudekData &, quint32 distance, const PictureFile &);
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
