// What is known about one thing, as names and values in groups that open and close. Long texts wrap, so that it can be
// read in a narrow pane:
//
//     properties->refill([&] {
//         PropertyGroup parcel = properties->group("Parcela");
//         parcel.add("P.č.", "2215/3", "Parcelní číslo").highlight();
//         parcel.add("Druh", "orná půda");
//         parcel.group("Na parcele").add("KÚ", "665061  Kladno");
//     });
#pragma once

#include "toolkit/grid/row.h"

#include <QHash>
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
    // The same for the value alone.
    Property &warnOfValue();
    Property &ground(look::Colour colour);
    Property &valueColour(look::Colour colour);
    Property &bold();
    // Lines that it may take in place of the usual ones. What is left over is shown as a tip.
    Property &lines(int number);
    // What a double click, Enter and a button beside the value do.
    Property &action(const QString &icon, const QString &tip, std::function<void()> act);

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

// Rows stand in the order in which they are added: a group is complete before the next one begins.
class PropertyGroup {
public:
    // The description spells out a shortened name; it is shown below the list while the row is selected.
    Property add(const QString &name, const QString &value, const QString &description = {});
    PropertyGroup group(const QString &caption, bool expanded = true);

private:
    friend class PropertyList;
    PropertyGroup(PropertyList *list, int level, quint64 id)
        : list(list)
        , level(level)
        , id(id)
    {
    }

    PropertyList *list;
    int level;  // of its rows
    quint64 id; // of its caption
};

class PropertyList : public QWidget {
    Q_OBJECT

public:
    explicit PropertyList(QWidget *parent = nullptr);

    // Takes all rows away and lets the function add those of another thing.
    void refill(const std::function<void()> &addGroups);
    // The same for news of the same thing: the user keeps his place, his row and the groups that he opened or closed.
    void renew(const std::function<void()> &addGroups);
    // What holds the outermost groups.
    PropertyGroup top() { return {this, 0, 0}; }
    PropertyGroup group(const QString &caption, bool expanded = true) { return top().group(caption, expanded); }
    // Scrolls until all of an outermost group is in sight.
    void scrollToGroup(const QString &caption);

private:
    friend class Property;
    friend class PropertyGroup;

    struct Behind { // what a row doesn't show by itself
        QString description;
        std::function<void()> action;
    };
    quint64 newId(quint64 group, const QString &name);
    void describe();
    void act(int row);

    Grid *grid;
    QLabel *description;
    std::vector<Behind> details;   // one a row
    QHash<quint64, int> namesakes; // how often a name has come in its group
    QHash<quint64, bool> wasOpen;  // the groups before they were renewed
};
