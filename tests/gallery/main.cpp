#include "gallery.h"

#include "toolkit/forms/messagebox.h"
#include "toolkit/look/look.h"

#include <QApplication>
#include <QCommandLineParser>
#include <QDir>
#include <QListWidget>
#include <QMainWindow>
#include <QSplitter>
#include <QStackedWidget>

std::vector<GalleryPage> &galleryPages()
{
    static std::vector<GalleryPage> pages;
    return pages;
}

GalleryPage::GalleryPage(const QString &title, std::function<QWidget *()> create)
    : title(title)
    , create(std::move(create))
{
    galleryPages().push_back(*this);
}

// Saves a picture of every page, or of the one with that title.
static void savePages(const QString &folder, const QString &title, const QSize &size)
{
    QDir().mkpath(folder);
    for (const GalleryPage &page : galleryPages()) {
        if (!title.isEmpty() && page.title != title)
            continue;
        const std::unique_ptr<QWidget> widget(page.create());
        if (!widget->inherits("QDialog"))
            widget->resize(size);
        widget->show();
        for (int round = 0; round < 5; ++round) // one part of the layout follows the other
            QApplication::processEvents();
        widget->grab().save(folder + '/' + page.title + ".png");
    }
}

int main(int argc, char **argv)
{
    QApplication application(argc, argv);
    look::apply(application);
    installMessageBox();

    QCommandLineParser options;
    const QCommandLineOption save("save", "Saves pictures of the pages into this folder and ends.", "folder");
    const QCommandLineOption size("size", "Size of these pictures, 1000x720 without it.", "size", "1000x720");
    options.addOptions({save, size});
    options.addHelpOption();
    options.process(application);
    const QString title = options.positionalArguments().value(0);
    if (options.isSet(save)) {
        const QStringList sides = options.value(size).split('x');
        savePages(options.value(save), title, {sides.value(0).toInt(), sides.value(1).toInt()});
        return 0;
    }

    QMainWindow window;
    auto *halves = new QSplitter;
    window.setCentralWidget(halves);
    window.setWindowTitle("Galerie");
    auto *list = new QListWidget;
    auto *shown = new QStackedWidget;
    for (const GalleryPage &page : galleryPages()) {
        list->addItem(page.title);
        shown->addWidget(page.create());
    }
    QObject::connect(list, &QListWidget::currentRowChanged, shown, &QStackedWidget::setCurrentIndex);
    halves->addWidget(list);
    halves->addWidget(shown);
    halves->setSizes({200, 1000});
    window.resize(1280, 740);
    const auto found = list->findItems(title, Qt::MatchExactly);
    list->setCurrentItem(found.isEmpty() ? list->item(0) : found.first());
    window.show();
    return application.exec();
}
