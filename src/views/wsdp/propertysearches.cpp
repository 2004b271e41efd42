#include "views/wsdp/propertysearches.h"

#include "cadastre/codelists.h"

using Column = GridColumn<>;

// ---- parcels

WSDP_ParcelyDlg::WSDP_ParcelyDlg(QWidget *parent)
    : WsdpSearchDialog("Vyhledat parcelu", WSDP_ObecKU_Dlg_Part::Territories, parent)
{
    form.edit(Number, "Parcelní číslo", &number).columns(12).prompt("např. 418/2");
    addResults({Column("Parcela", 100), Column("Výměra m2", 85).rightAligned(), Column("Druh pozemku", 170).stretch(),
                Column("Stavba", 200).stretch()});
}

auto WSDP_ParcelyDlg::search() -> std::vector<Hit>
{
    std::vector<Hit> found;
    auto query = WsdpParcelQuery::fromText(number);
    if (!hasPlace() || !has(query.has_value(), Number, "Zadejte parcelní číslo, například 418 nebo 418/2."))
        return found;
    query->katastrUzemiKod = picker->place();
    query->datumK = terms.datumK();
    for (const WsdpParcel &parcel : findParcels(*query)) {
        found.push_back({{parcel.number(), toVariant(parcel.VYMERA_PARCELY), DRUPOZ_Table.name(parcel.DRUPOZ_KOD),
                          parcel.stavba.exists() ? parcel.stavba.FormatText() : QString()},
                         parcel.sheet()});
        for (const WSDP_LV_Item &other : parcel.otherSheets())
            found.push_back({{"na jiném LV:  " + other.property}, other, true});
    }
    return found;
}

// ---- buildings

WsdpHouseSearchDialog::WsdpHouseSearchDialog(const QString &title, QWidget *parent)
    : WsdpSearchDialog(title, WSDP_ObecKU_Dlg_Part::Parts, parent)
{
    form.combo(NumberKind, "Číslo domovní", &query.typStavbyKod, {{1, "č.p."}, {2, "č.e."}});
    form.edit(HouseNumber, {}, &query.cisloDomovni).named("Číslo").max(9'999).blankZero().columns(5).beside();
}

std::optional<WsdpBuildingQuery> WsdpHouseSearchDialog::house()
{
    if (!hasPlace() || !has(query.cisloDomovni != 0, HouseNumber, "Zadejte číslo domovní."))
        return {};
    query.castObceKod = picker->place();
    query.datumK = terms.datumK();
    return query;
}

WSDP_StavbyDlg::WSDP_StavbyDlg(QWidget *parent)
    : WsdpHouseSearchDialog("Vyhledat stavbu", parent)
{
    addResults({Column("Stavba", 180).stretch(), Column("Způsob využití", 170).stretch(),
                Column("Na parcele", 200).stretch()});
}

auto WSDP_StavbyDlg::search() -> std::vector<Hit>
{
    std::vector<Hit> found;
    if (const auto asked = house())
        for (const WsdpBuilding &building : findBuildings(*asked))
            found.push_back({{building.FormatText(), ZPVYBU_Table.name(building.ZPVYBU_KOD),
                              building.parcela.IdKN ? building.parcela.FormatText() : QString()},
                             building.sheet()});
    return found;
}

// ---- units

WSDP_JednotkyDlg::WSDP_JednotkyDlg(QWidget *parent)
    : WsdpHouseSearchDialog("Vyhledat jednotku", parent)
{
    form.edit(UnitNumber, "Jednotka", &unit)
        .columns(9)
        .beside()
        .prompt("všechny")
        .tip("Číslo jednotky tak, jak je zapsáno v katastru, například 133/19.");
    addResults({Column("Jednotka", 85), Column("Typ", 250).stretch(), Column("Způsob využití", 110).stretch(),
                Column("Budova", 150).stretch()});
}

auto WSDP_JednotkyDlg::search() -> std::vector<Hit>
{
    std::vector<Hit> found;
    const auto asked = house();
    const quint64 number = WsdpUnit::numberFromText(unit);
    if (!asked || !has(number || unit->trimmed().isEmpty(), UnitNumber, "Zadejte číslo jako 133/19."))
        return found;
    CUZK_WSDP_Jednotky units = findUnits(*asked, number);
    std::ranges::stable_sort(units, {}, &WsdpUnit::cislo);
    for (const WsdpUnit &hit : units)
        found.push_back({{hit.number(), TYPJED_Table.name(hit.TYPJED_KOD), ZPVYJE_Table.name(hit.ZPVYJE_KOD),
                          hit.stavba.FormatText()},
                         hit.sheet()});
    return found;
}
