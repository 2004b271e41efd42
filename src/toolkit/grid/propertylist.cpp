#include "toolkit/grid/propertylist.h"

#include "toolkit/grid/grid.h"

#include <QLabel>
#include <QVBoxLayout>

// ---- one row

GridRow &Property::cells() const
{
    return list->grid->row(row);
}

Property &Property::highlight()
{
    cells().setGround(look::Colour::GreenMark);
    return bold();
}

Property &Property::warn()
{
    cells().setGround(look::Colour::RedMark);
    return *this;
}

Property &Property::bold()
{
    cells()[1].bold = true;
    return *this;
}

Property &Property::lines(int number)
{
    cells().lines = number;
    return *this;
}

Property &Property::onDoubleClick(std::function<void()> action)
{
    list->behind(row).action = std::move(action);
    cells()[1].colour = look::Colour::Active;
    return *this;
}

// ---- groups

Property PropertyGroup::add(const QString &name, const QString &value, const QString &description)
{
    GridRow &row = list->grid->addRow(0, level);
    row[0] = name;
    row[1] = value;
    const int index = list->grid->rowCount() - 1;
    list->behind(index).description = description;
    return {list, index};
}

PropertyGroup PropertyGroup::group(const QString &caption, bool expanded)
{
    list->grid->addCaption(caption, level).expanded = expanded;
    return {list, level + 1};
}

// ---- the list

PropertyList::PropertyList(QWidget *parent)
    : QWidget(parent)
    , grid(new Grid(this))
    , description(new QLabel(this))
{
    grid->setColumns({GridColumn("", 100), GridColumn("", 80).stretch()});
    grid->setHeaderVisible(false);
    grid->setIndentBelowCaptions(true);
    connect(grid, &Grid::selectionChanged, this, &PropertyList::describe);
    connect(grid, &Grid::doubleClicked, this, &PropertyList::act);

    description->setTextFormat(Qt::PlainText);
    description->setWordWrap(true);
    description->setAlignment(Qt::AlignLeft | Qt::AlignTop);
    description->setContentsMargins(look::spacing, 4, look::spacing, 4);
    description->setMinimumHeight(2 * description->fontMetrics().lineSpacing() + 8);
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(grid, 1);
    layout->addWidget(description);
    setFocusProxy(grid);
}

void PropertyList::refill(const std::function<void()> &addGroups)
{
    details.clear();
    grid->clearSelection();
    grid->refill(addGroups);
    describe();
}

PropertyGroup PropertyList::group(const QString &caption, bool expanded)
{
    return PropertyGroup(this, 0).group(caption, expanded);
}

PropertyList::Behind &PropertyList::behind(int row)
{
    if (std::size_t(row) >= details.size())
        details.resize(std::size_t(row) + 1);
    return details[std::size_t(row)];
}

void PropertyList::describe()
{
    const int row = grid->currentRow();
    description->setText(row < 0 ? QString() : behind(row).description);
}

void PropertyList::act(int row)
{
    if (const auto action = behind(row).action) // a copy, since it may fill the list again
        action();
}
