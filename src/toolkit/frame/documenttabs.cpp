#include "toolkit/frame/documenttabs.h"

#include <QMouseEvent>

DocumentTabs::DocumentTabs(QWidget *parent)
    : QTabBar(parent)
{
    setProperty("look", "documents");
    setDrawBase(false);
    setExpanding(false);
    setMovable(true);
    setTabsClosable(true);
    setUsesScrollButtons(true);
    setElideMode(Qt::ElideRight);
    setFocusPolicy(Qt::NoFocus);
    setContextMenuPolicy(Qt::CustomContextMenu);
}

void DocumentTabs::mousePressEvent(QMouseEvent *event)
{
    pressed = event->button() == Qt::LeftButton ? tabAt(event->position().toPoint()) : -1;
    QTabBar::mousePressEvent(event);
}

void DocumentTabs::mouseMoveEvent(QMouseEvent *event)
{
    const int distance = std::max(-event->position().toPoint().y(), event->position().toPoint().y() - height());
    if (pressed < 0 || distance < height() / 2) {
        QTabBar::mouseMoveEvent(event);
        return;
    }
    // Ends the moving along the row, in which the tab may have got another place.
    QMouseEvent release(QEvent::MouseButtonRelease, event->position(), event->globalPosition(), Qt::LeftButton,
                        Qt::NoButton, event->modifiers());
    QTabBar::mouseReleaseEvent(&release);
    pressed = -1;
    emit draggedOff(currentIndex());
}

void DocumentTabs::mouseReleaseEvent(QMouseEvent *event)
{
    pressed = -1;
    if (event->button() == Qt::MiddleButton)
        if (const int tab = tabAt(event->position().toPoint()); tab >= 0)
            emit middleClicked(tab);
    QTabBar::mouseReleaseEvent(event);
}
