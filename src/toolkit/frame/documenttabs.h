// A row of tabs whose tabs can be moved along it and dragged off it.
#pragma once

#include <QTabBar>

class DocumentTabs : public QTabBar {
    Q_OBJECT

public:
    explicit DocumentTabs(QWidget *parent = nullptr);

signals:
    void draggedOff(int tab);
    void middleClicked(int tab);

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    int pressed = -1;
};
