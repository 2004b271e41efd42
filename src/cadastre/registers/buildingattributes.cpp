#include "cadastre/registers/buildingattributes.h"

static constexpr IdText druhy_konstrukce[] = {
    {1, "Cihly, tvárnice, cihlové bloky"},
    {2, "Kámen"},
    {3, "Kámen a cihly"},
    {4, "Stěnové panely"},
    {5, "Nepálené cihly"},
    {6, "Dřevo"},
    {7, "Jiné materiály a kombinace"},
    {8, "Nedefinováno"},
    {9, "Nezjištěno"},
    {10, "Kámen, cihly, tvárnice včetně kombinací"},
    {11, "Monolit"},
    {41, "Stěnové panely - Beton a železobeton"},
    {42, "Stěnové panely - Dřevo"},
    {43, "Stěnové panely - Ostatní"},
    {61, "Dřevo - Sruby a roubenky"},
    {62, "Dřevo - Lehký rámový skelet (panelová montáž)"},
    {63, "Dřevo - Lehký rámový skelet (staveništní montáž)"},
    {64, "Dřevo - Těžký skelet"},
    {65, "Dřevo - Panely z masivního dřeva"},
    {66, "Dřevo - Ostatní dřevěné konstrukce"},
};
constinit const CodeTable DruhKonstrukceTable(druhy_konstrukce);

static constexpr IdText pripojeni_kanalizace[] = {
    {1, "Přípoj na kanalizační síť"},
    {2, "Vlastní čistička odpadních vod"},
    {3, "Žumpa, jímka, septik"},
    {4, "Bez kanalizace a jímky"},
    {8, "Nedefinováno"},
    {9, "Nezjištěno"},
};
constinit const CodeTable KanalizaceTable(pripojeni_kanalizace);

static constexpr IdText pripojeni_plyn[] = {
    {1, "Plyn z veřejné sítě"},
    {2, "Plyn z domovního zásobníku"},
    {3, "Bez plynu"},
    {8, "Nedefinováno"},
    {9, "Nezjištěno"},
    {21, "Plyn z domovního zásobníku - LPG"},
    {22, "Plyn z domovního zásobníku - CNG"},
    {23, "Plyn z domovního zásobníku – bioplyn"},
    {24, "Plyn z domovního zásobníku – důlní plyn"},
    {25, "Plyn z domovního zásobníku - ostatní"},
    {51, "Plyn v domě"},
};
constinit const CodeTable PlynTable(pripojeni_plyn);

static constexpr IdText pripojeni_vodovod[] = {
    {1, "S vodovodem"},
    {2, "Bez vodovodu"},
    {9, "Nezjištěno"},
};
constinit const CodeTable VodovodTable(pripojeni_vodovod);

static constexpr IdText vybaveni_vytahem[] = {
    {1, "S výtahem"},
    {2, "Bez výtahu"},
    {9, "Nezjištěno"},
};
constinit const CodeTable VytahTable(vybaveni_vytahem);

static constexpr IdText zpusoby_vytapeni[] = {
    {1, "Centrální domovní (kotel ve stavbě)"},
    {2, "Centrální dálkové (kotel mimo stavbu)"},
    {3, "Lokální (kamna nebo jiné topidlo v bytě)"},
    {4, "Jiné (i bez topení)"},
    {9, "Nezjištěno"},
    {11, "Centrální domovní - zemní plyn"},
    {12, "Centrální domovní - uhlí"},
    {13, "Centrální domovní - dřevo a biomasa"},
    {14, "Centrální domovní - dřevěné rostlinné pelety"},
    {15, "Centrální domovní - elektřina"},
    {16, "Centrální domovní - tepelné čerpadlo"},
    {17, "Centrální domovní - solární a fotovoltaické systémy"},
    {18, "Centrální domovní - kapalná paliva"},
    {19, "Centrální domovní - jiné"},
    {21, "Centrální dálkové - zemní plyn"},
    {22, "Centrální dálkové - uhlí"},
    {23, "Centrální dálkové - dřevo a biomasa"},
    {24, "Centrální dálkové - dřevěné rostlinné pelety"},
    {25, "Centrální dálkové - elektřina"},
    {26, "Centrální dálkové - tepelné čerpadlo"},
    {27, "Centrální dálkové - solární a fotovoltaické systémy"},
    {28, "Centrální dálkové - kapalná paliva"},
    {29, "Centrální dálkové - jiné"},
    {31, "Lokální - zemní plyn"},
    {32, "Lokální - uhlí"},
    {33, "Lokální - dřevo a biomasa"},
    {34, "Lokální - dřevěné rostlinné pelety"},
    {35, "Lokální - elektřina"},
    {36, "Lokální - tepelné čerpadlo"},
    {37, "Lokální - solární a fotovoltaické systémy"},
    {38, "Lokální - kapalná paliva"},
    {39, "Lokální - jiné"},
};
constinit const CodeTable VytapeniTable(zpusoby_vytapeni);
