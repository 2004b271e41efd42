#include "support/sample_valuation.h"

#include "analysis/analysiswiring.h"
#include "chapters/photoalbum.h"
#include "chapters/risklists.h"
#include "datacard/store/allcards.h"
#include "datacard/store/cardchanges.h"
#include "datacard/store/cardwiring.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "platform/platform.h"
#include "support/sample_cards.h"
#include "support/sample_chapters.h"
#include "valuation/banks.h"
#include "valuation/experts.h"
#include "valuation/head.h"
#include "valuation/methodology.h"
#include "valuation/open/loadjob.h"
#include "valuation/useridentity.h"

#include <QBuffer>
#include <QDir>
#include <QPainter>

#include <random>

namespace {

// ---- people

void live(AresSubjekt &who, const char *street, quint32 number, quint32 postcode, const char *town)
{
    who.nazevUlice = street;
    who.cisloDomovni = number;
    who.psc = postcode;
    who.nazevObce = town;
}

void name(AresSubjekt &who, const char *title, const char *firstName, const char *surname)
{
    who.pravni_osoba = true;
    who.titulPredJmenem = title;
    who.jmeno = firstName;
    who.prijmeni = surname;
}

void introduceAppraiser()
{
    name(g_UserIdentity, "Ing.", "Květoslava", "Měřičková");
    live(g_UserIdentity, "Odhadní", 1204, 58601, "Jihlava");
    g_UserIdentity.ICO = 99900771;
    g_UserIdentity.telefon = "+420 999 123 456";
    g_UserIdentity.email = "merickova@example.org";
}

// ---- the head

void order(const char *title, quint32 purpose, quint32 subject)
{
    PosudekHead &head = *g_Posudek.head;
    head.Nazev_dlouhy = title;
    head.UcelKod = purpose;
    head.Ucel = codeText(PosudekHead::UcelTable, int(purpose));
    head.PredmetKod = subject;
    head.PredmetText = codeText(PosudekHead::PredmetTable, int(subject));
    head.ke_dni = {15, 9, 2026};
    head.zpracovano = {22, 9, 2026};
    head.Vyhotoveni_tisk = 2;
    head.changed = g_Posudek.metodika->changed = true;
    g_Posudek.metodika->K1 = "poloha";
    g_Posudek.metodika->K2 = "stav";
    g_Posudek.metodika->K3 = "vybavení";
}

void orderThroughBank(PosudekHead &head)
{
    head.banka_pro = true;
    head.banka_ico = Banka_FIO_Cfg::ICO;
    head.banka = codeText(PosudekHead::BankaTable, int(head.banka_ico));
    head.banka_objednavka_dne = {8, 9, 2026};
    head.banka_ucel_kod = 4;
    head.banka_ucel_txt = codeText(PosudekHead::BankaUcelTable, int(head.banka_ucel_kod));
    head.banka_ID = "HU-2026-048213";
    head.banka_poradce = "Mgr. Svatava Úroková";
    head.banka_poradce_telefon = "+420 999 555 010";
    head.banka_poradce_email = "urokova@example.org";
    name(head.platce, "", "Apolena", "Jeřábková");
    live(head.platce, "", 212, 58842, "Větrný Jeníkov");
}

void makeExpertOpinion()
{
    PosudekHead &head = *g_Posudek.head;
    head.ZP_EV = "048213/2026";
    head.ZP_Obor2 = "Stavebnictví - Stavby obytné";
    head.CisloJednaci = "99 C 148/2026-57";
    head.Dolozka_127_ors = true;
    g_ZPCfg.enable = true;
    static_cast<AresSubjekt &>(g_ZPCfg.Znalec) = g_UserIdentity;
    g_Posudek.zpracovatele->Osoby = {{"Ing. Květoslava Měřičková", 1, "zpracovatel posudku"}};
    g_Posudek.zpracovatele->Odmena = "Odměna byla sjednána smluvně.";
    g_Posudek.zpracovatele->changed = true;
}

// ---- photographs

// A house on a meadow, with the grain that makes a photograph as heavy as it is.
QByteArray paintPhoto(const QSize &size)
{
    QImage picture(size, QImage::Format_RGB32);
    picture.fill(QColor(150, 190, 230));
    QPainter painter(&picture);
    painter.translate(size.width() / 2, size.height() * 2 / 3);
    painter.setPen(Qt::NoPen);
    painter.fillRect(-400, 0, 800, 400, QColor(96, 140, 70));
    painter.fillRect(-180, -170, 360, 200, QColor(235, 220, 180));
    painter.setBrush(QColor(160, 70, 50));
    painter.drawPolygon(QPolygon({{-210, -170}, {0, -300}, {210, -170}}));
    painter.setBrush(QColor(60, 80, 100));
    for (const int x : {-110, 0, 110})
        painter.drawEllipse({x, -90}, 30, 30);
    painter.end();

    std::minstd_rand dice;
    for (uchar &value : std::span(picture.bits(), std::size_t(picture.sizeInBytes())))
        value = uchar(std::min<unsigned>(value + dice() % 24, 255));
    QBuffer jpeg;
    picture.save(&jpeg, "JPEG", 85);
    return jpeg.data();
}

// Every third one stands upright. No two files are alike: what follows the end of a JPEG is ignored.
QByteArray photo(quint32 number, const QString &name)
{
    static const QByteArray wide = paintPhoto({800, 600}), upright = paintPhoto({600, 800});
    return (number % 3 == 0 ? upright : wide) + name.toUtf8();
}

} // namespace

SampleValuation::SampleValuation(Kind kind, Form form)
{
    platform::setProgramFolder(PROGRAM_FOLDER); // where the templates are
    makeFolders();
    connectDataCards(&receiver);
    connectAnalyses(&receiver);
    addRiskLoadSteps();
    introduceAppraiser();

    static constexpr const char *names[] = {"Dům Větrný Jeníkov", "Byty Poruba", "Statek Brtnice", "Nové ocenění"};
    PosudekBase identity{.cislo1 = 148, .cislo2 = 12, .rok = 2026, .nazev = names[kind]};
    if (!g_Posudek.Create(identity, "OCENENI"))
        throw std::runtime_error("the sample valuation can't be created");
    g_Posudek.head->Odhad_Zp = form;
    if (form == ExpertOpinion && kind != Empty)
        makeExpertOpinion();

    switch (kind) {
    case House: fillHouse(); break;
    case Flats: fillFlats(); break;
    case Farm: fillFarm(); break;
    case Empty: break;
    }
    recalculate();
    g_Posudek.SaveHead();
}

SampleValuation::~SampleValuation()
{
    g_Posudek.Close();
    PhotoAlbum::forgetAll();
    g_UserIdentity = {};
    g_ZPCfg = {};
    folders() = {};
    qunsetenv("XDG_DATA_HOME");
}

void SampleValuation::makeFolders()
{
    const auto made = [this](const char *name) {
        QDir(place.path()).mkpath(name);
        return place.filePath(name);
    };
    qputenv("XDG_DATA_HOME", made("home").toLocal8Bit());
    folders().data = made("DATA");
    folders().temp = made("temp");
    folders().user = made("user");
    folders().mapCache = made("maps");
    made("DATA/OCENENI");
}

LV_Item &SampleValuation::addSheet(const QString &fileName)
{
    g_Posudek.AddLVFiles(PosudekLVitem::Sheet, {{QString(SAMPLES_DIR) + '/' + fileName}});
    StartLoad(g_Posudek);
    return **std::ranges::find(g_Posudek.sheets->items, fileName, &LV_Item::fileName);
}

void SampleValuation::recalculate()
{
    SyncAllWithOceneni(g_DKarty, g_Posudek);
    RecalculateAll(g_DKarty, g_Posudek);
    g_DKarty.sortRows();
    for (DKartaBase *card : g_DKarty.all())
        card->changed = true;
}

void SampleValuation::setPhotos(const QString &list, const QStringList &captions)
{
    const PhotoPlace where{g_Posudek.folders.foto, list};
    FotoDoc photos{.changed = true};
    for (const QString &caption : captions) {
        const quint32 number = quint32(photos.FotoSeznam.size()) + 1;
        const QString file = where.photoName(number);
        writeFileSafely(where.folder + '/' + file, photo(number, file));
        photos.FotoSeznam.push_back({.idx = number, .text = caption, .foto_fname = file});
    }
    saveIfChanged(photos, where.listPath());
}

void SampleValuation::fillHouse()
{
    addSheet("house_with_garden.xml");
    order("Rodinný dům č. p. 212 se zahradou ve Větrném Jeníkově", 1, 7);
    Objednatel &client = g_Posudek.head->objednatel;
    name(client, "Ing.", "Vavřinec", "Jeřábek");
    live(client, "", 212, 58842, "Větrný Jeníkov");
    client.telefon = "+420 999 212 212";
    client.email = "jerabek@example.org";
    orderThroughBank(*g_Posudek.head);

    PosudekMetodika &metodika = *g_Posudek.metodika;
    metodika.CenaSB = true;
    metodika.soucasna.Porovnavaci_poz = metodika.budouci.Porovnavaci_poz = 1;
    metodika.pripojky_proc = 6;

    DKartaStavba &house = card<DKartaStavba>();
    sample::describeHouse(house);
    sample::describeGarden(card<DKartaParcela>(0));
    sample::describeDrive(card<DKartaParcela>(1));
    sample::convertAttic(*CreateFutureCard(g_DKarty, g_Posudek, house, CardKind::Building)->as<DKartaStavba>());

    setPhotos("Uvod", {"Pohled z ulice", "Pohled ze zahrady"});
    setPhotos(QString::number(house.IdKN), {"Uliční průčelí s garáží", "Jižní strana s balkonem", "Schodiště",
                                            "Obývací pokoj", "Kuchyně", "Vlhké zdivo ve sklepě", "Krov"});
    setPhotos(QString::number(card<DKartaParcela>().IdKN), {"Zahrada od domu"});
    sample::describeHouseChapters();
    sample::compareHouse();
}

void SampleValuation::fillFlats()
{
    addSheet("block_of_flats.xml");
    order("Čtyřicet jednotek v bytovém domě č. p. 5566 v Ostravě-Porubě", 6, 6);
    Objednatel &client = g_Posudek.head->objednatel;
    client.spolecnost = "Smyšlené bytové družstvo";
    client.ICO = 99900118;
    live(client, "Vymyšlená", 5566, 70800, "Ostrava");
    g_Posudek.head->shodny_platce = true;

    PosudekMetodika &metodika = *g_Posudek.metodika;
    metodika.soucasna.Cena_trzni_jednotky = quint32(Method::Income);
    metodika.KursEUR = 24.335;
    metodika.VynosNaklady.kapitalizace_hromadne = true;
    metodika.VynosNaklady.kapitalizace = 4.5;

    std::ranges::for_each(g_DKarty.current<DKartaJednotka>(), sample::describeUnit);
    setPhotos("Uvod", {"Dům od jihozápadu"});
    setPhotos(QString::number(card<DKartaJednotka>().IdKN), {"Obývací pokoj", "Koupelna"});
    sample::describeFlatsChapters();
}

void SampleValuation::fillFarm()
{
    const LV_Item &farm = addSheet("farm.xml");
    order("Podíl na zemědělských pozemcích a stodolách v Brtnici", 4, 13);
    name(g_Posudek.head->objednatel, "", "Matouš", "Polívka");
    live(g_Posudek.head->objednatel, "", 48, 58832, "Brtnice");
    g_Posudek.head->shodny_platce = true;
    const KN_Vlastnik &owner = farm.Vlastnici.at(0);
    g_Posudek.sheets->list.AddValuedOwner(farm.KU_Kod, farm.LV_Cislo, owner.id, owner.citatel, owner.jmenovatel);

    MetodikaCena &methods = g_Posudek.metodika->soucasna;
    methods.Cena_typ = MetodikaCena::UsualPrice;
    methods.Porovnavaci_poz = 1;
    methods.Vynosova = 0;
    g_Posudek.metodika->zaokrouhlovani = 100;

    std::ranges::for_each(g_DKarty.current<DKartaStavba>(), sample::describeBarn);
    std::ranges::for_each(g_DKarty.current<DKartaParcela>(), sample::describeFarmland);
    DKarta_Ceny &firstBarn = card<DKartaStavba>().CenyRekap;
    firstBarn.Podil_Vypocet = DKarta_Ceny::AdjustedShare;
    firstBarn.Podil_koeficient = -15;
    firstBarn.Komentar =
        "Ke stodole se jezdí jen přes dvůr druhého spoluvlastníka, podíl na ní je proto hůře prodejný.";
    setPhotos(QString::number(card<DKartaStavba>().IdKN), {"Stodola ze dvora"});
    sample::describeFarmChapters();
    sample::compareFarmland();
}
