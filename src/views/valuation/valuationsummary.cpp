#include "views/valuation/valuationsummary.h"

#include "foundation/number.h"
#include "toolkit/forms/factlist.h"
#include "toolkit/forms/picturebox.h"
#include "toolkit/forms/shown.h"
#include "toolkit/look/look.h"
#include "valuation/open/openvaluation.h"
#include "valuation/open/valuationlist.h"
#include "valuation/photos.h"
#include "views/valuation/bankfiles.h"

#include <QFontInfo>
#include <QGridLayout>
#include <QLabel>

static QString controlName(int id)
{
    return QString("c%1").arg(id);
}

static QLabel *enlarged(QLabel *label)
{
    QFont font = label->font();
    font.setPixelSize(int(QFontInfo(font).pixelSize() * 1.2));
    font.setWeight(QFont::DemiBold);
    label->setFont(font);
    return label;
}

ValuationSummary::ValuationSummary(QWidget *parent)
    : QScrollArea(parent)
{
    setFrameShape(NoFrame);
    setWidgetResizable(true);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    auto *sheet = new QWidget;
    sheet->setProperty("look", "sheet");
    number = enlarged(new QLabel);
    content = new QWidget;
    auto *parts = new QVBoxLayout(sheet);
    parts->addWidget(number, 0, Qt::AlignTop);
    parts->addWidget(content);
    sheet->layout()->setContentsMargins(0, 0, 0, 0);
    rows = new QGridLayout(content);
    rows->setContentsMargins(0, 0, look::spacing, 0);
    rows->setHorizontalSpacing(12);
    rows->setVerticalSpacing(look::spacing);
    lock = addLock();
    damage = addText(1312);
    damage->setProperty("look", "warning");
    damage->setMargin(look::spacing);
    numbers = enlarged(addText(1098));
    name = enlarged(addText(1058));
    subject = addText(1185);
    address = addText(1242, "Adresa  ");
    client = addText(1236, "Objednatel  ");
    bank = enlarged(addText(1234, "Banka   "));
    bankLogo = addPicture(1206, {}, 36);
    counts = addCounts();
    photo = addPicture(1238, "Foto  ", 150);
    rows->setRowStretch(rows->rowCount(), 1);
    rows->setColumnStretch(1, 1);
    setWidget(sheet);
    show(nullptr, {});
}

void ValuationSummary::addRow(const QString &label, QWidget *value)
{
    const int row = rows->rowCount();
    if (label.isEmpty()) {
        rows->addWidget(value, row, 0, 1, 2);
        return;
    }
    auto *before = new QLabel(oneLine(label));
    before->setProperty("look", "label");
    rows->addWidget(before, row, 0, Qt::AlignTop);
    rows->addWidget(value, row, 1);
}

QLabel *ValuationSummary::addText(int id, const QString &label)
{
    auto *text = new QLabel;
    text->setObjectName(controlName(id));
    text->setTextFormat(Qt::PlainText);
    text->setWordWrap(true);
    text->setTextInteractionFlags(Qt::TextSelectableByMouse);
    addRow(label, text);
    return text;
}

PictureBox *ValuationSummary::addPicture(int id, const QString &label, int height)
{
    auto *picture = new PictureBox;
    picture->setObjectName(controlName(id));
    picture->setFixedHeight(height);
    picture->setAlignment(Qt::AlignLeft | Qt::AlignVCenter);
    addRow(label, picture);
    return picture;
}

// They need the whole width, so their label stands above them.
FactList *ValuationSummary::addCounts()
{
    auto *heading = new QLabel("Nemovitosti");
    heading->setProperty("look", "group");
    addRow({}, heading);
    auto *facts = new FactList;
    facts->setObjectName(controlName(1300));
    addRow({}, facts);
    return facts;
}

QWidget *ValuationSummary::addLock()
{
    auto *frame = new QFrame;
    frame->setProperty("look", "warning");
    auto *icon = new QLabel;
    icon->setObjectName(controlName(1310));
    icon->setPixmap(look::icon("lock", look::Colour::Warning).pixmap(QSize(22, 22), devicePixelRatioF()));
    holder = new QLabel;
    holder->setObjectName(controlName(1311));
    holder->setTextFormat(Qt::PlainText);
    auto *parts = new QHBoxLayout(frame);
    parts->addWidget(icon);
    parts->addWidget(holder, 1);
    addRow({}, frame);
    return frame;
}

// ---- what is shown

static QString introductoryPhoto(const QString &folder)
{
    FotoDoc photos;
    if (LoadFileAsRoot(photos, folder + "/FOTO/Uvod.xml") != FileOk || photos.FotoSeznam.empty())
        return {};
    return folder + "/FOTO/" + photos.FotoSeznam.front().foto_fname;
}

static QList<FactList::Line> countsOf(const PosudekHead &head)
{
    const auto number = [](quint32 value) { return groupDigits(QString::number(value)); };
    const QString buildings = QString("%1  (%2 samost., %3 součástí)")
                                  .arg(number(head.stavby_sam_no + head.stavby_souc_no), number(head.stavby_sam_no),
                                       number(head.stavby_souc_no));
    return {
        {{"KÚ:", number(head.ku_no)}, {"LV:", number(head.lv_no)}},
        {{"Parcely:", number(head.parcely_no)},
         {"PZE:", QString("%1  (%2 m2)").arg(number(head.pze_no), number(head.vymera_parcel))}},
        {{"Stavby:", buildings}},
        {{"Jednotky:", number(head.jednotky_no)}, {"Práva stavby:", number(head.ps_no)}},
    };
}

// A folder's name is one long word, which may go on in the next line.
static QString breakable(QString name)
{
    return name.replace('_', QString("_") + QChar(0x200B));
}

void ValuationSummary::show(const PosudekHead *shown, const QString &group)
{
    content->setVisible(shown);
    number->hide();
    const PosudekHead head = shown ? *shown : PosudekHead();
    const bool hasBank = head.banka_pro && head.banka_ico;
    numbers->setText(QString("%1 / %2 / %3").arg(head.cislo1).arg(head.cislo2).arg(head.rok));
    name->setText(head.nazev);
    subject->setText(head.PredmetText);
    address->setText(linesOf(head.adresa.FormatAddress()));
    client->setText(linesOf(head.objednatel.FormatText()));
    bank->setText(hasBank ? *head.banka : QString());
    bankLogo->setVisible(hasBank && bankLogo->LoadImageFile(bankLogoPath(head.banka_ico)));
    counts->setLines(countsOf(head));
    counts->setVisible(!head.damaged); // they are unknown, not zero
    photo->LoadImageFile(shown ? introductoryPhoto(valuationFolder(head, group)) : QString());

    const QString renamed = shown ? foreignFolderName(head, group) : QString();
    damage->setText(renamed.isEmpty()
                        ? "Hlavičku ocenění nelze přečíst. Ocenění lze otevřít a hlavičku vyplnit znovu; ostatní části "
                          "zůstanou a poškozený soubor se uschová."
                        : "Adresář ocenění někdo přejmenoval. Otevřít ho půjde, až bude mít zase svůj název.\n\nTeď: "
                              + breakable(renamed) + "\nMá být: " + breakable(valuationFolderName(head)));
    damage->setVisible(head.damaged || !renamed.isEmpty());
    QString user;
    lock->setVisible(shown && IsPosudekLocked(head, group, &user));
    holder->setText("Zamčeno uživatelem\n" + user);
}

void ValuationSummary::showNumber(std::size_t valuations)
{
    show(nullptr, {});
    number->setText(QString("Vybraná ocenění: %1").arg(valuations));
    number->show();
}
