// Whatever a user can enter in a card must show in its chapter. Each field of the card's file is changed in turn, so a
// new one is missed here until it is printed or listed below.
#include "chapter_fixture.h"
#include "datacard/cardparts.h"
#include "valuation/comparables.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"

#include <QRegularExpression>

namespace {

const QStringList notEntered = {
    // the card's identity, and copies of the registers, of the methodology and of the methods' results
    "^/(KU|DK_Typ|IdKN|DK_Version)$",
    "^/(KN_|Parcela/|Stavba/(?!Kanal|Plyn|Voda))",
    "^/CenyRekap/(?!SB_|.*_lock|Necenotvorna|Podil_|Komentar)",
    // results that stay as they are while their method is off
    "^/PorovnavaciP/(Stani_|porovnavaci_|Plocha/hodnota)",
    "^/Prostor/.*_cast$",
    // codes whose texts stand beside them, and what comes with a choice from a menu
    "Kod2?$",
    "/(ID|DataType|nem_IdKN|podkategorie|druh|vyuziti|mena|z_typ_kod|z_calc_flag|rozdeleni_podlazi)$",
    "Pronajate/kategorie$",
    "^/PENB/"
    "(TypSvitidel|DZ[A-Za-z]+|Vymena[A-Za-z]+|ZdrojTeplaTUV|StariInstalaceSTS|RozsahPouzitiRV|Vyuziti[A-Za-z]+)$",
    // what a parcel has no room for, and isn't valued
    "vymera_zadana$",
    // only kept
    "/(koef_mode|ob_mena_kod|do_urcita|celkem_hodnota|Vymera_JCena/hodnota)$",
};

// The parts of a parcel or a building count as one.
QString pathOf(pugi::xml_node node)
{
    static const QRegularExpression part(R"((?<=^Plocha|_cast)[\dZ]$)");
    return node.parent().parent() ? pathOf(node.parent()) + '/' + QString(node.name()).remove(part) : QString();
}

bool isEntered(const QString &path)
{
    static const QRegularExpression others(notEntered.join('|'));
    return !path.contains(others);
}

QByteArray changed(const QByteArray &value)
{
    if (value.contains('-') && value.size() == 10)
        return "2025-03-09";
    bool isNumber = false;
    const double number = value.toDouble(&isNumber);
    if (value == "0" || value == "1")
        return value == "0" ? "1" : "0";
    return isNumber ? QByteArray::number(number + 2, 'f', value.contains('.') ? 4 : 0) : value + "x";
}

// What the tabs of the editor work out.
void calculate(DKartaBase &card)
{
    if (auto *space = findPart<DKarta_Prostor>(card))
        space->Recalculate();
    if (auto *construction = findPart<DKarta_Provedeni>(card))
        construction->Recalculate();
    if (auto *deduction = findPart<DKarta_PozOdpocet>(card))
        deduction->Calculate();
    if (auto *accessories = findPart<DKarta_Jedn_Prislusenstvi>(card))
        accessories->Predzahradka.Calculate();
    card.SyncWithOceneni(g_Posudek);
    card.RecalculateFully(g_Posudek);
}

// Gathers the fields that can be entered, and those of them that show on at least one of the cards.
class Fields {
public:
    template <class Card> void tryAllOf(Card &card)
    {
        calculate(card);
        const Card original = card;
        const QStringList before = linesOf(Written(chapterOf(card)));
        XmlDocument document;
        const XmlNode root = document.createRoot("card");
        WriteXml(card, root);
        for (const pugi::xpath_node &found : root.handle().select_nodes(".//*[not(*)]")) {
            const pugi::xml_node leaf = found.node();
            const QString path = pathOf(leaf);
            if (shown.contains(path) || !isEntered(path))
                continue;
            const QByteArray value = leaf.child_value();
            leaf.text().set(changed(value).constData());
            ReadXml(card, root);
            leaf.text().set(value.constData());
            calculate(card);
            if (bytesOf(card) != bytesOf(original)) { // else it is a result, and was worked out anew
                entered += path;
                if (linesOf(Written(chapterOf(card))) != before)
                    shown += path;
            }
            card = original;
        }
    }

    QSet<QString> entered, shown;

private:
    template <class Card> static QByteArray bytesOf(const Card &card)
    {
        XmlDocument document;
        WriteXml(card, document.createRoot("card"));
        return document.toBytes();
    }
};

} // namespace

TEST(EveryField, ShowsInTheChapter)
{
    Fields fields;
    {
        SampleValuation sample(SampleValuation::House);
        DKartaStavba &house = sample.card<DKartaStavba>();
        for (const quint32 kategorie : {category::Residential, category::OutdoorParkingPlace})
            g_Posudek.marketEvaluation->List.push_back({.kategorie_druh = kategorie, .cena_prumer = 150, .sales = 3});
        *g_Posudek.rentEvaluation = *g_Posudek.marketEvaluation;
        fields.tryAllOf(house);
        fields.tryAllOf(sample.card<DKartaStavba>(0, true));
        useEverything(house);
        house.PENB.VyhlaskaKod = 3;
        house.PENB.SolarniEnergieProTUV = DKarta_PENB::solarThermal;
        house.PENB.ZpusobVetraniNemovitosti = DKarta_PENB::heatRecovery;
        house.PENB.PocetPaneluSTS = 4;
        house.PENB.RozsahPouzitiRV_txt = "Část obytných prostorů";
        house.Vynosova.Pronajate.front().setCategory(*GetKategorie(category::ParkingPlace));
        fields.tryAllOf(house);
        house.Provedeni.rozestavenost = DKarta_Provedeni::EnteredTotals;
        fields.tryAllOf(house);

        DKartaParcela &garden = sample.card<DKartaParcela>();
        garden.PorovnavaciP.Plocha1.setCategory(*GetKategorie(category::OutdoorParkingPlace));
        garden.PorovnavaciP.Plocha1.ks = 2;
        fields.tryAllOf(garden);
    }
    {
        SampleValuation sample(SampleValuation::Flats);
        DKarta_Jedn_Prislusenstvi &accessories = sample.card<DKartaJednotka>().Prislusenstvi;
        accessories.Stani_vnitrni = accessories.Stani_venkovni;
        accessories.Predzahradka.zajisteni = 2;
        for (const std::size_t unit : {0, 36, 39})
            fields.tryAllOf(sample.card<DKartaJednotka>(unit));
    }
    {
        SampleValuation sample(SampleValuation::Farm);
        g_Posudek.metodika->budouci.Nakladova_jednotka = 1;
        fields.tryAllOf(sample.card<DKartaStavba>());
    }
    QStringList lost = (fields.entered - fields.shown).values();
    lost.sort();
    EXPECT_EQ(lost.join('\n').toStdString(), "") << "can be entered, but the property's chapter never prints it";
    EXPECT_GT(fields.shown.size(), 150);
}
