#include "datacard/pastedareas.h"

#include "datacard/arealayout.h"
#include "foundation/formula/formula.h"

#include <QRegularExpression>

#include <algorithm>

namespace {

using Row = DKarta_Vymera_Item;
// Puts a text into a row; false when it means nothing there.
using Reader = std::function<bool(Row &, const QString &)>;
using Lines = std::vector<QStringList>;

QString withoutBlanks(QString text)
{
    static const QRegularExpression blanks("\\s");
    return text.remove(blanks);
}

bool isSame(const QString &a, const QString &b)
{
    return withoutBlanks(a).compare(withoutBlanks(b), Qt::CaseInsensitive) == 0;
}

bool isNumber(const QString &text)
{
    return formulaResultOf(withoutBlanks(text)).error == FormulaError::None;
}

void collectKategorie(const MenuList &menu, std::vector<Kategorie> &found)
{
    for (const MenuEntry &entry : menu) {
        if (const auto kategorie = entry.kind == MenuEntry::Item ? chosenKategorie(entry.id) : std::nullopt)
            found.push_back(*kategorie);
        collectKategorie(entry.entries, found);
    }
}

Reader storeyReader(const DKartaBase &card)
{
    return [storeys = storeysOf(card).choices](Row &row, const QString &text) {
        const auto found =
            std::ranges::find_if(storeys, [&](const ComboPodlaziItem &storey) { return isSame(storey.text, text); });
        if (found != storeys.end())
            row.umisteni_ID = found->code;
        return found != storeys.end();
    };
}

Reader categoryReader(const DKartaBase &card)
{
    std::vector<Kategorie> offered;
    collectKategorie(kategorieMenuOf(card), offered);
    return [offered](Row &row, const QString &text) {
        const auto found =
            std::ranges::find_if(offered, [&](const Kategorie &each) { return isSame(each.text, text); });
        if (found != offered.end())
            row.setKategorie(*found);
        return found != offered.end();
    };
}

Reader countableTypeReader(const DKartaBase &card)
{
    return [types = countableTypesOf(card)](Row &row, const QString &text) {
        const auto found = std::ranges::find_if(types, [&](const CountableType &type) {
            return isSame(type.shortText, text) || isSame(type.menuText, text);
        });
        if (found != types.end())
            row.setCountableType(*found);
        return found != types.end();
    };
}

bool readRoom(Row &row, const QString &text)
{
    row.nazev = text;
    return !isNumber(text);
}

bool readArea(Row &row, const QString &text)
{
    row.vymera_txt = text;
    row.vymera = EvaluateFormula(withoutBlanks(text));
    return isNumber(text);
}

Lines linesOf(const QString &text)
{
    Lines lines;
    for (const QString &line : QString(text).remove('\r').split('\n')) {
        QStringList cells = line.split('\t');
        for (QString &cell : cells)
            cell = cell.trimmed();
        if (cells.count(QString()) < cells.size())
            lines.push_back(cells);
    }
    return lines;
}

bool readsAll(const Reader &read, const Lines &lines, qsizetype column)
{
    Row tried;
    return std::ranges::all_of(lines, [&](const QStringList &cells) {
        const QString text = cells.value(column);
        return text.isEmpty() || read(tried, text);
    });
}

// A reader for each column of the lines; none for a blank one. Nothing when one can't be told or the area is missing.
std::optional<std::vector<Reader>> readersOf(const Lines &lines, const std::vector<Reader> &known)
{
    qsizetype columns = 0;
    for (const QStringList &cells : lines)
        columns = std::max(columns, cells.size());
    std::vector<Reader> found;
    auto next = known.begin();
    for (qsizetype column = 0; column < columns; ++column) {
        if (std::ranges::all_of(lines, [&](const QStringList &cells) { return cells.value(column).isEmpty(); })) {
            found.emplace_back();
            continue;
        }
        next = std::find_if(next, known.end(), [&](const Reader &read) { return readsAll(read, lines, column); });
        if (next == known.end())
            return {};
        found.push_back(*next++);
    }
    return !lines.empty() && next == known.end() ? std::optional(found) : std::nullopt;
}

// Most rooms are of one type alone. Under the roof their ceiling may be sloped or not, which only the appraiser knows.
void findCountableType(Row &row, std::span<const CountableType> types)
{
    const bool isUnderRoof = storeyKind(row.umisteni_ID) == StoreyKind::Attic;
    std::vector<const CountableType *> possible;
    for (const CountableType &type : types)
        if ((isUnderRoof || !(type.flags & CountableType::SlopedCeiling))
            && std::ranges::any_of(type.rooms, [&](const IdText &room) { return isSame(room.text, row.nazev); }))
            possible.push_back(&type);
    if (possible.size() == 1)
        row.setCountableType(*possible.front());
}

} // namespace

bool appendPastedAreas(DKartaBase &card, const QString &text, quint32 storey)
{
    const std::vector<Reader> known = {storeyReader(card), categoryReader(card), countableTypeReader(card), readRoom,
                                       readArea};
    Lines lines = linesOf(text);
    auto readers = readersOf(lines, known);
    if (!readers && lines.size() > 1) {
        lines.erase(lines.begin());
        readers = readersOf(lines, known);
    }
    if (!readers)
        return false;
    DKarta_Vymery &areas = *card.GetVymery();
    for (const QStringList &cells : lines) {
        addAreaRow(areas, storey);
        Row &row = areas.Vymery.back();
        for (std::size_t column = 0; column < readers->size(); ++column)
            if (const QString cell = cells.value(qsizetype(column)); !cell.isEmpty())
                readers->at(column)(row, cell);
        if (isCountable(row, areas) && row.z_typ_kod == 0)
            findCountableType(row, countableTypesOf(card));
    }
    return true;
}
