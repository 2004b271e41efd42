#include "views/analysis/comparablephoto.h"

#include "toolkit/forms/picturebox.h"
#include "toolkit/forms/shown.h"
#include "toolkit/look/look.h"

#include <QBoxLayout>
#include <QFrame>
#include <QToolButton>

static constexpr int storedSide = 360;

namespace {

struct Button {
    int firstId;
    const char *icon, *tip;
    bool needsPicture;
    void (*action)(PictureBox &);
};

} // namespace

static constexpr Button buttons[] = {
    {8531, "edit-paste", "Vložit ze schránky", false, [](PictureBox &box) { box.PasteFromClipboard(storedSide); }},
    {8501, "document-open", "Vybrat soubor", false, [](PictureBox &box) { box.ChooseFile(storedSide); }},
    {8101, "object-rotate-left", "Otočit vlevo", true, [](PictureBox &box) { box.rotate(-90); }},
    {8201, "object-rotate-right", "Otočit vpravo", true, [](PictureBox &box) { box.rotate(90); }},
    {8401, "edit-delete", "Vymazat fotografii", true, [](PictureBox &box) { box.DeletePicture(); }},
};

ComparablePhoto::ComparablePhoto(int index, const QSize &pictureSize)
    : picture(new PictureBox)
{
    const QString name = QString("Fotografie %1").arg(index + 1);
    picture->setFixedSize(pictureSize);
    picture->setAccessibleName(name);
    auto *frame = new QFrame;
    frame->setProperty("look", "information");
    (new QHBoxLayout(frame))->addWidget(picture);
    frame->layout()->setContentsMargins({});

    auto *row = new QHBoxLayout;
    row->setSpacing(0);
    for (const Button &described : buttons) {
        auto *button = new QToolButton;
        button->setObjectName(QString("c%1").arg(described.firstId + index));
        button->setAutoRaise(true);
        button->setIcon(look::icon(described.icon));
        button->setToolTip(tipOf(described.tip));
        button->setAccessibleName(name + ": " + described.tip);
        connect(button, &QToolButton::clicked, this, [this, &described] { described.action(*picture); });
        row->addWidget(button);
        if (described.needsPicture)
            needPicture.emplace_back(button, button->toolTip());
    }
    row->addStretch();

    auto *parts = new QVBoxLayout(this);
    parts->setContentsMargins({});
    parts->setSpacing(2);
    parts->addWidget(frame);
    parts->addLayout(row);
    parts->setSizeConstraint(QLayout::SetFixedSize);
    connect(picture, &PictureBox::changed, this, &ComparablePhoto::enableButtons);
}

void ComparablePhoto::setPath(const QString &path)
{
    picture->LoadImageFile(path);
    enableButtons();
}

void ComparablePhoto::enableButtons()
{
    const QString whyNot = picture->isEmpty() ? "Nejdříve vložte fotografii." : "";
    for (const auto &[button, tip] : needPicture) {
        button->setEnabled(whyNot.isEmpty());
        button->setToolTip(tipWithReason(tip, whyNot));
    }
}
