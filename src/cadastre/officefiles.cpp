#include "cadastre/officefiles.h"

#include "cadastre/codelists.h"
#include "cadastre/officeitems.h"
#include "cadastre/officerights.h"
#include "cadastre/officevalues.h"

#include <unordered_map>

// ---- extracts

void readExtractHeader(XmlNode root, KN_LV &header)
{
    const XmlNode ZAHLAVI_LV = root.at("LIST_TEXT|TEXTY|ZAHLAVI_LV");
    take(ZAHLAVI_LV.at("KATASTR_UZEMI|kod"), header.KU_Kod);
    take(ZAHLAVI_LV.child("CISLO_LV"), header.LV_Cislo);
    take(ZAHLAVI_LV.child("TEL_ID"), header.Tel_ID);
    take(ZAHLAVI_LV.at("OBEC|kod"), header.Obec);
    header.CisRada = std::strstr(ZAHLAVI_LV.raw("CIS_RADA"), "ve dvou číselných řadách") ? 2 : 1;
    take(root.child("PLATNOST"), header.Platnost);
}

static void readItems(XmlNode TEXTY, KN_LV_Ex &sheet)
{
    const quint32 territory = sheet.KU_Kod;
    readEach(TEXTY.child("POZEMKY"), "PARCELA", territory, sheet.Parcely, readExtractParcel);
    readEach(TEXTY.child("STAVBY"), "BUDOVA", territory, sheet.Stavby, readExtractBuilding);
    readEach(TEXTY.child("JEDNOTKY"), "JEDNOTKA", territory, sheet.Jednotky, readExtractUnit);
    readEach(TEXTY.child("PRAVA_STAVBY"), "PRAVO_STAVBY", territory, sheet.PravaStavby, readExtractBuildingRight);
}

// The parcels of the simplified register are grouped by the older register that they come from.
static void readParcelsZE(XmlNode PARCELY_ZE, std::vector<KN_Parcela_PZE> &parcels)
{
    Text<4> abbreviation;
    quint32 source = 0;
    for (XmlNode group : PARCELY_ZE.children()) {
        take(group.at("ZDROJ_ZE|pozemek_zkratka"), abbreviation);
        take(group.child("KOD_ZDROJE_ZE"), source);
        readEach(group.child("PARCELY_ZE_A_PK"), "PARCELA_ZE", parcels, [&](XmlNode element, KN_Parcela_PZE &parcel) {
            readExtractParcelZE(element, parcel);
            parcel.zkratka = abbreviation;
            parcel.KOD_ZDROJE_ZE = source;
        });
    }
}

static void readRelations(XmlNode JINA_PRAVA, KN_LV_Ex &sheet)
{
    std::vector<KN_JPV> *const parts[] = {&sheet.CastB1, &sheet.CastC, &sheet.CastD};
    static constexpr const char *names[] = {"B1", "C", "D"};
    int position = 0;
    for (XmlNode section = JINA_PRAVA.child("SEKCE_LIST"); section; section = nextOf(section), ++position) {
        // A section tells its name; the sections of older extracts are known by their order.
        const auto *name = std::find_if(std::begin(names), std::end(names), [section](const char *name) {
            return std::strcmp(name, section.attribute("SEKCE")) == 0;
        });
        const auto part = name != std::end(names) ? name - names : position;
        if (part >= std::ssize(parts))
            continue;
        std::vector<KN_JPV> &relations = *parts[part];
        readEach(section.child("JPV_LIST"), "JPV", sheet.KU_Kod, relations, readRelation);
        // A part without relations holds an empty one.
        if (relations.size() == 1 && !relations[0].HJPV_ID)
            relations.clear();
    }
}

// The owners are grouped by the kind of their right.
static void readOwners(XmlNode VLASTNICI_JINI_OPRAVNENI, KN_LV_Ex &sheet)
{
    for (XmlNode group : VLASTNICI_JINI_OPRAVNENI.children()) {
        const quint32 right = TYPRAV_Table.codeOf(group.raw("TYP_VZTAHU"));
        readEach(group.child("SUBJEKTY"), "SUBJEKT", sheet.Vlastnici, [&](XmlNode SUBJEKT, KN_Vlastnik &owner) {
            readExtractOwner(SUBJEKT, sheet.KU_Kod, owner);
            owner.TYP_VZTAHU = right;
        });
    }
}

static void readSoilQualities(XmlNode F_BONITY, KN_LV_Ex &sheet)
{
    if (!F_BONITY.childCount())
        return;
    std::unordered_map<quint64, std::vector<KN_Bpej> *> soils;
    for (KN_Parcela_Ex &parcel : sheet.Parcely)
        soils.emplace(parcel.IdKN, &parcel.BONITY_BPEJ);
    for (KN_Parcela_PZE &parcel : sheet.ParcelyZE)
        soils.emplace(parcel.IdKN, &parcel.BONITY_BPEJ);
    for (XmlNode F_BONITA : F_BONITY.children()) {
        const auto soil = soils.find(uint64FromXml(F_BONITA.at("BON_PARCELNI_CISLO|id").raw()));
        if (soil == soils.end())
            continue;
        soil->second->clear();
        readEach(F_BONITA.child("BONITY_BPEJ"), "BPEJ", *soil->second, [](XmlNode BPEJ, KN_Bpej &quality) {
            take(BPEJ.child("BPEJ_KOD"), quality.BPEJ_KOD);
            take(BPEJ.child("BPEJ_VYMERA"), quality.BPEJ_VYMERA);
        });
    }
}

// Headings, each followed by its proceedings.
static void readNotices(XmlNode D1_UPOZORNENI, KN_LV_Ex &sheet)
{
    for (XmlNode element : D1_UPOZORNENI.children()) {
        if (element.is("NAZEV")) {
            take(element, sheet.CastD1.emplace_back().NAZEV);
        } else if (element.is("SEZNAM_RIZENI")) {
            if (sheet.CastD1.empty())
                sheet.CastD1.emplace_back();
            readProceeding(element, sheet.KU_Kod, sheet.CastD1.back().SEZNAM_RIZENI.emplace_back());
        }
    }
}

void readExtract(XmlNode root, KN_LV_Ex &sheet)
{
    sheet.Reset();
    readExtractHeader(root, sheet);
    const XmlNode TEXTY = root.at("LIST_TEXT|TEXTY");
    readItems(TEXTY, sheet);
    readParcelsZE(TEXTY.child("PARCELY_ZE"), sheet.ParcelyZE);
    readRelations(TEXTY.child("JINA_PRAVA"), sheet);
    readEach(TEXTY.child("E_NABYVACI_TITULY"), "E_NABYVACI_TITUL", sheet.CastE, readAcquisition);
    readOwners(TEXTY.child("VLASTNICI_JINI_OPRAVNENI"), sheet);
    readSoilQualities(TEXTY.child("F_BONITY"), sheet);
    readNotices(TEXTY.child("D1_UPOZORNENI"), sheet);
}

// ---- overviews

// An overview is one long row of headings: a municipality or territory holds until the next one.
class OverviewReader {
public:
    OverviewReader(XmlNode root, const QString &file)
    {
        if (const XmlNode person = root.child("OPRAV_SUBJEKT")) {
            readOverviewOwner(person, owner);
            owner.TYP_VZTAHU = KN_Vlastnik::VlastnickePravo;
        }
        heading.source = SheetSource::Overview;
        heading.sourceOverview = file;
        take(root.child("PLATNOST"), heading.Platnost);
    }

    std::vector<KN_LV_Ex> sheets;

    void readDistricts(XmlNode OKRESY)
    {
        for (XmlNode element : OKRESY.children())
            if (element.is("OBCE"))
                readMunicipalities(element);
    }

private:
    void readMunicipalities(XmlNode OBCE)
    {
        for (XmlNode element : OBCE.children()) {
            if (element.is("OBEC"))
                take(element.child("kod"), heading.Obec);
            else if (element.is("KATASTRALNI_UZEMI"))
                readTerritories(element);
        }
    }

    void readTerritories(XmlNode KATASTRALNI_UZEMI)
    {
        for (XmlNode element : KATASTRALNI_UZEMI.children()) {
            if (element.is("KATUZE"))
                take(element.child("kod"), heading.KU_Kod);
            else if (element.is("TELESA"))
                for (XmlNode TELESO : element.children())
                    readSheet(TELESO);
        }
    }

    void readSheet(XmlNode TELESO)
    {
        KN_LV_Ex &sheet = sheets.emplace_back(heading);
        take(TELESO.child("LV"), sheet.LV_Cislo);
        sheet.Vlastnici = {owner};
        take(TELESO.at("PODIL|citatel"), sheet.Vlastnici[0].citatel);
        take(TELESO.at("PODIL|jmenovatel"), sheet.Vlastnici[0].jmenovatel);

        const quint32 territory = sheet.KU_Kod;
        readEach(TELESO.child("PARCELY_KN"), "PARCELA_KN", territory, sheet.Parcely, readOverviewParcel);
        readEach(TELESO.child("STAVBY"), "STAVBA", territory, sheet.Stavby, readOverviewBuilding);
        readEach(TELESO.child("JEDNOTKY"), "JEDNOTKA", territory, sheet.Jednotky, readOverviewUnit);
        completeStandingBuildings(sheet);
    }

    // Of the building on a parcel the overview gives no more than its id and use; the rest stands among the buildings.
    static void completeStandingBuildings(KN_LV_Ex &sheet)
    {
        for (KN_Parcela_Ex &parcel : sheet.Parcely) {
            KN_StavbaBase &standing = parcel.STAVBA_NA_PARCELE;
            if (!standing.exists())
                continue;
            const auto building = std::ranges::find(sheet.Stavby, standing.IdKN, &KN_Stavba_Ex::IdKN);
            if (building != sheet.Stavby.end())
                standing = *building;
        }
    }

    KN_Vlastnik owner;
    KN_LV_Ex heading; // what all sheets have in common, and the place reached
};

std::vector<KN_LV_Ex> readOverview(XmlNode root, const QString &file)
{
    OverviewReader reader(root, file);
    reader.readDistricts(root.child("OKRESY"));
    return std::move(reader.sheets);
}
