#include "wsdp/search.h"

#include "cadastre/registers/ruianparcel.h"
#include "foundation/joined.h"
#include "foundation/number.h"
#include "foundation/user.h"
#include "wsdp/login.h"

#include <QRegularExpression>

static constexpr quint64 unitsPerHouse = 10'000;

// ---- hits

static KN_ParcelaBase readParcel(XmlNode node)
{
    return {.IdKN = wsdpId(node, "idParcely"),
            .zkratka = node.text("parcelaType") == "PZE" ? "PZE" : "",
            .druh_cis = wsdpNumber(node, "druhCislovaniPar"),
            .par_cis = wsdpNumber(node, "kmenoveCislo"),
            .podd_cis = wsdpNumber(node, "poddeleniCisla"),
            .dil_parcely = wsdpNumber(node, "dil"),
            .tel_id = wsdpId(node, "lvId"),
            .KATUZE_KOD = wsdpNumber(node, "katuzeKod"),
            .KATUZE_KOD_PUV = wsdpNumber(node, "katuzePuv"),
            .DRUPOZ_KOD = wsdpNumber(node, "drupozKod"),
            .ZPVYPA_KOD = wsdpNumber(node, "zpuvypaKod"),
            .VYMERA_PARCELY = wsdpNumber(node, "vymera")};
}

// As a parcel or a unit names it.
static KN_StavbaBase readNamedBuilding(XmlNode node)
{
    return {.IdKN = wsdpId(node, "idStavby"),
            .CAOBCE_KOD = wsdpNumber(node, "castObceKod"),
            .TYPBUD_KOD = wsdpNumber(node, "typStavbyKod"),
            .CISLO_DOMOVNI = node.text("cisloDomovni").trimmed(),
            .TEL_ID = wsdpId(node, "lvId")};
}

static WsdpParcel readParcelHit(XmlNode node)
{
    return {readParcel(node), readNamedBuilding(node.child("stavba")), wsdpId(node.child("pravoStavby"), "lvId")};
}

static WsdpBuilding readBuildingHit(XmlNode node)
{
    WsdpBuilding building{readNamedBuilding(node), readParcel(node.child("parcelaIdentifikacni"))};
    building.CAOBCE_KOD = wsdpNumber(node.child("castObce"), "kod");
    building.TYPBUD_KOD = wsdpNumber(node, "stavbaTypKod");
    building.ZPVYBU_KOD = wsdpNumber(node, "zpuVyKod");
    building.KATUZE_KOD = building.parcela.KATUZE_KOD;
    building.DOCASNA_STAVBA = node.text("docasnaStavba") == "a";
    building.JE_SOUCASTI = quint8(*node.raw("jeSoucasti"));
    // A building that is a part of a parcel or of a building right is recorded with that.
    if (!building.TEL_ID && building.JE_SOUCASTI)
        building.TEL_ID =
            wsdpId(node.child(building.JE_SOUCASTI == 'R' ? "pravoStavby" : "parcelaIdentifikacni"), "lvId");
    return building;
}

static WsdpUnit readUnitHit(XmlNode node)
{
    return {.IdKN = wsdpId(node, "idJednotky"),
            .tel_id = wsdpId(node, "lvId"),
            .cislo = wsdpId(node, "cislo"),
            .TYPJED_KOD = wsdpNumber(node, "typJedKod"),
            .ZPVYJE_KOD = wsdpNumber(node, "zpuVyKod"),
            .stavba = readNamedBuilding(node.child("stavba"))};
}

static QString joinedOnce(QStringList texts, const char *separator)
{
    texts.removeDuplicates();
    return joined(texts, separator);
}

static QString addressOf(XmlNode OS)
{
    const QString address = FormatOsobaAddress({.nazev_ulice = OS.text("ulice"),
                                                .cp_ce = wsdpNumber(OS, "typCpCe"),
                                                .cislo_domovni = wsdpNumber(OS, "cisloDomovni"),
                                                .cislo_orientacni = OS.text("cisloOrientacni"),
                                                .cast_obce = OS.text("castObceNazev"),
                                                .obec = OS.text("obecNazev"),
                                                .mestsky_obvod = OS.text("mestskyObvodNazev"),
                                                .psc = wsdpNumber(OS, "psc")});
    return joinedOnce({address.trimmed(), OS.text("statNazev")}, ", ");
}

static WsdpPerson readPerson(XmlNode OS)
{
    const QString fullName =
        QStringList{OS.text("titulPred"), OS.text("prijmeni"), OS.text("jmeno"), OS.text("titulZa")}.join(' ');
    const quint32 ico = wsdpNumber(OS, "ico");
    return {.osId = wsdpId(OS, "idOS"),
            .name = (OS.child("prijmeni") ? fullName : OS.text("nazev")).simplified(),
            .identification = ico ? FormatICO(ico) : OS.text("rcZkracene"),
            .address = addressOf(OS)};
}

static WsdpPerson readPersonHit(XmlNode OS)
{
    WsdpPerson hit = readPerson(OS);
    if (OS.text("vlastnikTyp") != "BSM")
        return hit;
    const WsdpPerson first = readPerson(OS.at("partner1|OS")), second = readPerson(OS.at("partner2|OS"));
    const QString both = joinedOnce({first.name, second.name}, " a ");
    hit.name = "SJM " + (both.isEmpty() ? hit.name : both);
    hit.identification = joinedOnce({first.identification, second.identification}, ", ");
    hit.address = joinedOnce({hit.address, first.address, second.address}, "; ");
    return hit;
}

WSDP_LV_Item WsdpParcel::sheet() const
{
    return {.KU_Kod = KATUZE_KOD, .lvId = tel_id, .property = "parcela " + FormatText()};
}

std::vector<WSDP_LV_Item> WsdpParcel::otherSheets() const
{
    std::vector<WSDP_LV_Item> sheets;
    const auto offer = [&](quint64 lvId, const char *what) {
        if (lvId && lvId != tel_id && !std::ranges::count(sheets, lvId, &WSDP_LV_Item::lvId))
            sheets.push_back({.KU_Kod = KATUZE_KOD, .lvId = lvId, .property = what + FormatText()});
    };
    offer(rightTelId, "právo stavby k parcele ");
    offer(stavba.TEL_ID, "stavba na parcele ");
    return sheets;
}

WSDP_LV_Item WsdpBuilding::sheet() const
{
    return {.KU_Kod = KATUZE_KOD, .lvId = TEL_ID, .property = "stavba " + FormatText()};
}

WSDP_LV_Item WsdpUnit::sheet() const
{
    return {.lvId = tel_id, .property = "jednotka " + number() + ", " + stavba.FormatText()};
}

QString WsdpUnit::number() const
{
    const QString unit = QString::number(cislo % unitsPerHouse);
    return cislo < unitsPerHouse ? unit : QString::number(cislo / unitsPerHouse) + '/' + unit;
}

// ---- numbers as people type or paste them

// In capitals and without blanks; a word processor may have made dashes of its hyphens.
static QString compact(const QString &text)
{
    return text.simplified().remove(' ').replace(u'–', '-').toUpper();
}

std::optional<WsdpParcelQuery> WsdpParcelQuery::fromText(const QString &text)
{
    const auto number = parcelNumberFromText(text);
    if (!number || number->stem > 99'999 || number->subdivision > 999)
        return {};
    return WsdpParcelQuery{.kmenoveCislo = number->stem, .poddeleni = number->subdivision};
}

std::optional<KN_Rizeni> proceedingFromText(const QString &text)
{
    static const QRegularExpression label(R"(^(\p{L}{1,3})-?(\d{1,8})/(\d{4})-(\d{1,3})$)");
    const QRegularExpressionMatch parts = label.match(compact(text));
    if (!parts.hasMatch())
        return {};
    const auto number = [&parts](int index) { return parts.captured(index).toUInt(); };
    return KN_Rizeni{parts.captured(1), number(2), number(3), number(4)};
}

quint64 WsdpUnit::numberFromText(const QString &text)
{
    if (!text.contains('/'))
        return text.toULongLong();
    const quint64 house = text.section('/', 0, 0).toUInt(), unit = text.section('/', 1).toUInt();
    return house && unit && unit < unitsPerHouse ? house * unitsPerHouse + unit : 0;
}

// ---- searches

template <class Read>
static auto search(const char *title, const WsdpRequest &request, const char *list, const char *item, Read read)
{
    const WsdpAnswer answer = g_WsdpLogin.ask(title, request);
    const bool failed = answer.verdict.failed();
    auto hits = wsdpEach(failed ? XmlNode() : answer.response().child(list), item, read);
    if (hits.empty() && !failed && answer.verdict.text.isEmpty())
        user::tell("Nic nebylo nalezeno.", wsdpCaption);
    return hits;
}

static WsdpRequest aboutBuilding(const char *operation, const WsdpBuildingQuery &query)
{
    return WsdpRequest("vyhledat", operation)
        .number("castObceKod", query.castObceKod)
        .number("typStavbyKod", query.typStavbyKod)
        .number("cisloDomovni", query.cisloDomovni);
}

CUZK_WSDP_Parcely findParcels(const WsdpParcelQuery &query)
{
    const WsdpRequest request = WsdpRequest("vyhledat", "najdiParcelu")
                                    .number("katastrUzemiKod", query.katastrUzemiKod)
                                    .number("kmenoveCislo", query.kmenoveCislo)
                                    .optionalNumber("poddeleni", query.poddeleni)
                                    .datumK(query.datumK);
    return search("Vyhledání parcely", request, "ParcelaList", "Parcela", readParcelHit);
}

CUZK_WSDP_Stavby findBuildings(const WsdpBuildingQuery &query)
{
    const WsdpRequest request = aboutBuilding("najdiStavbu", query).datumK(query.datumK);
    return search("Vyhledání stavby", request, "StavbaList", "Stavba", readBuildingHit);
}

CUZK_WSDP_Jednotky findUnits(const WsdpBuildingQuery &building, quint64 cisloJednotky)
{
    const WsdpRequest request =
        aboutBuilding("najdiJednotku", building).optionalNumber("cisloJednotky", cisloJednotky).datumK(building.datumK);
    return search("Vyhledání jednotky", request, "JednotkaList", "Jednotka", readUnitHit);
}

static WsdpRequest aboutPerson(const WsdpPersonQuery &query)
{
    WsdpRequest request("vyhledat", "najdiOS");
    if (query.ico || !query.nazev.trimmed().isEmpty())
        return request.optionalNumber("ico", query.ico).optionalText("nazev", query.nazev);
    if (const QString rc = query.rc.simplified().remove(' ').remove('/'); !rc.isEmpty())
        return request.text("rc", rc);
    const QDate born = query.datumNarozeni.toDate();
    return request
        .require(born.isValid(), "Zadejte IČO nebo název, rodné číslo, nebo jméno, příjmení a datum narození.")
        .text("jmeno", query.jmeno)
        .text("prijmeni", query.prijmeni)
        .text("datumNarozeni", born.toString(Qt::ISODate));
}

CUZK_WSDP_Osoby findPersons(const WsdpPersonQuery &query)
{
    return search("Vyhledání osoby", aboutPerson(query), "OSList", "OS", readPersonHit);
}

std::vector<WSDP_LIST_Item> findDeeds(const KN_Rizeni &rizeni)
{
    const WsdpRequest request = WsdpRequest("vyhledat", "najdiListinuVeSbirceListin", "najdiListinu")
                                    .text("rizeniTyp", rizeni.typriz_kod)
                                    .number("poradoveCislo", rizeni.poradove_cislo)
                                    .number("rok", rizeni.rok)
                                    .number("praresKod", rizeni.prares_kod);
    return search("Vyhledání listin", request, "ListinaList", "listina", [&rizeni](XmlNode listina) {
        const QDate made = QDate::fromString(listina.text("datumVyhotoveni").section('T', 0, 0), Qt::ISODate);
        const QString day = made.isValid() ? " ze dne " + dateToText(DateDMY::from(made)) : QString();
        return WSDP_LIST_Item{wsdpId(listina, "listinaId"), rizeni, listina.text("oznaceniListiny").simplified() + day};
    });
}

bool addSheetOfHit(WSDP_LV_Item sheet)
{
    auto &list = wsdpOrderLists().sheets;
    if (!sheet.lvId || std::ranges::count(list.items, sheet.lvId, &WSDP_LV_Item::lvId))
        return false;
    if (g_WsdpLogin.account().isFree()) {
        const WsdpAnswer preview =
            g_WsdpLogin.ask("Zjištění čísla LV", WsdpRequest("informace", "dejNahledLV").number("lvId", sheet.lvId));
        if (const XmlNode LV = preview.response().child("LV")) {
            sheet.KU_Kod = wsdpNumber(LV.child("katastralniUzemi"), "kod");
            sheet.LV_Cislo = wsdpNumber(LV, "lvCislo");
        }
    }
    return list.add(sheet);
}
