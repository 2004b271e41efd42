#include "toolkit/frame/documenttabs.h"

#include <QApplication>
#include <QMouseEvent>
#include <QStyle>
#include <QStyleOptionTab>

#include <algorithm>
#include <numeric>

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
    connect(this, &QTabBar::currentChanged, this, [this](int tab) {
        for (int each = 0; each < count(); ++each)
            if (QWidget *button = tabButton(each, RightSide))
                button->setVisible(each == tab);
        if (!held.isActive())
            shareRoom();
    });
    connect(this, &QTabBar::tabCloseRequested, this, [this](int tab) {
        closed = tabRect(tab);
        closing.start();
    });
    // The row isn't told that the mouse leaves it when the button below has just gone.
    closing.setInterval(200);
    connect(&closing, &QTimer::timeout, this, [this] {
        if (!rect().contains(mapFromGlobal(QCursor::pos())))
            endClosing();
    });
    held.setInterval(QApplication::doubleClickInterval());
    connect(&held, &QTimer::timeout, this, [this] {
        if (QApplication::mouseButtons() == Qt::NoButton)
            shareRoom();
    });
}

// ---- the width of the tabs; the data of each is how much it gives away while it isn't in front

// Only the tab in front has the button that closes it, and the others may use its room.
int DocumentTabs::closingWidth(int tab) const
{
    constexpr int gap = 14; // beside it and the icon
    const QWidget *button = tabButton(tab, RightSide);
    return button && tab != currentIndex() ? button->width() + gap : 0;
}

// Up to the word in which the title parts from the one that is most like it.
int DocumentTabs::neededWidth(int tab) const
{
    constexpr qsizetype fewestLetters = 8;
    const QString title = tabText(tab);
    qsizetype shared = fewestLetters;
    for (int other = 0; other < count(); ++other)
        if (const QString text = tabText(other); text != title)
            shared = std::max<qsizetype>(shared, std::ranges::mismatch(title, text).in1 - title.begin());
    const qsizetype end = title.indexOf(' ', shared);
    return fontMetrics().horizontalAdvance(end < 0 ? title : title.left(end) + QChar(0x2026));
}

void DocumentTabs::shareRoom()
{
    held.stop();
    std::vector<int> texts, needed, spared;
    const bool isLastClosed = closed.isValid() && currentIndex() == count() - 1;
    int missing = -(isLastClosed ? closed.right() + 1 : width());
    for (int tab = 0; tab < count(); ++tab) {
        texts.push_back(fontMetrics().horizontalAdvance(tabText(tab)));
        needed.push_back(tab == currentIndex() ? texts.back() : neededWidth(tab));
        spared.push_back(closingWidth(tab));
        missing += QTabBar::tabSizeHint(tab).width();
    }
    if (missing <= 0)
        std::ranges::fill(spared, 0);
    missing -= std::accumulate(spared.begin(), spared.end(), 0);
    std::vector<int> shown = texts;
    for (int widest = texts.empty() ? 0 : std::ranges::max(texts); missing > 0 && widest > 0; --widest)
        for (std::size_t tab = 0; tab < shown.size(); ++tab)
            if (missing > 0 && shown[tab] > std::max(widest, needed[tab])) {
                --shown[tab];
                --missing;
            }
    for (int tab = 0; tab < count(); ++tab)
        setTabData(tab, spared[std::size_t(tab)] + texts[std::size_t(tab)] - shown[std::size_t(tab)]);
    leadCloser();
}

// Who closes several tabs finds the button of the next one under the mouse, when that is the neighbour on the left.
void DocumentTabs::leadCloser()
{
    lead = 0;
    setElideMode(elideMode()); // has the row laid out anew
    const int right = tabRect(currentIndex()).right();
    if (closed.left() - 1 <= right && right < closed.right()) {
        lead = closed.right() - right;
        setElideMode(elideMode());
    }
}

QSize DocumentTabs::tabSizeHint(int tab) const
{
    if (held.isActive() && tabRect(tab).isValid())
        return tabRect(tab).size();
    const QSize whole = QTabBar::tabSizeHint(tab);
    const int arrows = 2 * style()->pixelMetric(QStyle::PM_TabBarScrollButtonWidth, nullptr, this);
    const int cut = tab == currentIndex() ? -lead : tabData(tab).toInt();
    return {std::min(whole.width() - cut, std::max(width() - arrows, 100)), whole.height()};
}

void DocumentTabs::initStyleOption(QStyleOptionTab *option, int tab) const
{
    QTabBar::initStyleOption(option, tab);
    if (tab == currentIndex() || tabData(tab).toInt() == 0)
        return;
    option->rightButtonSize = {};
    const int room = style()->subElementRect(QStyle::SE_TabBarTabText, option, this).width();
    option->text = fontMetrics().elidedText(tabText(tab), elideMode(), room, Qt::TextShowMnemonic);
}

void DocumentTabs::tabInserted(int tab)
{
    closed = {}; // the mouse may rest there while the keyboard opens others
    QTabBar::tabInserted(tab);
}

void DocumentTabs::tabRemoved(int tab)
{
    QTabBar::tabRemoved(tab);
    shareRoom();
}

void DocumentTabs::resizeEvent(QResizeEvent *event)
{
    QTabBar::resizeEvent(event);
    shareRoom();
}

void DocumentTabs::endClosing()
{
    closing.stop();
    closed = {};
    if (!held.isActive())
        shareRoom();
}

// ---- the mouse

void DocumentTabs::mousePressEvent(QMouseEvent *event)
{
    held.start();
    endClosing();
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
