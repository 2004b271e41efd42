// The window "Solár": roofs and panels of one building over the orthophoto. A click switches panels off and on, and in
// the two editing modes the mouse wipes over them.
#pragma once

#include "toolkit/forms/activatedview.h"
#include "toolkit/frame/documentview.h"
#include "views/map/mapwidget.h"

class View_Solar2 : public MapWidget, public DocumentView, public ActivatedView {
    Q_OBJECT

public:
    static constexpr const char *kind = "Solar";
    explicit View_Solar2(QWidget *parent = nullptr);

    // Brings the building that was opened into sight.
    void showBuilding();
    // Draws it as it is now.
    void refresh() override { redraw(); }
    // Selects the building again when the user comes back to it.
    void OnActivateView(bool active) override;
    QString warning() const override;

    // What is shown, for as long as the program runs.
    struct Layers {
        bool cadastre = false;
        bool roofs = true;
        bool active = true;
        bool switchedOff = true;
        bool enlarged = true; // the building fills the window, without what lies around it
    };

protected:
    void prepare() override;
    MapCanvas draw(const TileWindow &window) override;
    void clicked(const QPoint &place) override;

    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void closeEvent(QCloseEvent *event) override;

private:
    enum class Mode { None, Remove, Restore };

    void addLayerCommands();
    void addPanelCommands();

    void selectBuilding();
    void fit();
    void setMode(Mode mode);
    // Switches the panels that are seen there off or on, or each the other way. Whether any has changed.
    bool switchPanels(const QPoint &place, std::optional<bool> off);
    void wipeTo(const QPoint &place);

    static Layers layers;
    Mode mode = Mode::None;
    std::optional<QPoint> wipedTo; // while the mouse is pressed in one of the modes
    bool isInFront = false;
    bool fitWanted = true;
    QRect fitted; // what was in sight when the window last fitted the building
};
