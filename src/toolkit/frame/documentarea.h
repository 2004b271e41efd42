// The part of a window that shows documents: groups of tabs beside and below each other. While there are none, it
// shows the program's background picture.
#pragma once

#include <QPixmap>
#include <QPointer>
#include <QWidget>

class QSplitter;
class TabGroup;

class DocumentArea : public QWidget {
    Q_OBJECT

public:
    explicit DocumentArea(QWidget *parent = nullptr);

    // From left to right and from top to bottom.
    QList<TabGroup *> groups() const;
    // The group that works with the keyboard, or the one that did last.
    TabGroup &activeGroup() const { return *active; }
    void setActiveGroup(TabGroup &group);
    // Moves the keyboard into a view of this area and makes its group the active one.
    void focusView(QWidget *view);

    enum class Side { Middle, Left, Right, Top, Bottom };
    // Makes room for a new group beside another one.
    TabGroup &split(TabGroup &group, Side side);

    struct Place {
        TabGroup *group = nullptr;
        Side side = Side::Middle;
        QRect rect; // what a view that is dropped there would cover
    };
    Place placeAt(const QPoint &point) const;
    // Shows where a dragged view would go; an empty rectangle hides it.
    void markDrop(const QRect &rect);

signals:
    // Another view works with the keyboard now; null when the last one is gone.
    void currentChanged(QWidget *view);
    void closeRequested(QWidget *view);
    void menuRequested(QWidget *view, const QPoint &where);
    void dragged(QWidget *view);
    void emptied();

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    TabGroup *createGroup();
    void removeGroup(TabGroup *group);
    void followFocus(QWidget *focused);

    QSplitter *root;
    TabGroup *active = nullptr;
    QWidget *dropMark;
    QPixmap background;
};
