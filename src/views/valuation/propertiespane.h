// The pane "Seznam nemovitostí": the loaded ownership sheets with their properties, for choosing what is valued and for
// going to a property. Its switches say which views follow the selection.
#pragma once

#include "foundation/propertykey.h"
#include "valuation/open/loadedsheet.h"

#include <QHash>
#include <QWidget>

class Grid;
struct GridRow;
class QAction;
class QToolBar;

class LVView : public QWidget {
    Q_OBJECT

public:
    explicit LVView(QWidget *parent = nullptr);

    enum Mode {
        SelectSubject = 0, // all properties, with check boxes
        Normal = 1,        // the valued ones
    };
    Mode mode() const { return listMode; }
    void SetMode(Mode mode);

    // The views that open with a selected property.
    struct Switches {
        bool map = true;
        bool dataCard = false;
        bool photos = false;
        bool solar = false;
    };
    // As the user has set them for the whole program, without those that the open valuation doesn't know.
    static Switches switches();
    // Between two runs of the program.
    void saveSwitches() const;
    void restoreSwitches();

    // As for a valuation that was just opened or closed: the map opens, photographs don't. With a new one, only the map.
    void reset(bool isNew = false);
    // Shows the sheets as they are now, with the same row selected.
    void refill();
    // Shows what the user thinks of the property's roof.
    void RefreshRowIcon(const PropertyKey &property);
    // Shows a property's row without telling anybody; an empty key leaves none selected.
    void SelectRow(const PropertyKey &property);

private:
    QAction *addSwitch(const QString &icon, const QString &text, const QString &tip, bool Switches::*opened);
    void showSwitches();
    void showRoofs();

    void addSheet(LV_Item &sheet);
    void fillRow(GridRow &row, const LV_Item &sheet, const PropertyPointer &property) const;

    // Each property has a number in the grid for as long as the valuation is open.
    quint64 numberOf(const PropertyKey &property);
    PropertyKey current() const;

    void selected();
    void ticked(int row);
    void openMenu(const QPoint &place);
    void chooseMainProperty(const PropertyKey &property);

    Mode listMode = Normal;
    static Switches opens;
    quint64 mainProperty = 0;
    std::vector<PropertyKey> numbered;
    QHash<PropertyKey, quint64> numbers;

    QToolBar *toolBar;
    std::vector<std::pair<QAction *, bool Switches::*>> switchActions;
    Grid *grid;
};
