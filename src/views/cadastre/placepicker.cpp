#include "views/cadastre/placepicker.h"

#include "cadastre/registers/places.h"
#include "toolkit/forms/lineedit.h"
#include "toolkit/grid/grid.h"

#include <QCoreApplication>
#include <QGridLayout>
#include <QKeyEvent>
#include <QLabel>

using Hit = WSDP_ObecKU_Dlg_Part::Hit;

static constexpr int longestSearch = 80;

// ---- hits

static Hit hitOf(const MunicipalityRow &municipality)
{
    return {municipality.nazev, municipality.kod, OKRES_Table.name(municipality.okres)};
}

template <class Place> static Hit hitOf(const Place &place)
{
    return {place.nazev, place.kod, OBEC_Table.name(place.obec)};
}

// The whole name first, then those that begin so: "Lhota" is a piece of hundreds.
template <class Row> static std::vector<Hit> hitsOf(const std::vector<const Row *> &rows, const QString &typed = {})
{
    std::vector<Hit> hits;
    hits.reserve(rows.size());
    for (const Row *row : rows)
        hits.push_back(hitOf(*row));
    std::ranges::stable_sort(hits, {}, [wanted = typed.trimmed()](const Hit &hit) {
        return std::pair(hit.name.compare(wanted, Qt::CaseInsensitive) != 0,
                         !hit.name.startsWith(wanted, Qt::CaseInsensitive));
    });
    return hits;
}

template <class Row> static std::vector<Hit> search(const TerritoryTable<Row> &table, const QString &typed)
{
    return hitsOf(searchPlaces(table, typed), typed);
}

template <class Place> static const MunicipalityRow *municipalityOf(const Place *place)
{
    return place ? OBEC_Table.find(place->obec) : nullptr;
}

void WSDP_ObecKU_Dlg_Part::Search::show(std::vector<Hit> found)
{
    list->clearSelection();
    hits = std::move(found);
    list->refresh();
    if (!hits.empty())
        list->select(0); // brings the top into sight
    if (hits.size() > 1)
        list->clearSelection();
}

quint32 WSDP_ObecKU_Dlg_Part::Search::chosenCode() const
{
    const std::vector<int> rows = list->selectedRows();
    return rows.empty() ? 0 : hits[std::size_t(rows.front())].code;
}

// ---- the controls

struct WSDP_ObecKU_Dlg_Part::SearchTexts {
    int boxId, listId;
    const char *name, *prompt, *within;
};

WSDP_ObecKU_Dlg_Part::WSDP_ObecKU_Dlg_Part(Mode mode, QWidget *parent)
    : QWidget(parent)
    , mode(mode)
{
    static constexpr SearchTexts ofMunicipality = {1042, 1044, "Obec", "Název obce nebo číselný kód", "Okres"};
    static constexpr SearchTexts ofPlace[] = {
        {1045, 1047, "KÚ", "Název katastrálního území nebo číselný kód", "Obec"},
        {1102, 1101, "Část obce", "Název části obce nebo číselný kód", "Obec"},
    };
    auto *halves = new QHBoxLayout(this);
    halves->setContentsMargins({});
    halves->setSpacing(look::wideSpacing);
    addSearch(municipalities, ofMunicipality);
    addSearch(places, ofPlace[mode]);
    setFocusProxy(municipalities.box);

    using Picker = WSDP_ObecKU_Dlg_Part;
    connect(municipalities.box, &QLineEdit::textEdited, this, &Picker::findMunicipalities);
    connect(places.box, &QLineEdit::textEdited, this, &Picker::findPlaces);
    connect(municipalities.list, &Grid::selectionChanged, this, &Picker::OnObecSelChange);
    connect(places.list, &Grid::selectionChanged, this, &Picker::placeChosen);
}

void WSDP_ObecKU_Dlg_Part::addSearch(Search &search, const SearchTexts &texts)
{
    auto *box = new LineEdit(this);
    search.box = box;
    box->setObjectName(QString("c%1").arg(texts.boxId));
    box->setAccessibleName(texts.name);
    box->setPrompt({texts.prompt});
    box->setMaxLength(longestSearch);
    box->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    box->installEventFilter(this);
    auto *label = new QLabel(texts.name, this);
    label->setProperty("look", "label");
    label->setBuddy(box);

    using Column = GridColumn<Hit>;
    search.list = new Grid(this);
    search.list->setObjectName(QString("c%1").arg(texts.listId));
    search.list->setAccessibleName(texts.name);
    search.list->setCellsOnDemand(true);
    search.list->setRecords([&search]() -> auto & { return search.hits; },
                            {Column(texts.name, 150, &Hit::name).stretch(), Column("Kód", 55, &Hit::code).ungrouped(),
                             Column(texts.within, 110, &Hit::within).stretch()});
    search.list->setRoomForRows(8);

    auto *half = new QGridLayout;
    half->setHorizontalSpacing(look::spacing);
    half->setVerticalSpacing(look::rowSpacing);
    half->addWidget(label, 0, 0);
    half->addWidget(box, 0, 1);
    half->addWidget(search.list, 1, 0, 1, 2);
    static_cast<QBoxLayout *>(layout())->addLayout(half, 1);
}

void WSDP_ObecKU_Dlg_Part::setRoomForRows(int number)
{
    for (Grid *list : {municipalities.list, places.list})
        list->setRoomForRows(number);
}

void WSDP_ObecKU_Dlg_Part::focusNextStep()
{
    if (const Search &open = places.hits.empty() ? municipalities : places; open.hits.empty())
        open.box->setFocus();
    else
        open.list->setFocus();
}

// The arrow key leads from a box into its list.
bool WSDP_ObecKU_Dlg_Part::eventFilter(QObject *object, QEvent *event)
{
    if (event->type() != QEvent::KeyPress || static_cast<QKeyEvent *>(event)->key() != Qt::Key_Down)
        return false;
    Grid *list = object == places.box ? places.list : municipalities.list;
    list->setFocus();
    return QCoreApplication::sendEvent(list, event);
}

// ---- finding and choosing

quint32 WSDP_ObecKU_Dlg_Part::municipality() const
{
    return municipalities.chosenCode();
}

quint32 WSDP_ObecKU_Dlg_Part::place() const
{
    return places.chosenCode();
}

void WSDP_ObecKU_Dlg_Part::findMunicipalities()
{
    municipalities.show(search(OBEC_Table, municipalities.box->text()));
    OnObecSelChange();
}

void WSDP_ObecKU_Dlg_Part::findPlaces()
{
    const QString typed = places.box->text();
    if (typed.isEmpty())
        return OnObecSelChange();
    places.show(mode == Territories ? search(KU_Table, typed) : search(CASTOBCE_Table, typed));
    placeChosen();
}

void WSDP_ObecKU_Dlg_Part::OnObecSelChange()
{
    places.box->clear();
    if (const MunicipalityRow *row = OBEC_Table.find(municipality()))
        places.show(mode == Territories ? hitsOf(territoriesOf(*row)) : hitsOf(partsOf(*row)));
    else
        places.show({});
    emit chosen();
}

void WSDP_ObecKU_Dlg_Part::placeChosen()
{
    const MunicipalityRow *own =
        mode == Territories ? municipalityOf(KU_Table.find(place())) : municipalityOf(CASTOBCE_Table.find(place()));
    if (own && own->kod != municipality()) {
        municipalities.box->clear();
        municipalities.show({hitOf(*own)});
    }
    emit chosen();
}
