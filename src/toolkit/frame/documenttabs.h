// A row of tabs whose tabs can be moved along it and dragged off it. Where they don't fit, titles are cut, the longest
// first, but keep what tells them from each other; the rest of the row scrolls. The one in front is always whole.
#pragma once

#include <QTabBar>
#include <QTimer>

class DocumentTabs : public QTabBar {
    Q_OBJECT

public:
    explicit DocumentTabs(QWidget *parent = nullptr);

    // To be called after a title or an icon has changed.
    void shareRoom();

signals:
    void draggedOff(int tab);
    void middleClicked(int tab);

protected:
    QSize tabSizeHint(int tab) const override;
    QSize minimumTabSizeHint(int tab) const override { return tabSizeHint(tab); }
    void initStyleOption(QStyleOptionTab *option, int tab) const override;
    void tabInserted(int tab) override;
    void tabRemoved(int tab) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    int neededWidth(int tab) const;
    int closingWidth(int tab) const;
    void leadCloser();
    void endClosing();

    int pressed = -1;
    QRect closed;   // the tab that was closed by its button, while the mouse is still there
    QTimer closing; // looks whether it is
    int lead = 0;   // how much wider the tab in front is, so that its button lies there, too
    QTimer held;    // after a click, whose second one must find the tabs where they were
};
