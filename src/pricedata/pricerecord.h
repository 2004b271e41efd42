// Recorded sales. A price record is one proceeding of the cadastre in which a price was stated.
//
// The office's archives are read by officearchive.h, completed from the territorial register (processing.h) and kept
// as these records in the cache (cache.h). Whatever is read from a file of our own comes classified.
#pragma once

#include "foundation/codetable.h"
#include "pricedata/property.h"

// The exports write these numbers, and sorting by kind follows them.
enum class SaleKind : quint32 {
    Other = 0,
    Flat = 1,
    FlatGarage,
    FlatRoom, // with another non-residential room
    FlatGarageRoom,
    FlatUnits, // with a workshop, an unfinished unit or a group of units
    Flats = 9, // or studios
    Studio = 11,
    StudioGarage,
    StudioRoom,
    StudioGarageRoom,
    StudioUnits,
    GarageUnits = 18,
    Rooms,
    Buildings,
    FamilyHouse, // and perhaps garages
    Land = 30,
    BuildingsAndUnits = 50,
};

// "BYT +garáž"
QString saleKindName(SaleKind kind);
// One flat or studio with what goes with it, or nothing but garages or rooms: the main property is a unit.
bool isSaleOfUnit(SaleKind kind);

// What the office's clock showed. A QDateTime would ask the system for its time zone in each of 100,000 records.
struct EntryTime {
    DateDMY date;
    QTime time = {0, 0};
    bool operator==(const EntryTime &) const = default;
};
template <> struct FieldCodec<EntryTime> {
    static void write(const EntryTime &value, XmlNode record, const Field &field);
    static void read(EntryTime &value, XmlNode element, const Field &field);
};

// What one deed states.
struct DeedPrice {
    static constexpr const char *element = "Cena";
    static std::span<const Field> fields();

    quint64 cena = 0;
    Text<4> mena;

    bool isInCrowns() const { return mena.isEmpty() || *mena == u"CZK"; }
    // "3 500 000", "140 000 EUR"
    QString text() const;
};

struct KN_CenovyUdaj {
    static constexpr const char *element = "Rizeni";
    static std::span<const Field> fields();
    enum Deed : quint32 { OtherDeed, Purchase, PurchaseAmongOthers };
    enum State : quint8 { FilteredOut, Shown, Selected };

    quint32 KU = 0; // the territory whose archive held it
    quint64 Rizeni_id = 0;
    Text<30> Rizeni_V; // "V-3053/2020-306"
    EntryTime datumZplatneni;
    quint64 Listina_id = 0;
    quint64 cena = 0;
    Text<4> mena;
    Text<200> listinaTyp;
    std::vector<DeedPrice> DalsiCeny; // those that further deeds of the proceeding state
    std::vector<KN_CenovyUdaj_Nemovitost> Nemovitosti;

    // ---- worked out by Classify
    quint32 PocetKU = 0;
    quint32 PocetParcel = 0;
    quint32 PocetStaveb = 0; // with those that are part of a parcel
    quint32 PocetJednotek = 0;
    quint32 PocetPS = 0;
    Deed KupniSmlouva = OtherDeed;
    SaleKind TypCU = SaleKind::Other;
    quint32 HlavniNem = 0;     // index of the main property
    double pricedArea = 0;     // m² that the price is divided by, 0 when it can't be told
    double JednotkovaCena = 0; // Kč/m², likewise
    quint64 VymeraCelkem = 0;  // of the parcels; 0 when the register lacks one of them
    std::array<quint32, 11> JednotkyDleVyuziti = {};
    geo::Box Box;

    State Stav = FilteredOut; // among the loaded records

    // Works all that out anew from the stored fields.
    void Classify();
    // Null for a record without properties.
    const KN_CenovyUdaj_Nemovitost *mainProperty() const;

    // A price in another currency is shown, but nothing is ever calculated from it; nor from those of several deeds, which
    // may each state the whole or a part.
    bool hasCertainPrice() const { return DeedPrice{cena, mena}.isInCrowns() && DalsiCeny.empty(); }
    // "3 500 000", "140 000 EUR", "1 200 000; 1 200 000"
    QString priceText(const char *separator = "; ") const;
    // "05.03.2024"
    QString dateText() const;

    void afterRead(XmlNode) { Classify(); }
};

// Price records in the order in which they were read.
struct KN_CenoveUdaje {
    static constexpr const char *element = "CUZK_Ceny";
    static std::span<const Field> fields();

    std::vector<KN_CenovyUdaj> records;

    // Appends the records of a cache file. False when it is missing or can't be read.
    bool LoadFile(const QString &path);
    // Writes a cache file; when that fails, error tells why.
    bool save(const QString &path, QString *error = nullptr) const;

    // The first record of the proceeding with that label, or null.
    const KN_CenovyUdaj *findProceeding(const QString &label) const;
};
