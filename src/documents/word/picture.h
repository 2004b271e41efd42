// A picture file on its way into a Word document.
#pragma once

#include <QByteArray>
#include <QSizeF>
#include <QString>

#include <pugixml.hpp>

#include <optional>

inline constexpr double twipsPerCentimetre = 1440 / 2.54;

struct Picture {
    QByteArray bytes;
    QString extension, contentType;
    QSizeF pixels;
    double dotsPerCentimetre = 0;

    // Nothing when it is no picture. Kinds that a word processor doesn't know are turned into PNG, and photographs
    // stand upright however the camera was held.
    static std::optional<Picture> read(const QString &path);

    // Its size in a box of centimetres, undistorted.
    QSizeF fitted(double width, double height) const;
};

// Puts the picture that the relation names into a run.
void addPicture(pugi::xml_node run, const Picture &picture, QSizeF centimetres, const QString &relation, int id);
