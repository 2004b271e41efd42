#include "toolkit/frame/outputpane.h"

#include "foundation/user.h"
#include "toolkit/frame/panetitle.h"

#include <QListWidget>
#include <QMenu>
#include <QTabWidget>

OutputPane::OutputPane(QWidget *parent)
    : QDockWidget("Output", parent)
{
    setObjectName("149");
    const std::pair<QString, QStringList> lists[] = {
        {"Build",
         {"Build output is being displayed here.", "The output is being displayed in rows of a list view",
          "but you can change the way it is displayed as you wish..."}},
        {"Debug", {"Debug output is being displayed here."}},
        {"Find", {"Find output is being displayed here."}},
    };
    auto *tabs = new QTabWidget;
    tabs->setTabPosition(QTabWidget::South);
    tabs->setDocumentMode(true);
    for (const auto &[title, lines] : lists) {
        auto *list = new QListWidget;
        list->addItems(lines);
        list->setContextMenuPolicy(Qt::CustomContextMenu);
        connect(list, &QWidget::customContextMenuRequested, this,
                [this, list](const QPoint &place) { openMenu(list, place); });
        tabs->addTab(list, title);
    }
    setWidget(tabs);
    new PaneTitle(this);
}

void OutputPane::openMenu(QListWidget *list, const QPoint &place)
{
    QMenu menu;
    menu.addAction("&Copy", this, [] { user::tell("Copy output"); });
    menu.addAction("&Clear", this, [] { user::tell("Clear output"); });
    menu.addSeparator();
    menu.addAction("&Hide", this, &QWidget::hide);
    menu.exec(list->mapToGlobal(place));
}
