// A page of the gallery. Each component has a file of its own here that ends with a line such as
//
//     static const GalleryPage page("Formulář", [] () -> QWidget * { return new RouteView; });
#pragma once

#include <QString>

#include <functional>
#include <vector>

class QWidget;

struct GalleryPage {
    GalleryPage(const QString &title, std::function<QWidget *()> create);

    QString title;
    std::function<QWidget *()> create;
};

std::vector<GalleryPage> &galleryPages();

// The table to edit, which the window with the ribbon shows as one of its documents.
QWidget *createRentsPage();
