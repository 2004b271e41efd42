// What is known about one thing, as names and values in groups that open and close:
//
//     properties->refill([&] {
//         PropertyGroup parcel = properties->group("Parcela");
//         parcel.add("P.č.", "2215/3", "Parcelní číslo").highlight();
//         parcel.add("Druh", "orná půda");
//         parcel.group("Na parcele").add("KÚ", "665061  Kladno");
//     });
#pragma once

#include "toolkit/grid/row.h"

#include <QWidget>

#include <functional>

class Grid;
class QLabel;
class PropertyList;

// One name with its value. The list keeps the row; this only changes how it looks and what it does.
class Property {
public:
    // The thing's own name or its main value.
    Property &highlight();
    // Something that the user should know about.
    Property &warn();
    Property &bold();
    // Lines that a long value may take.
    Property &lines(int number);
    Property &onDoubleClick(std::function<void()> action);

private:
    friend class PropertyGroup;
    Property(PropertyList *list, int row)
        : list(list)
        , row(row)
    {
    }
    GridRow &cells() const;

    PropertyList *list;
    int row;
};

class PropertyGroup {
public:
    // The description spells out a shortened name; it is shown below the list while the row is selected.
    Property add(const QString &name, const QString &value, const QString &description = {});
    PropertyGroup group(const QString &caption, bool expanded = true);

private:
    friend class PropertyList;
    PropertyGroup(PropertyList *list, int level)
        : list(list)
        , level(level)
    {
    }

    PropertyList *list;
    int level; // of its rows
};

class PropertyList : public QWidget {
    Q_OBJECT

public:
    explicit PropertyList(QWidget *parent = nullptr);

    // Takes all rows away and lets the function add the new ones.
    void refill(const std::function<void()> &addGroups);
    PropertyGroup group(const QString &caption, bool expanded = true);

private:
    friend class Property;
    friend class PropertyGroup;

    struct Behind { // what a row doesn't show by itself
        QString description;
        std::function<void()> action;
    };
    Behind &behind(int row);
    void describe();
    void act(int row);

    Grid *grid;
    QLabel *description;
    std::vector<Behind> details; // one a row
};
