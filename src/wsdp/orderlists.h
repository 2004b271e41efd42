// What the user means to order. Each account has lists of its own, so that nothing is sent under another one.
#pragma once

#include "wsdp/subject.h"

#include <algorithm>

// How far an item has come.
struct WsdpOrderState {
    QString message;        // why it is still on its list
    bool uncertain = false; // the answer to its order was lost: the report may exist
    bool isHad = false;     // somebody has the report or has ordered it, as the message tells

    // Of a sheet that waits for nothing but its PDF: the report that was accepted, and the day of its validity.
    quint64 firstReport = 0;
    DateDMY firstDatumK;

    // For people: how far it is, and why it is still there.
    QString text() const;
};

struct WSDP_LV_Item {
    quint32 KU_Kod = 0;
    quint32 LV_Cislo = 0;
    quint64 lvId = 0; // of a search's hit, which comes without the number
    QString property; // that hit
    WsdpOrderState state;

    WsdpSubject subject() const;
};

struct WSDP_PV_Item {
    quint64 osId = 0;
    QString name;
    WsdpOrderState state;

    WsdpSubject subject() const;
};

struct WSDP_CENY_LIST_Item {
    static constexpr quint32 firstYear = 2014;

    quint32 obec = 0;
    quint32 KU_Kod = 0;
    quint32 rok = 0, mesicOd = 1, mesicDo = 12;
    WsdpOrderState state;

    WsdpSubject subject() const;
};

// A deed.
struct WSDP_LIST_Item {
    quint64 LISTIN_ID = 0;
    KN_Rizeni rizeni;
    Text<512> popis;
    WsdpOrderState state;

    WsdpSubject subject() const;
};

// Items in the order of their addition.
template <class Item> struct WsdpOrderList {
    std::vector<Item> items;

    // False when the list has it already, or some of its months.
    bool add(const Item &item)
    {
        if (std::ranges::any_of(items, [&](const Item &old) { return old.subject().overlaps(item.subject()); }))
            return false;
        items.push_back(item);
        return true;
    }
};

struct WsdpOrderLists {
    WsdpOrderList<WSDP_LV_Item> sheets;
    WsdpOrderList<WSDP_PV_Item> overviews;
    WsdpOrderList<WSDP_CENY_LIST_Item> prices;
    WsdpOrderList<WSDP_LIST_Item> deeds;
};

// Those of the logged-in account. They stay where they are until the program ends, also after a logout.
WsdpOrderLists &wsdpOrderLists();

// Puts a territory's months from one day's to another's on the logged-in account's list, an item a year. False when it
// has them all already.
bool addPricePeriod(quint32 obec, quint32 KU_Kod, QDate from, QDate to);

// The months that the price data lack, prepared for whoever opens their order next.
extern std::vector<WSDP_CENY_LIST_Item> g_WsdpPreparedPrices;
// Moves them to the logged-in account's list, but for the months that it has and for those that are bought or ordered
// already, though not processed yet. True when there were such.
bool takePreparedPrices();
