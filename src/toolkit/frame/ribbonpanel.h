// A panel of the ribbon: the elements of one purpose above their caption.
#pragma once

#include "toolkit/frame/commands.h"

#include <QRect>
#include <QWidget>

class QLabel;
class RibbonButton;

class RibbonPanel : public QWidget {
    Q_OBJECT

public:
    // Full: as described. Compact: every button takes one row. Collapsed: one button that opens the panel.
    enum Form { Full, Compact, Collapsed };

    RibbonPanel(const RibbonPanelText &description, WindowCommands &commands, QWidget *parent);

    int widthIn(Form form) const;
    void setForm(Form form);
    Form form() const { return shownForm; }
    // What can be reached by keyboard, in reading order.
    QList<QWidget *> stops() const;

signals:
    // One of its buttons was pressed.
    void commandChosen();

protected:
    void paintEvent(QPaintEvent *event) override;
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    struct Element {
        RibbonElement description;
        CommandAction *action = nullptr;
        QWidget *widget = nullptr; // null for the end of a column

        bool isShown() const;
        bool isTall(Form form) const;
        int widthIn(Form form) const;
    };
    struct Layout {
        std::vector<std::pair<const Element *, QRect>> places;
        int width = 0;
    };

    using Column = std::vector<const Element *>;

    std::vector<Column> columnsIn(Form form) const;
    Layout layoutIn(Form form) const;
    void open();
    void takeBack();

    QWidget *content; // all elements; it moves into a window of its own while a collapsed panel is open
    QLabel *caption;
    RibbonButton *opener;
    std::vector<Element> elements;
    Form shownForm = Full;
    QWidget *popup = nullptr;
};
