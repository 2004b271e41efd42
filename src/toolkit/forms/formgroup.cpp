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
    parts->setSpacing(6);
    if (!boxed) {
        rowsLayout->setContentsMargins(0, 0, 0, 0);
        parts->addLayout(rowsLayout);
        return;
    }
    titleLabel = new QLabel(this);
    titleLabel->setProperty("look", "group");
    titleLabel->setTextFormat(Qt::PlainText);
    titleLabel->setIndent(3);
    auto *box = new QFrame(this);
    box->setProperty("look", "box");
    rowsLayout->setContentsMargins(14, 12, 14, 12);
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

void FormGroup::update()
{
    setVisible(!rowsLayout->isEmpty());
}
