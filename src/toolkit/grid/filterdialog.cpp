#include "toolkit/grid/filterdialog.h"

#include "toolkit/grid/grid.h"

#include <QDialogButtonBox>
#include <QPushButton>
#include <QVBoxLayout>

FilterDialog::FilterDialog(const QStringList &texts, QWidget *parent)
    : QDialog(parent)
    , list(new Grid(this))
{
    setWindowTitle("Filter");
    list->setColumns({GridColumn("", 100).stretch()});
    list->setHeaderVisible(false);
    list->refill([&] {
        list->addRow()[0] = "(Select All)";
        for (const QString &text : texts)
            list->addRow(0, 1)[0] = text;
    });
    for (int row = 0; row < list->rowCount(); ++row)
        list->row(row)[0] = true;

    auto *buttons = new QDialogButtonBox(this);
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("Cancel", QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    auto *layout = new QVBoxLayout(this);
    layout->addWidget(list);
    layout->addWidget(buttons);
    resize(320, 420);
}

std::optional<std::set<QString>> FilterDialog::chosen() const
{
    std::set<QString> passing;
    for (int row = 1; row < list->rowCount(); ++row)
        if (const Cell &cell = list->row(row)[0]; cell.check == Qt::Checked)
            passing.insert(cell.text());
    if (int(passing.size()) == list->rowCount() - 1)
        return {};
    return passing;
}
