#include "valuation/locality.h"

std::span<const Field> Mistopis::fields()
{
    static constexpr Field table[] = {
        field<&Mistopis::char_obce>("char_obce"),
        field<&Mistopis::popis>("popis"),
        field<&Mistopis::Vyuziti>("Vyuziti"),
        field<&Mistopis::Vyuziti_txt>("Vyuziti_txt"),
        field<&Mistopis::PolohaVObci>("PolohaVObci"),
        field<&Mistopis::PolohaVObci_txt>("PolohaVObci_txt"),
        field<&Mistopis::OkoliNemovitosti>("OkoliNemovitosti"),
        field<&Mistopis::OkoliNemovitosti_txt>("OkoliNemovitosti_txt"),
        field<&Mistopis::DopravniDostupnost>("DopravniDostupnost"),
        field<&Mistopis::prohlidka_datum>("prohlidka_datum"),
        field<&Mistopis::prohlidka_ucast>("prohlidka_ucast"),
        field<&Mistopis::Mapa_Okoli>("Mapa_Okoli"),
        inMemory<&Mistopis::changed>(),
    };
    return table;
}

// ---- code tables

static constexpr IdText uses[] = {
    {0, ""},
    {1, "bydlení"},
    {2, "pronájem"},
    {3, "podnikání"},
    {4, "bydlení a podnikání"},
    {5, "částečně obsazen"},
    {6, "volný objekt"},
};
const CodeTable Mistopis::VyuzitiTable = uses;

static constexpr IdText positions[] = {
    {0, ""},
    {11, "úzké centrum - historická část"},
    {12, "úzké centrum - jiný typ zástavby"},
    {21, "širší centrum - bytové domy zděné"},
    {22, "širší centrum - sídlištní zástavba"},
    {23, "širší centrum - zástavba RD"},
    {24, "širší centrum - smíšená zástavba"},
    {25, "širší centrum - ostatní"},
    {31, "okrajová část - bytové domy zděné"},
    {32, "okrajová část - sídlištní zástavba"},
    {33, "okrajová část - zástavba RD"},
    {34, "okrajová část - smíšená zástavba"},
    {35, "okrajová část - ostatní"},
    {36, "okrajová část - samota"},
};
const CodeTable Mistopis::PolohaVObciTable = positions;

static constexpr IdText surroundings[] = {
    {0, ""}, {1, "bytová zóna"}, {2, "průmyslová zóna"}, {3, "nákupní zóna"}, {4, "ostatní"},
};
const CodeTable Mistopis::OkoliNemovitostiTable = surroundings;

static constexpr IdText transport[] = {
    {1, "MHD"},
    {2, "Železnice"},
    {3, "Autobus"},
    {4, "dálnice nebo silnice I. třídy"},
    {5, "silnice II. nebo III. třídy"},
};
const CodeTable Mistopis::DopravniDostupnostTable = transport;
