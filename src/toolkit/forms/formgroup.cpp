#include "toolkit/forms/formgroup.h"

#include "toolkit/forms/rowslayout.h"
#include "toolkit/look/look.h"

#include <QFrame>
#include <QLabel>
#include <QVBoxLayout>

FormGroup::FormGroup(bool boxed, QWidget *parent)
    : QWidget(parent)
    , rowsLayout(new RowsLayout)
{
    auto *parts = new QVBoxLayout(this);
    parts->setContentsMargins(0, 0, 0, 0);
    parts->setSpacing(look::spacing / 2);
    if (!boxed) {
        rowsLayout->setContentsMargins(0, 0, 0, 0);
        parts->addLayout(rowsLayout);
        return;
    }
    titleLabel = new QLabel(this);
    titleLabel->setProperty("look", "group");
    titleLabel->setTextFormat(Qt::PlainText);
    box = new QFrame(this);
    box->setProperty("look", "box");
    rowsLayout->setContentsMargins(12, 9, 12, 9);
    box->setLayout(rowsLayout);
    titleRow = new QHBoxLayout;
    titleRow->setSpacing(look::spacing / 2);
    titleRow->addWidget(titleLabel);
    titleRow->addStretch(1);
    parts->addLayout(titleRow);
    parts->addWidget(box);
}

void FormGroup::addBesideTitle(QWidget *widget)
{
    titleRow->insertWidget(titleRow->count() - 1, widget);
}

void FormGroup::setSwitch(QWidget *widget)
{
    headingSwitch = widget;
    titleLabel->setContentsMargins(0, 0, look::wideSpacing, 0);
    titleLabel->setHidden(titleLabel->text().isEmpty()); // the switch is the heading then
    addBesideTitle(widget);
    widget->show();
    update();
}

void FormGroup::update()
{
    const bool hasRows = !rowsLayout->isEmpty();
    if (box)
        box->setVisible(hasRows);
    setVisible(hasRows || (headingSwitch && !headingSwitch->isHidden()));
    // A column in which nothing is shown leaves its room to the others.
    QWidget *column = parentWidget();
    column->setVisible(!column->layout()->isEmpty());
}
