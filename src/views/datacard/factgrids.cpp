#include "views/datacard/factgrids.h"

#include "cadastre/codelists.h"
#include "cadastre/registers/buildingattributes.h"
#include "cadastre/registers/territorytables.h"
#include "datacard/store/cardcommands.h"
#include "foundation/notices.h"
#include "foundation/number.h"
#include "toolkit/forms/menu.h"
#include "valuation/open/openvaluation.h"
#include "views/datacard/cardtab.h"

namespace {

enum Column { Name, Value };

constexpr char editIcon[] = "document-edit";

constexpr IdText typeNames[] = {
    {int(CardType::None), "???"},
    {int(CardType::Parcel), "Parcela"},
    {int(CardType::OldParcel), "PZE"},
    {int(CardType::Building), "Stavba"},
    {int(CardType::BuildingOnParcel), "Stavba součástí parcely"},
    {int(CardType::BuildingOfRight), "Stavba součástí PS"},
    {int(CardType::Unit), "Jednotka"},
    {int(CardType::BuildingRight), "Právo stavby"},
};

// Empty for 0.
QString figure(quint64 number, const char *unit = nullptr)
{
    if (number == 0)
        return {};
    return unit ? FormatGroupedInt64(qint64(number)) + ' ' + unit : QString::number(number);
}

} // namespace

FactGrid::FactGrid(CardTab &tab, const GridColumn<> &values)
    : tab(tab)
{
    setHeaderVisible(false);
    setColumns({GridColumn<>({}, 96), values});
    fitRows();
}

Cell &FactGrid::add(const QString &name, const QString &value, quint64 id)
{
    GridRow &row = addRow(id);
    row.lines = 3;
    row[Name] = name;
    row[Name].colour = look::Colour::Muted;
    row[Value] = value;
    row[Value].editable = row[Value].clickable = false;
    return row[Value];
}

// ---- the cadastre

BasicDataGrid::BasicDataGrid(CardTab &tab)
    : FactGrid(tab, GridColumn<>({}, 220).stretch().limit(decltype(DKartaStavba::NazevStavby)::maxLength))
{
    connect(this, &Grid::edited, this, &BasicDataGrid::takeName);
}

void BasicDataGrid::Fill()
{
    refill([this] {
        switch (tab.card().GetKind()) {
        case CardKind::Building: return fillBuilding();
        case CardKind::Unit: return fillUnit();
        default: return fillLand();
        }
    });
}

void BasicDataGrid::addHeading(const QString &kind)
{
    addCaption(kind + " - Základní údaje");
    if (const auto *building = tab.card().as<DKartaStavba>()) {
        constexpr quint64 nameRow = 1;
        Cell &name = add("Název stavby", building->NazevStavby, nameRow);
        name.bold = name.editable = true;
        name.ground = look::Colour::PaleGreenMark;
        name.icons = {look::icon(editIcon)};
    }
    add("Nemovitost", tab.card().Nazev).bold = true;
}

void BasicDataGrid::addTerritory()
{
    add("Kat. území", QString("%1  %2").arg(tab.card().KU).arg(KU_Table.name(tab.card().KU)));
}

void BasicDataGrid::addBuildingUse()
{
    add("Stavba využití", ZPVYBU_Table.name(tab.part<KN_StavbaBase>().ZPVYBU_KOD));
}

void BasicDataGrid::addBuildingId()
{
    add("IdKN stavba", figure(tab.part<KN_StavbaBase>().IdKN));
}

void BasicDataGrid::addLand(bool withTerritory)
{
    const KN_ParcelaBase &parcel = tab.part<KN_ParcelaBase>();
    add("Parcela druh", DRUPOZ_Table.name(parcel.DRUPOZ_KOD));
    add("Parcela využití", ZPVYPA_Table.name(parcel.ZPVYPA_KOD));
    add("Parcela výměra", figure(parcel.VYMERA_PARCELY, "m2"));
    if (withTerritory)
        addTerritory();
    add("IdKN parcela", figure(parcel.IdKN));
}

void BasicDataGrid::fillBuilding()
{
    const CardType type = tab.card().DK_Typ;
    addHeading(codeText(typeNames, int(type)));
    addBuildingUse();
    addTerritory();
    addBuildingId();
    addCaption(type == CardType::BuildingOnParcel ? "Parcela (součástí)" : "Na parcele (není součástí)");
    addLand(false);
}

void BasicDataGrid::fillLand()
{
    addHeading("Parcela");
    addLand(true);
    if (tab.part<KN_StavbaBase>().IdKN == 0)
        return;
    const auto choice = kindChoice(tab.card(), *g_Posudek.sheets);
    const bool isPart = choice && isBuilding(choice->facts.type); // the card doesn't follow that by itself
    addCaption(isPart ? "Stavba na parcele (součástí)" : "Stavba na parcele (není součástí)");
    addBuildingUse();
    addBuildingId();
}

void BasicDataGrid::fillUnit()
{
    const KN_Jednotka &unit = tab.card<DKartaJednotka>().jednotkaKN;
    addHeading(codeText(typeNames, int(tab.card().DK_Typ)));
    add("Typ", TYPJED_Table.name(unit.TYPJED_KOD));
    add("Využití", ZPVYJE_Table.name(unit.ZPVYJE_KOD));
    add("Podíl", QString("%1 / %2").arg(unit.PODIL_CITATEL).arg(unit.PODIL_JMENOVATEL));
    addTerritory();
    add("IdKN jednotka", figure(unit.IdKN));
    addCaption("Stavba");
    addBuildingUse();
    addBuildingId();
    addCaption("Parcela");
    addLand(false);
}

void BasicDataGrid::takeName(int row)
{
    tab.card<DKartaStavba>().NazevStavby = std::as_const(*this).row(row)[Value].value.toString();
    notices::post(Notice::PropertyListChanged);
}

// ---- the territorial register

namespace {

struct Connection {
    const char *name;
    quint32 CUZK_RUIAN_Stavba::*code;
    const CodeTable *texts;
};
// A row's id is its place here, counted from 1.
constexpr Connection connections[] = {
    {"Kanalizace", &CUZK_RUIAN_Stavba::Kanal, &KanalizaceTable},
    {"Plyn", &CUZK_RUIAN_Stavba::Plyn, &PlynTable},
    {"Vodovod", &CUZK_RUIAN_Stavba::Voda, &VodovodTable},
};

QString streetText(const CUZK_RUIAN_Stavba &building)
{
    QString text = building.Ulice;
    if (!building.CislaDomovni.empty() && building.CislaDomovni.front())
        text += ' ' + QString::number(building.CislaDomovni.front());
    if (building.CO)
        text += '/' + QString::number(building.CO);
    return text + QString(building.COP);
}

QString builtUpAreaText(const CUZK_RUIAN_Stavba &building)
{
    const QString recorded = figure(building.ZPlocha, "m2"), measured = figure(building.ComputeBuiltUpArea(), "m2");
    if (measured.isEmpty())
        return recorded;
    return recorded.isEmpty() ? measured + " (z geometrie)" : recorded + "  (z geometrie: " + measured + ')';
}

} // namespace

DKarta_RUIAN_GridCtrl::DKarta_RUIAN_GridCtrl(CardTab &tab)
    : FactGrid(tab, GridColumn<>({}, 220).stretch().onClick(
                        [this](GridRow &row, const CellClick &where) { chooseConnection(row, where); }))
{
}

void DKarta_RUIAN_GridCtrl::Fill()
{
    const CUZK_RUIAN_Stavba &building = tab.part<CUZK_RUIAN_Stavba>();
    refill([&] {
        addCaption("Informace o stavebním objektu z RUIAN");
        add("Typ", building.FormatNumbers());
        add("Využití", ZPVYBU_Table.name(building.Vyuziti));
        if (building.CastObce)
            add("Část obce", QString("%1  %2").arg(building.CastObce).arg(CASTOBCE_Table.name(building.CastObce)));
        if (building.UlKod)
            add("Ulice", streetText(building));

        addCaption("Konstrukce / provedení");
        Cell &completion = add("Dokončení", {});
        completion = building.Dokonceni;
        completion.alignment = Qt::AlignLeft;
        add("Konstrukce", codeText(DruhKonstrukceTable, int(building.Konst)));
        add("Zast.plocha", builtUpAreaText(building));
        add("Podlaží celkem", figure(building.Podlazi));
        add("Ob.prostor", figure(building.ObProstor, "m3"));
        add("Podl.plocha", figure(building.PPlocha, "m2"));
        add("Počet bytů", figure(building.Bytu));
        quint64 id = 0;
        for (const Connection &connection : connections) {
            Cell &cell = add(connection.name, codeText(*connection.texts, int(building.*connection.code)), ++id);
            cell.clickable = cell.tabStop = true;
            cell.icons = {look::icon(editIcon)};
            if (cell.isEmpty())
                cell.ground = look::Colour::RedMark;
        }
        add("Výtah", codeText(VytahTable, int(building.Vytah)));
        add("Vytápění", codeText(VytapeniTable, int(building.Vytapnei)));
    });
}

void DKarta_RUIAN_GridCtrl::chooseConnection(const GridRow &row, const CellClick &where)
{
    const Connection &connection = connections[row.id - 1];
    if (const auto code = ChoiceMenu(*connection.texts).choose(where.place.bottomLeft())) {
        tab.part<CUZK_RUIAN_Stavba>().*connection.code = quint32(*code);
        tab.changed();
    }
}
