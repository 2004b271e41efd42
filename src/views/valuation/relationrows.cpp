#include "views/valuation/relationrows.h"

#include "cadastre/codelists.h"
#include "cadastre/proceeding.h"
#include "toolkit/grid/grid.h"

enum Column { Section, Type, Description, Entitled, Obliged, Rank };

// ---- what a row stands for

// From the low end: four bits for the part, twelve for the deed, and the index.
quint64 RelationPlace::id() const
{
    return quint64(index) << 16 | quint64(deed + 1) << 4 | quint64(part);
}

RelationPlace RelationPlace::of(quint64 id)
{
    return {Part(id & 0xf), int(id >> 16), int(id >> 4 & 0xfff) - 1};
}

template <class List> static auto *at(List &list, int index)
{
    return index >= 0 && std::size_t(index) < list.size() ? &list[std::size_t(index)] : nullptr;
}

const KN_JPV *RelationPlace::relation(const LV_Item &sheet) const
{
    switch (part) {
    case B1: return at(sheet.CastB1, index);
    case C: return at(sheet.CastC, index);
    case D: return at(sheet.CastD, index);
    default: return nullptr;
    }
}

KN_JPV_Listina *RelationPlace::deedIn(LV_Item &sheet) const
{
    if (part == E) {
        KN_Nabyvaci *title = at(sheet.CastE, index);
        return title ? &title->Listina : nullptr;
    }
    auto *named = const_cast<KN_JPV *>(relation(sheet));
    return named ? at(named->JPV_LISTINY, deed) : nullptr;
}

// ---- rows

void RelationRows::setColumns(Grid &grid, const Link &openDeed, const Link &showPrice)
{
    using Column = GridColumn<>;
    Column obliged("Povinnost k", 165), rank("Pořadí k", 72);
    obliged.stretch().onClick(openDeed);
    rank.onClick(showPrice);
    obliged.cell.clickable = rank.cell.clickable = false; // but for the links themselves
    grid.setColumns({
        Column("O", 26).bold(),
        Column("Typ vztahu", 146).stretch(), // a proceeding's code stays whole in a small window
        Column("Popis", 180).stretch(),
        Column("Oprávnění pro", 165).stretch(),
        obliged,
        rank,
    });
}

RelationRows::RelationRows(Grid &grid, const LV_Item &sheet)
    : grid(grid)
    , sheet(sheet)
{
}

void RelationRows::add()
{
    const JPV_Filter &filter = sheet.filter;
    addRelations(Part::B1, sheet.CastB1, [&](const KN_JPV &relation) { return filter.showsB1(relation); });
    addRelations(Part::C, sheet.CastC, [&](const KN_JPV &relation) { return filter.showsC(relation, sheet); });
    addRelations(Part::D, sheet.CastD, [&](const KN_JPV &relation) { return filter.showsD(relation, sheet); });
    if (filter.showD1)
        addNotices();
    if (filter.showE && filter.person == 0)
        addTitles();
}

GridRow &RelationRows::addRow(const RelationPlace &place, look::Colour ground)
{
    static constexpr const char *labels[] = {"", "B1", "C", "D", "D1", "E"};
    GridRow &row = grid.addRow(place.id(), 1);
    row.lines = GridRow::allLines;
    row.setGround(ground);
    if (place.deed < 0)
        row[Section] = labels[place.part];
    return row;
}

void RelationRows::addRelations(Part part, const std::vector<KN_JPV> &relations,
                                const std::function<bool(const KN_JPV &)> &isShown)
{
    proceeding.clear();
    const KN_JPV *before = nullptr;
    for (std::size_t index = 0; index < relations.size(); ++index) {
        const KN_JPV &relation = relations[index];
        if (!isShown(relation))
            continue;
        const RelationPlace place{part, int(index)};
        addCaption(relation, part == Part::D && !before ? "D - Poznámky a další" : "");
        addRelation(place, relation);
        addDeeds(place, relation, before);
        before = &relation;
    }
}

// Relations of one proceeding stand together below its caption.
void RelationRows::addCaption(const KN_JPV &relation, const QString &general)
{
    const QString type = TYPRAV_Table.name(relation.TYP_PRAVNIHO_VZTAHU);
    const QString label = proceedingOf(relation);
    if (label.isEmpty()) {
        if (!general.isEmpty())
            grid.addCaption(general);
        else if (!proceeding.isEmpty())
            grid.addCaption("bez řízení    " + type);
        proceeding.clear();
        return;
    }
    if (label != std::exchange(proceeding, label) && !relation.NADRIZ_HJPV_ID)
        grid.addCaption(label + "    " + type);
}

void RelationRows::addRelation(const RelationPlace &place, const KN_JPV &relation)
{
    const bool isMain = !relation.NADRIZ_HJPV_ID;
    GridRow &row = addRow(place, isMain ? look::Colour::GreenMark : look::Colour::PaleGreenMark);
    row[Type] = TYPRAV_Table.name(relation.TYP_PRAVNIHO_VZTAHU);
    row[Type].bold = true;
    if (!relation.concernsSubject)
        row[Type].icons = {look::icon("dialog-cancel")};
    row[Description] = relation.POPIS_PRAVNIHO_VZTAHU;

    row[Entitled] = relation.Opravneni.FormatText(false);
    row[Obliged] = relation.Povinni.FormatText();
    row[Rank] = relation.PORADI_K.isValid() ? relation.PORADI_K.toString("dd.MM.yyyy  HH:mm")
                                            : *relation.text_o_prednostnim_poradi;
}

static QString textOf(const KN_JPV_Listina &deed)
{
    QString text = "Listina:  ";
    deed.FormatText(text);
    return text;
}

static void makeLink(Cell &cell, const QString &text, const QString &icon)
{
    cell = text;
    cell.icons = {look::icon(icon)};
    cell.colour = look::Colour::Active;
    cell.clickable = true;
}

static void showLink(const KN_JPV_Listina &deed, Cell &cell)
{
    makeLink(cell, deed.inStore ? "prohlížet listinu" : "koupit listinu", deed.inStore ? "viewpdf" : "download");
}

// A deed without an id is known by its proceeding.
static bool isSame(const KN_JPV_Listina &a, const KN_JPV_Listina &b)
{
    return a.LISTIN_ID == b.LISTIN_ID && (a.LISTIN_ID || a.IDENT_RIZENI.label() == b.IDENT_RIZENI.label());
}

// Deeds that the relation before rests on, too, stand there with their links.
void RelationRows::addDeeds(RelationPlace place, const KN_JPV &relation, const KN_JPV *before)
{
    for (const KN_JPV_Listina &deed : relation.JPV_LISTINY) {
        ++place.deed;
        GridRow &row = addRow(place, look::Colour::YellowMark);
        row[Type] = proceedingOf(deed);
        row[Description] = textOf(deed);
        row[Description].span = Obliged - Description;
        const auto isDeed = [&deed](const KN_JPV_Listina &other) { return isSame(other, deed); };
        if (before && std::ranges::any_of(before->JPV_LISTINY, isDeed))
            row.setColour(look::Colour::Muted);
        else
            showLink(deed, row[Obliged]);
    }
}

void RelationRows::addNotices()
{
    if (!sheet.CastD1.empty())
        grid.addCaption("D1 Plomby a upozornění");
    for (std::size_t index = 0; index < sheet.CastD1.size(); ++index) {
        const KN_Upozorneni &notice = sheet.CastD1[index];
        QStringList proceedings;
        QString named;
        for (const KN_Upozorneni_Rizeni &each : notice.SEZNAM_RIZENI) {
            proceedings += each.IDENT_RIZENI.label();
            FormatStavbyList(each.Stavby, named);
            FormatJpvParcely(each.Parcely, named);
            FormatJpvJednotky(each.Jednotky, named);
            FormatJpvPravaStavby(each.PravaStavby, named);
        }
        GridRow &row = addRow({Part::D1, int(index)}, look::Colour::OrangeMark);
        row[Type] = proceedings.join("\r\n");
        row[Description] = notice.NAZEV;
        row[Description].span = Obliged - Description;
        row[Obliged] = named;
    }
}

void RelationRows::addTitles()
{
    bool isFirst = true;
    for (std::size_t index = 0; index < sheet.CastE.size(); ++index) {
        const KN_Nabyvaci &title = sheet.CastE[index];
        if (!sheet.filter.MatchesOwnerE(title, sheet))
            continue;
        if (std::exchange(isFirst, false))
            grid.addCaption("E nabývací tituly");
        GridRow &row = addRow({Part::E, int(index)}, look::Colour::BlueMark);
        row[Type] = proceedingOf(title.Listina);
        row[Description] = textOf(title.Listina);
        QString people;
        FormatJpvOsoby(title.NT_PRO, people);
        row[Entitled] = people;
        showLink(title.Listina, row[Obliged]);
        if (title.Listina.hasPriceRecord)
            makeLink(row[Rank], "prohlížet CÚ", "price");
    }
}
