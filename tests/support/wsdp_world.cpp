#include "support/wsdp_world.h"

#include "cadastre/officefiles.h"
#include "foundation/files.h"
#include "foundation/number.h"
#include "support/price_samples.h"

QString wsdpElement(const char *name, const QString &content)
{
    return content.isEmpty() ? content : QString("<c:%1>%2</c:%1>").arg(name, content);
}

QString wsdpElement(const char *name, quint64 number)
{
    return wsdpElement(name, number ? QString::number(number) : QString());
}

namespace {
struct SampleSheet : KN_LV_Ex {
    QByteArray file;
};
} // namespace

static QByteArray sample(const QString &name)
{
    QByteArray bytes;
    ReadFileBytes(SAMPLES_DIR "/" + name + ".xml", bytes);
    return bytes;
}

static const std::vector<SampleSheet> &sheets()
{
    static const auto all = [] {
        std::vector<SampleSheet> read;
        for (const char *name : {"house_with_garden", "block_of_flats", "farm", "building_right", "burdened_house"}) {
            SampleSheet &sheet = read.emplace_back();
            sheet.file = sample(name);
            XmlDocument document;
            document.parse(sheet.file);
            readExtract(document.root(), sheet);
        }
        return read;
    }();
    return all;
}

static quint64 numberIn(XmlNode asked, const char *field)
{
    return uint64FromXml(asked.raw(field));
}

static const SampleSheet *askedSheet(XmlNode asked)
{
    for (const SampleSheet &sheet : sheets())
        if (sheet.Tel_ID == numberIn(asked, "lvId")
            || (sheet.KU_Kod == numberIn(asked, "katastrUzemiKod") && sheet.LV_Cislo == numberIn(asked, "lvCislo")))
            return &sheet;
    return nullptr;
}

// ---- searches

static QString parcelFields(const KN_ParcelaBase &parcel, const char *type, const KN_LV &sheet)
{
    return wsdpElement("idParcely", parcel.IdKN) + wsdpElement("parcelaType", type)
           + wsdpElement("katuzeKod", sheet.KU_Kod) + wsdpElement("kmenoveCislo", parcel.par_cis)
           + wsdpElement("poddeleniCisla", parcel.podd_cis) + wsdpElement("drupozKod", parcel.DRUPOZ_KOD)
           + wsdpElement("vymera", parcel.VYMERA_PARCELY) + wsdpElement("lvId", sheet.Tel_ID)
           + wsdpElement("druhCislovaniPar", parcel.druh_cis == 1 ? 1 : 2);
}

static QString namedBuilding(const KN_StavbaBase &building)
{
    if (!building.exists())
        return {};
    return wsdpElement("stavba", wsdpElement("idStavby", building.IdKN)
                                     + wsdpElement("typStavbyKod", building.TYPBUD_KOD)
                                     + wsdpElement("castObceKod", building.CAOBCE_KOD)
                                     + wsdpElement("cisloDomovni", *building.CISLO_DOMOVNI));
}

static bool isAsked(const KN_StavbaBase &building, XmlNode asked)
{
    return building.CAOBCE_KOD == numberIn(asked, "castObceKod")
           && building.TYPBUD_KOD == numberIn(asked, "typStavbyKod")
           && building.CISLO_DOMOVNI == asked.text("cisloDomovni");
}

static QString parcels(const KN_LV_Ex &sheet, XmlNode asked)
{
    QString hits;
    const auto offer = [&](const KN_ParcelaBase &parcel, const char *type, const QString &building) {
        if (sheet.KU_Kod == numberIn(asked, "katastrUzemiKod") && parcel.par_cis == numberIn(asked, "kmenoveCislo")
            && (!asked.child("poddeleni") || parcel.podd_cis == numberIn(asked, "poddeleni")))
            hits += wsdpElement("Parcela", parcelFields(parcel, type, sheet) + building);
    };
    for (const KN_Parcela_Ex &parcel : sheet.Parcely)
        offer(parcel, "PKN", namedBuilding(parcel.SOUCASTI_STAVBA));
    for (const KN_Parcela_PZE &parcel : sheet.ParcelyZE)
        offer(parcel, "PZE", {});
    return hits;
}

static QString buildings(const KN_LV_Ex &sheet, XmlNode asked)
{
    QString hits;
    for (const KN_Parcela_Ex &parcel : sheet.Parcely)
        if (const KN_StavbaBase &building = parcel.SOUCASTI_STAVBA; isAsked(building, asked))
            hits += wsdpElement("Stavba", wsdpElement("idStavby", building.IdKN)
                                              + wsdpElement("stavbaTypKod", building.TYPBUD_KOD)
                                              + wsdpElement("castObce", wsdpElement("kod", building.CAOBCE_KOD))
                                              + wsdpElement("cisloDomovni", *building.CISLO_DOMOVNI)
                                              + wsdpElement("zpuVyKod", building.ZPVYBU_KOD)
                                              + wsdpElement("parcelaIdentifikacni", parcelFields(parcel, "PKN", sheet))
                                              + wsdpElement("jeSoucasti", "P"));
    return hits;
}

static QString units(const KN_LV_Ex &sheet, XmlNode asked)
{
    QString hits;
    for (const KN_Jednotka &unit : sheet.Jednotky) {
        const quint64 number = unit.CISLO_BUDOVY * 10'000 + unit.CISLO_JEDNOTKY;
        if (!unit.Stavby.empty() && isAsked(unit.Stavby[0], asked)
            && (!asked.child("cisloJednotky") || number == numberIn(asked, "cisloJednotky")))
            hits += wsdpElement("Jednotka",
                                wsdpElement("idJednotky", unit.IdKN) + namedBuilding(unit.Stavby[0])
                                    + wsdpElement("typJedKod", unit.TYPJED_KOD) + wsdpElement("cislo", number)
                                    + wsdpElement("zpuVyKod", unit.ZPVYJE_KOD) + wsdpElement("lvId", sheet.Tel_ID));
    }
    return hits;
}

static QString inAllSheets(const char *list, QString (*search)(const KN_LV_Ex &, XmlNode), XmlNode asked)
{
    QString hits;
    for (const SampleSheet &sheet : sheets())
        hits += search(sheet, asked);
    return wsdpElement(list, hits);
}

// A company for whoever asks for one; otherwise the owner of the sample overview, alone and with her husband.
static QString persons(XmlNode asked)
{
    const QString address =
        "<ulice>Vymyšlená</ulice><cisloDomovni>14</cisloDomovni><castObceNazev>Třešť</castObceNazev>"
        "<obecNazev>Třešť</obecNazev><psc>58901</psc>";
    if (asked.child("ico") || asked.child("nazev"))
        return "<OSList><OS><idOS>850700707</idOS><nazev>Pohádka, s.r.o.</nazev><ico>123456</ico>" + address
               + "<vlastnikTyp>OPO</vlastnikTyp></OS></OSList>";
    const QString wife = "<OS><idOS>850600707</idOS><prijmeni>Pohádková</prijmeni><jmeno>Rozálie</jmeno>"
                         "<titulPred>MUDr.</titulPred><rcZkracene>665230</rcZkracene>"
                         + address + "<vlastnikTyp>OFO</vlastnikTyp></OS>";
    const QString husband = "<OS><idOS>850800707</idOS><prijmeni>Pohádka</prijmeni><jmeno>Kryšpín</jmeno>"
                            "<rcZkracene>640230</rcZkracene>"
                            + address + "<vlastnikTyp>OFO</vlastnikTyp></OS>";
    return "<OSList>" + wife + "<OS><idOS>850900707</idOS><vlastnikTyp>BSM</vlastnikTyp><partner1>" + husband
           + "</partner1><partner2>" + wife + "</partner2></OS></OSList>";
}

// Every proceeding has two: 1234 those with the ids 12341 and 12342.
static QString deeds(XmlNode asked)
{
    return QString("<ListinaList><listina><listinaId>%1</listinaId><oznaceniListiny>Smlouva kupní</oznaceniListiny>"
                   "<datumVyhotoveni>2020-03-02T00:00:00</datumVyhotoveni></listina><listina><listinaId>%2</listinaId>"
                   "<oznaceniListiny>Geometrický plán</oznaceniListiny></listina></ListinaList>")
        .arg(asked.text("poradoveCislo") + '1', asked.text("poradoveCislo") + '2');
}

static QString preview(XmlNode asked)
{
    const SampleSheet *sheet = askedSheet(asked);
    if (!sheet)
        return {};
    return wsdpElement("LV", wsdpElement("idLV", sheet->Tel_ID)
                                 + wsdpElement("katastralniUzemi", wsdpElement("kod", sheet->KU_Kod))
                                 + wsdpElement("lvCislo", sheet->LV_Cislo));
}

QString wsdpLookUp(const QString &operation, XmlNode asked)
{
    if (operation == "stavWS")
        return "<stavSluzby><verze>3.1</verze></stavSluzby>";
    if (operation == "seznamUcelu")
        return "<ucel><kod>3</kod><nazev>Vymyšlené "
               "řízení</nazev></ucel><ucel><kod>12</kod><nazev>Zkouška</nazev></ucel>";
    if (operation == "najdiParcelu")
        return inAllSheets("ParcelaList", parcels, asked);
    if (operation == "najdiStavbu")
        return inAllSheets("StavbaList", buildings, asked);
    if (operation == "najdiJednotku")
        return inAllSheets("JednotkaList", units, asked);
    if (operation == "najdiOS")
        return persons(asked);
    return operation == "dejNahledLV" ? preview(asked) : deeds(asked);
}

// ---- reports

// Not text at all: every byte, and lines that look like the boundary of an attachment.
static QByteArray somePdf()
{
    QByteArray pdf = "%PDF-1.4\r\n--\r\n\r\n";
    for (int byte = 0; byte < 256; ++byte)
        pdf += char(byte);
    return pdf + "\r\n%%EOF\r\n";
}

static WsdpServer::Report prices(XmlNode asked)
{
    const int year = int(numberIn(asked, "rok"));
    QList<std::pair<QString, QByteArray>> entries;
    for (int month = int(numberIn(asked, "mesicOd")); month <= int(numberIn(asked, "mesicDo")); ++month)
        entries.emplaceBack(QString("%1_%2.xml").arg(year).arg(month),
                            officeMonth(quint32(numberIn(asked, "katastrUzemiKod")), year, month, {}));
    WsdpServer::Report report{.nazev = "Cenové údaje podle katastrálního území",
                              .cena = QString::number(2.5 * double(entries.size())),
                              .format = "zip"};
    const QTemporaryDir folder;
    writeZip(folder.filePath("prices.zip"), entries);
    ReadFileBytes(folder.filePath("prices.zip"), report.content);
    return report;
}

WsdpServer::Report wsdpMakeReport(const QString &operation, XmlNode asked)
{
    if (operation == "generujCenoveUdajeDleKu")
        return prices(asked);
    if (operation == "generujPrehledVlastnictviSNemovitostmi")
        return {.nazev = "Přehled vlastnictví", .cena = "50", .content = sample("overview")};
    if (operation == "generujVystupZeSbirkyListin")
        return {.nazev = "Výstup ze sbírky listin", .cena = "50", .format = "pdf", .content = somePdf()};
    const SampleSheet *sheet = askedSheet(asked);
    if (!sheet)
        return {};
    if (asked.text("format") == "pdf")
        return {.cena = "150", .format = "pdf", .content = somePdf()};
    return {.content = asked.text("verze") == "1.0" ? sheet->file : "<Vypis verze=\"3.0\"/>"};
}
