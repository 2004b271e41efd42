#include "toolkit/grid/propertylist.h"

#include "toolkit/grid/grid.h"

#include <QLabel>
#include <QScrollBar>
#include <QVBoxLayout>

static constexpr int usualLines = 8;
static constexpr int rowHeight = 23; // lower than a table's: a page has dozens of rows, and none is typed into

enum Column { Name, Value, Button };

// ---- one row

GridRow &Property::cells() const
{
    return list->grid->row(row);
}

Property &Property::highlight()
{
    return ground(look::Colour::GreenMark).bold();
}

Property &Property::warn()
{
    return ground(look::Colour::RedMark);
}

Property &Property::warnOfValue()
{
    cells()[Value].ground = look::Colour::RedMark;
    return *this;
}

Property &Property::ground(look::Colour colour)
{
    cells().setGround(colour);
    return *this;
}

Property &Property::valueColour(look::Colour colour)
{
    cells()[Value].colour = colour;
    return *this;
}

Property &Property::bold()
{
    cells()[Value].bold = true;
    return *this;
}

Property &Property::lines(int number)
{
    cells().lines = number;
    return *this;
}

Property &Property::action(const QString &icon, const QString &tip, std::function<void()> act)
{
    list->details[std::size_t(row)].action = std::move(act);
    GridRow &own = cells();
    own.data = tip;
    own[Value].span = 1;
    own[Button].icons = {look::icon(icon)};
    own[Button].clickable = true;
    return *this;
}

// ---- groups

Property PropertyGroup::add(const QString &name, const QString &value, const QString &description)
{
    GridRow &row = list->grid->addRow(list->newId(id, name), level);
    row.lines = usualLines;
    row[Name] = name;
    row[Value] = value;
    row[Value].span = 2;
    list->details.push_back({description});
    return {list, list->grid->rowCount() - 1};
}

PropertyGroup PropertyGroup::group(const QString &caption, bool expanded)
{
    GridRow &row = list->grid->addCaption(caption, level);
    row.id = list->newId(id, caption);
    row.lines = usualLines;
    row.expanded = list->wasOpen.value(row.id, expanded);
    if (level > 0)
        row.setGround(look::Colour::Stripe);
    list->details.emplace_back();
    return {list, level + 1, row.id};
}

// ---- the list

PropertyList::PropertyList(QWidget *parent)
    : QWidget(parent)
    , grid(new Grid(this))
    , description(new QLabel(this))
{
    GridColumn button =
        GridColumn("", 20).onClick([this](GridRow &row) { act(grid->rowOf(row.id)); }).tip([](const GridRow &row) {
            return row.data.toString();
        });
    button.cell.clickable = false; // but in rows that have an action
    grid->setColumns({GridColumn("", 98).stretch(), GridColumn("", 100).stretch(), button});
    grid->setHeaderVisible(false);
    grid->setRowHeight(rowHeight);
    grid->setNestedCaptions(true);
    connect(grid, &Grid::selectionChanged, this, &PropertyList::describe);
    connect(grid, &Grid::doubleClicked, this, &PropertyList::act);

    description->setTextFormat(Qt::PlainText);
    description->setWordWrap(true);
    description->setContentsMargins(look::spacing, 4, look::spacing, 4);
    description->setMinimumHeight(description->fontMetrics().lineSpacing() + 8);
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(grid, 1);
    layout->addWidget(description);
    setFocusProxy(grid);
}

void PropertyList::refill(const std::function<void()> &addGroups)
{
    grid->refill([] {});
    grid->verticalScrollBar()->setValue(0);
    renew(addGroups);
}

void PropertyList::renew(const std::function<void()> &addGroups)
{
    wasOpen.clear();
    for (int index = 0; index < grid->rowCount(); ++index)
        if (const GridRow &row = std::as_const(*grid).row(index); row.caption)
            wasOpen.insert(row.id, row.expanded);
    details.clear();
    namesakes.clear();
    grid->refill(addGroups);
    describe();
}

void PropertyList::scrollToGroup(const QString &caption)
{
    const auto isOutermost = [this](int row) { return std::as_const(*grid).row(row).level == 0; };
    int first = 0;
    while (first < grid->rowCount() && !(isOutermost(first) && std::as_const(*grid).row(first)[Name].text() == caption))
        ++first;
    int last = first;
    while (last + 1 < grid->rowCount() && !isOutermost(last + 1))
        ++last;
    for (const int row : {last, first})
        if (row < grid->rowCount())
            grid->select(row);
    grid->clearSelection();
}

// A row is known again by its name and its groups, also when others have come or gone above it.
quint64 PropertyList::newId(quint64 group, const QString &name)
{
    const quint64 named = qHash(name, group);
    return named + quint64(namesakes[named]++);
}

void PropertyList::describe()
{
    const int row = grid->currentRow();
    description->setText(row < 0 ? QString() : details[std::size_t(row)].description);
}

void PropertyList::act(int row)
{
    if (const auto action = details[std::size_t(row)].action) // a copy, since it may fill the list again
        action();
}
