// The elements that every building is described by, with the descriptions offered for each.
#include "datacard/facts/construction.h"

namespace {

constexpr IdText foundations[] = {
    {1, "bez základů"},
    {2, "z prostého betonu"},
    {3, "z armovaného betonu"},
    {4, "kamenné"},
    {5, "s izolací proti zemní vlhkosti"},
};
constexpr IdText ceilings[] = {
    {1, "dřevěné trámové bez podhledu"}, {2, "dřevěné trámové s podhledem"}, {3, "dřevěné z kulatiny"},
    {4, "zateplený podhled v podkroví"}, {5, "nespalné do nosníků"},         {6, "klenbové"},
    {7, "betonové monolitické"},         {8, "betonové montované"},          {9, "se zavěšeným podhledem"},
};
constexpr IdText roofs[] = {
    {1, "sedlová s krovem dřevěným"},    {2, "sedlová s vazníkem dřevěným"},   {3, "sedlová s vazníkem ocelovým"},
    {4, "sedlová s vazníkem betonovým"}, {5, "pultová s krovem dřevěným"},     {6, "pultová s vazníkem dřevěným"},
    {7, "pultová s vazníkem ocelovým"},  {8, "pultová s vazníkem betonovým"},  {9, "stanová s krovem dřevěným"},
    {10, "valbová s krovem dřevěným"},   {11, "mansardová s krovem dřevěným"}, {12, "plochá střecha"},
};
constexpr IdText roofings[] = {
    {1, "pálená tašková jednoduchá"},
    {2, "pálená tašková zdvojená"},
    {3, "betonová tašková"},
    {4, "eternitové šablony"},
    {5, "vlnitý eternit"},
    {6, "vlnitý laminát"},
    {7, "polykarbonátová"},
    {8, "plechová"},
    {9, "plechová s nátěrem"},
    {10, "plechová s povrch. úpravou"},
    {11, "plechová pozinkovaná"},
    {12, "plechová pozinkovaná s nátěrem"},
    {13, "plechová pozinkovaná s povrch. úpravou"},
    {14, "plechová hliníková"},
    {15, "plechová titanzinková"},
    {16, "plechová měděná"},
    {17, "lepenková"},
    {18, "z živičného šindele"},
    {19, "živičná"},
    {20, "povlaková"},
    {21, "z dřevěného šindele"},
    {22, "z kamenné břidlice"},
    {23, "došková"},
    {24, "zelená střecha"},
};
constexpr IdText flashings[] = {{1, "pozinkované"}, {2, "měděné"}, {3, "z titanzinku"}, {4, "plastové"}};
constexpr IdText facades[] = {
    {1, "omítka vápenná hladká"},
    {2, "omítka vápenná složitá"},
    {3, "omítka vápenná velmi složitá"},
    {4, "omítka vápenná hladká s nástřikem"},
    {5, "omítka ze stříkaného břizolitu"},
    {6, "omítka ze škrábaného břizolitu"},
    {7, "hrubá omítka"},
    {8, "tenkovrstvá omítka"},
    {9, "obklad dřevěný"},
    {10, "obklad keramický"},
    {11, "obklad hliníkový"},
    {12, "obklad kamenný"},
    {13, "spárované zdivo"},
    {14, "kontaktní zateplovací systém"},
};
constexpr IdText doors[] = {
    {1, "vchodové bezpečnostní"},   {2, "vchodové dřevěné z masivu"}, {3, "vchodové plastové"},
    {4, "vchodové kovové"},         {5, "vnitřní hladké lakované"},   {6, "vnitřní hladké dýhované"},
    {7, "vnitřní z masivu"},        {8, "vnitřní náplňové"},          {9, "vnitřní prosklené"},
    {10, "vnitřní kovové"},         {11, "vnitřní plastové"},         {12, "vnitřní celoskleněné"},
    {13, "vrata dřevěná křídlová"}, {14, "vrata ocelová křídlová"},   {15, "vrata ocelová vyklápěcí"},
    {16, "vrata ocelová roletová"}, {17, "vrata sekční sendvičová"},  {18, "vrata sekční sendvičová s pohonem"},
    {19, "vrata posuvná"},          {20, "vrata posuvná s pohonem"},  {21, "vrata plastová vyklápěcí"},
};
constexpr IdText windows[] = {
    {1, "jednoduchá dřevěná"},     {2, "jednoduchá ocelová"},
    {3, "dřevěná zdvojená"},       {4, "dvojitá dřevěná špaletová"},
    {5, "dřevěná EURO"},           {6, "plastová s dvojsklem"},
    {7, "hliníková s dvojsklem"},  {8, "dřevohliníková s dvojsklem"},
    {9, "dřevěná s trojsklem"},    {10, "plastová s trojsklem"},
    {11, "hliníková s trojsklem"}, {12, "dřevohliníková s trojsklem"},
};
constexpr IdText stairs[] = {
    {1, "kamenné"},
    {2, "cihelné"},
    {3, "dřevěné"},
    {4, "betonové s úpravou stupňů dřevem"},
    {5, "betonové s úpravou stupňů PVC"},
    {6, "betonové s úpravou stupňů kobercem"},
    {7, "betonové s úpravou stupňů keramickým obkladem"},
    {8, "betonové s úpravou stupňů kamenným obkladem"},
    {9, "ocelové s obloženými stupni PVC"},
    {10, "ocelové s obloženými stupni kobercem"},
    {11, "ocelové s obloženými stupni dřevem"},
    {12, "ocelové s obloženými stupni keramickým obkladem"},
    {13, "ocelové s obloženými stupni kamenným obkladem"},
    {14, "ocelové se skleněnými stupni"},
};
constexpr IdText plasters[] = {
    {1, "vápenná omítka"}, {2, "vápenná omítka štuková"}, {3, "hrubá omítka"}, {4, "stěrková omítka"}, {5, "nástřik"},
    {6, "nátěr"},          {7, "spárování zdiva"},
};
constexpr IdText tilings[] = {
    {1, "obklad dřevěný"},          {2, "obklad keramický"},      {3, "obklad kamenný"},
    {4, "obklad z umělého kamene"}, {5, "obklad z umělých hmot"},
};
constexpr IdText floors[] = {
    {1, "povlakové"},
    {2, "prkenné"},
    {3, "palubkové"},
    {4, "parketové"},
    {5, "korkové"},
    {6, "vlysové"},
    {7, "špalíkové"},
    {8, "dřevěné plovoucí"},
    {9, "laminátové plovoucí"},
    {10, "s kobercem"},
    {11, "s kobercem zátěžovým"},
    {12, "s keramickou dlažbou"},
    {13, "s kamennou dlažbou"},
    {14, "se skleněnou dlažbou"},
    {15, "s teracovou dlažbou"},
    {16, "s litým teracem"},
    {17, "betonová mazanina"},
    {18, "betonová mazanina s povrchovou úpravou"},
    {19, "protichemická dlažba"},
    {20, "pryžové"},
};
constexpr IdText wiring[] = {{1, "světelný rozvod"}, {2, "světelný a motorový rozvod "}, {3, "bleskosvod"}};
constexpr IdText water[] = {{1, "rozvod studené a teplé"}, {2, "rozvod studené"}};
constexpr IdText drains[] = {{1, "svislé a vodorovné potrubí"}};
constexpr IdText gas[] = {{1, "rozvod plynu"}};
constexpr IdText hotWater[] = {
    {1, "centrální ohřev teplé vody"},      {2, "průtokovým ohřívačem (karmou)"},    {3, "bojlerem"},
    {4, "kombinovaný s ústředním topením"}, {5, "elektrickým průtokovým ohřívačem"},
};
constexpr IdText kitchens[] = {
    {1, "kuchyňská linka"},
    {2, "sporák elektrický"},
    {3, "sporák plynový"},
    {4, "sporák kombinovaný"},
    {5, "varná deska sklokeramická"},
    {6, "varná deska indukční"},
    {7, "trouba"},
    {8, "trouba s mikrovlnným ohřevem"},
    {9, "trouba parní"},
    {10, "myčka nádobí"},
    {11, "digestoř"},
    {12, "lednice s mrazákem"},
    {13, "mrazák"},
    {14, "vestavný kávovar"},
};
constexpr IdText sanitary[] = {
    {1, "vana"},     {2, "vana hydromasážní"}, {3, "vířivka"}, {4, "sprchový kout"},
    {5, "umyvadlo"}, {6, "dvojumyvadlo"},      {7, "WC"},      {8, "bidet"},
    {9, "pisoár"},
};
constexpr IdText otherEquipment[] = {
    {1, "osobní výtah"},  {2, "nákladní výtah"},  {3, "vestavěné skříně"}, {4, "domácí telefon"},
    {5, "rozvody antén"}, {6, "požární hydrant"}, {7, "okenice"},          {8, "mříže"},
};

using K = DKarta_Provedeni_Konstrukce;
constexpr StandardElement elements[] = {
    {1, "základy a zemní práce", K::Listed, 8, foundations},
    {2, "svislé konstrukce", K::Walls, 21, {}},
    {3, "vodorovné konstrukce, stropy", K::Listed, 9, ceilings},
    {4, "konstrukce střechy", K::Listed, 7, roofs},
    {5, "krytina střech", K::Listed, 3, roofings},
    {6, "klempířské konstrukce", K::Listed, 1, flashings},
    {7, "úpravy vnějších povrchů", K::Listed, 3, facades},
    {8, "dveře a vrata", K::Listed, 3, doors},
    {9, "okna", K::Listed, 5, windows},
    {10, "schody", K::Listed, 1, stairs},
    {21, "úpravy vnitřních povrchů", K::Listed, 6, plasters},
    {22, "vnitřní obklady", K::Listed, 3, tilings},
    {23, "povrch podlah", K::Listed, 3, floors},
    {24, "vytápění", K::Heating, 5, {}},
    {25, "elektroinstalace vč. bleskosvodu", K::Listed, 5, wiring},
    {26, "vnitřní vodovod", K::Listed, 3, water},
    {27, "vnitřní kanalizace", K::Listed, 3, drains},
    {28, "vnitřní plynovod", K::Listed, 1, gas},
    {29, "ohřev teplé vody", K::Listed, 2, hotWater},
    {30, "vybavení kuchyní", K::Listed, 1, kitchens},
    {31, "vnitřní hygienická zařízení vč. WC", K::Listed, 4, sanitary},
    {32, "ostatní vnitřní vybavení (výtahy, VZT, EPS apod.)", K::Listed, 3, otherEquipment},
};

} // namespace

std::span<const StandardElement> standardElements()
{
    return elements;
}
