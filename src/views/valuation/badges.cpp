#include "views/valuation/badges.h"

#include "toolkit/look/look.h"

#include <QGuiApplication>
#include <QPainter>

QIcon numberBadge(int number)
{
    constexpr int side = 44; // enough for any scaling of the screen
    QPixmap pixmap(side, side);
    pixmap.fill(Qt::transparent);
    QPainter painter(&pixmap);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(look::colour(look::Colour::Muted));
    painter.drawEllipse(pixmap.rect());
    QFont font = QGuiApplication::font();
    font.setPixelSize(side * 4 / 5);
    font.setBold(true);
    painter.setFont(font);
    painter.setPen(look::colour(look::Colour::Sheet));
    painter.drawText(pixmap.rect(), Qt::AlignCenter, QString::number(number));
    return QIcon(pixmap);
}

QString roofStateIcon(bool reviewed, bool unsuitable)
{
    if (!reviewed)
        return "roof-unreviewed";
    return unsuitable ? "roof-unsuitable" : "roof-suitable";
}
