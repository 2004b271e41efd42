#include "toolkit/frame/aboutdialog.h"

#include "foundation/files.h"
#include "toolkit/frame/rtf.h"
#include "toolkit/look/look.h"

#include <QCoreApplication>
#include <QLabel>
#include <QTextBrowser>
#include <QVBoxLayout>

static QLabel *createHeading(const QString &text)
{
    auto *label = new QLabel(text);
    label->setProperty("look", "group");
    return label;
}

static QLabel *createSource(int id, const char *address, const char *text)
{
    auto *label = new QLabel(QString("<a href='%1'>%2</a>").arg(address, text));
    label->setObjectName("c" + QString::number(id));
    label->setOpenExternalLinks(true);
    label->setTextInteractionFlags(Qt::TextBrowserInteraction);
    return label;
}

AboutDialog::AboutDialog(const QString &notesPath, QWidget *parent)
    : InformationDialog("MerixCORE", parent)
{
    auto *layout = new QVBoxLayout;
    layout->setSpacing(look::spacing);

    auto *top = new QHBoxLayout;
    auto *icon = new QLabel;
    icon->setPixmap(look::icon("merixcore").pixmap(40, 40));
    auto *version = new QLabel("MerixCORE    verze " + QCoreApplication::applicationVersion());
    version->setObjectName("c1068");
    version->setProperty("look", "status");
    top->addWidget(icon);
    top->addWidget(version, 1);
    layout->addLayout(top);

    layout->addWidget(createHeading("Informace o verzi"));
    auto *notes = new QTextBrowser;
    notes->setObjectName("c1300");
    notes->setMinimumHeight(140);
    QByteArray rtf;
    if (FileExists(notesPath) && ReadFileBytes(notesPath, rtf) == 0)
        notes->setHtml(rtfToHtml(rtf));
    layout->addWidget(notes, 1);

    layout->addWidget(new QLabel("Program smí používat držitel licence a osoby, kterým ji poskytl."));
    layout->addSpacing(look::spacing);
    layout->addWidget(createHeading("Další autorská práva a licence:"));
    auto *sources = new QGridLayout; // in two columns, so that a low screen has room for the notes
    sources->setHorizontalSpacing(look::wideSpacing);
    sources->addWidget(createSource(1108, "https://www.openstreetmap.org/copyright",
                                    "Mapa © přispěvatelé OpenStreetMap, CC BY-SA 2.0"),
                       0, 0);
    sources->addWidget(createSource(1109, "https://www.cuzk.cz", "Mapy a RUIAN © ČÚZK, CC-BY 4.0"), 1, 0);
    sources->addWidget(createSource(1110, "https://www.dibavod.cz", "Mapa DIBAVOD © VÚV TGM"), 2, 0);
    sources->addWidget(createSource(1111, "https://mapy.cz", "Mapové služby Seznam"), 0, 1);
    sources->addWidget(createSource(1112, "https://www.google.com/maps", "Mapové služby Google"), 1, 1);
    layout->addLayout(sources);
    setContent(layout, {640, 620});
}
