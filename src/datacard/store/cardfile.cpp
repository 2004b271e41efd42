#include "datacard/store/cardfile.h"

#include "datacard/card.h"
#include "foundation/changedfiles.h"
#include "foundation/files.h"
#include "platform/listing.h"
#include "platform/platform.h"

#include <QStringBuilder>

static const char *prefixOf(CardKind kind)
{
    switch (kind) {
    case CardKind::Building: return "S";
    case CardKind::Parcel: return "P";
    case CardKind::Unit: return "J";
    default: return "PS";
    }
}

QString CardFile::name() const
{
    return QLatin1String(key.future ? "B" : "") % QLatin1String(prefixOf(kind)) % QLatin1Char('_')
           % QString::number(key.KU) % QLatin1Char('_') % QString::number(key.IdKN) % QLatin1String(".xml");
}

std::optional<CardFile> CardFile::named(const QString &name)
{
    const auto parts = QStringView(name).left(name.indexOf('.')).split('_');
    if (parts.size() != 3)
        return {};
    const CardKey key = {parts[1].toUInt(), parts[2].toULongLong(), name.startsWith('B')};
    for (const CardKind kind : CardLists::kinds)
        if (const CardFile file = {kind, key}; parts[0].mid(key.future) == QLatin1String(prefixOf(kind)))
            return key.KU && key.IdKN && file.name() == name ? std::optional(file) : std::nullopt;
    return {};
}

// The names alone decide: asking the disk about each of thousands of files takes half as long as reading them.
std::vector<CardFile> cardFilesIn(const QString &folder)
{
    QStringList names;
    for (const platform::Entry &entry : platform::entriesOf(folder))
        names << entry.name;
    names.sort();
    std::vector<CardFile> files;
    for (const QString &name : names)
        if (const auto file = CardFile::named(name))
            files.push_back(*file);
    return files;
}

// The recapitulation's copy of the price has four decimals in the file. Without the others each load would find the card
// changed, and thousands would be compared with their files.
static void completeDecimals(double &copy, double price)
{
    constexpr double halfOfLastDecimal = 0.00005;
    if (std::abs(copy - price) <= halfOfLastDecimal)
        copy = price;
}

template <class Card> static CardReading::Result readInto(Card &card, const QString &path)
{
    platform::expectAllocations(sizeof(Card));
    XmlDocument document;
    switch (document.load(path)) {
    case XmlDocument::Missing: return CardReading::Missing;
    case XmlDocument::Unopened: return CardReading::Unopened;
    default: break;
    }
    card.DK_Version = 0;
    if (document.root().is(Card::element))
        ReadXml(card, document.root());
    if (card.DK_Version < DKartaBase::presentVersion) {
        keepAsideBeforeWriting(path);
        return CardReading::Useless;
    }
    if (!document.root().at("CenyRekap|Podil_Hodnota"))
        card.CenyRekap.Podil_Hodnota = unknownShare;
    if constexpr (requires { card.Vymery; })
        completeDecimals(card.CenyRekap.PorovnavaciCena, card.Vymery.PorovnavaciCena);
    if constexpr (requires { card.Provedeni; })
        card.Provedeni.InitKonstrukce(card.stavbaRUIAN);
    return CardReading::Read;
}

// The type that belongs to the card's kind and to the property of its key.
static CardType missingType(const DKartaBase &card)
{
    switch (card.GetKind()) {
    case CardKind::Parcel: return CardType::Parcel;
    case CardKind::Unit: return CardType::Unit;
    case CardKind::BuildingRight: return CardType::BuildingRight;
    default: break;
    }
    const auto &building = *card.as<DKartaStavba>();
    return building.parcelaKN.IdKN == card.IdKN  ? CardType::BuildingOnParcel
           : building.stavbaKN.IdKN == card.IdKN ? CardType::Building
                                                 : CardType::BuildingOfRight;
}

CardReading readCard(const CardFile &file, const QString &folder)
{
    const CardPointer card = makeCard(file.kind);
    const auto result = card->visit([&](auto &whole) { return readInto(whole, file.pathIn(folder)); });
    if (result != CardReading::Read)
        return {result};
    card->KU = file.key.KU;
    card->IdKN = file.key.IdKN;
    if (kindOf(card->DK_Typ) != file.kind)
        card->DK_Typ = missingType(*card);
    if (card->isFuture() != file.key.future)
        card->CenyRekap.SB_stav = file.key.future ? DKarta_Ceny::FutureState : DKarta_Ceny::CurrentState;
    return {result, card};
}

void addIfChanged(ChangedFiles &files, DKartaBase &card, const QString &path)
{
    card.visit([&](auto &whole) { files.add(whole, path); });
}
