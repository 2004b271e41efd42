#include "toolkit/forms/factlist.h"

#include "toolkit/look/look.h"

#include <QGridLayout>
#include <QLabel>

FactList::FactList(QWidget *parent)
    : QWidget(parent)
{
    auto *grid = new QGridLayout(this);
    grid->setContentsMargins({});
    grid->setHorizontalSpacing(look::spacing);
    grid->setVerticalSpacing(0);
    grid->setAlignment(Qt::AlignLeft | Qt::AlignTop);
}

void FactList::setLines(const QList<Line> &lines)
{
    qDeleteAll(findChildren<QLabel *>());
    auto *grid = static_cast<QGridLayout *>(layout());
    qsizetype longest = 0;
    for (const Line &line : lines)
        longest = std::max(longest, line.size());
    for (int row = 0; row < lines.size(); ++row)
        for (int place = 0; place < lines[row].size(); ++place) {
            auto *name = new QLabel(lines[row][place].first, this);
            name->setProperty("look", "label");
            name->setIndent(place == 0 ? 0 : look::spacing);
            auto *value = new QLabel(lines[row][place].second, this);
            value->setTextFormat(Qt::PlainText);
            value->setTextInteractionFlags(Qt::TextSelectableByMouse);
            const bool isLast = place + 1 == lines[row].size();
            grid->addWidget(name, row, 2 * place);
            grid->addWidget(value, row, 2 * place + 1, 1, isLast ? 2 * int(longest - place) - 1 : 1);
            // Left to themselves they would be shown only later, when the form has found its size without them.
            name->show();
            value->show();
        }
    updateGeometry();
}

void FactList::setColumns(const QList<Fact> &facts, int height)
{
    QList<Line> lines(height);
    for (qsizetype number = 0; number < facts.size(); ++number)
        lines[number % height] += facts[number];
    setLines(lines);
}
