#include "toolkit/frame/informationdialog.h"

#include "toolkit/look/look.h"

#include <QDialogButtonBox>
#include <QPushButton>
#include <QScreen>
#include <QScrollArea>
#include <QVBoxLayout>

InformationDialog::InformationDialog(const QString &title, QWidget *parent)
    : QDialog(parent)
{
    setWindowTitle(title);
}

void InformationDialog::setContent(QLayout *content, const QSize &size)
{
    content->setContentsMargins(0, 0, 0, 0);
    auto *sheet = new QWidget;
    sheet->setLayout(content);
    auto *scrolled = new QScrollArea;
    scrolled->setFrameShape(QFrame::NoFrame);
    scrolled->setWidgetResizable(true);
    scrolled->setWidget(sheet);

    auto *buttons = new QDialogButtonBox(QDialogButtonBox::Ok);
    QPushButton *ok = buttons->button(QDialogButtonBox::Ok);
    ok->setProperty("look", "primary");
    ok->setFocus();
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);

    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(24, 20, 24, 20);
    layout->setSpacing(look::wideSpacing);
    layout->addWidget(scrolled, 1);
    layout->addWidget(buttons);
    resize(size.boundedTo(screen()->availableSize() * 0.9));
}
