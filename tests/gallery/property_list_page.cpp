#include "gallery.h"

#include "toolkit/grid/propertylist.h"

#include "foundation/user.h"

static QWidget *createProperties()
{
    auto *list = new PropertyList;
    list->setFixedWidth(420);
    list->refill([list] {
        PropertyGroup building = list->group("Stavba");
        building.add("Stavba", "Kročehlavy, č.p. 12", "Stavba").highlight();
        building.add("Využití", "rodinný dům", "Využití");
        building.add("IdKN", "2841765203", "Identifikátor katastru nemovitostí");
        PropertyGroup parcels = list->group("Na parcele");
        for (const char *number : {"St. 45  (LV 1520)", "2215/3  (LV 88)"}) {
            PropertyGroup parcel = parcels.group(number, number[0] == 'S');
            parcel.add("P.č.", number, "Parcelní číslo");
            parcel.add("KÚ", "665126  Kročehlavy", "Katastrální území");
            parcel.add("LV", "88", "LV").warn();
        }
        list->group("Ochrany nemovitosti");
        list->group("Stavba v RUIAN")
            .add("Mapa", "Stavba nemá geometrii / digitalizaci ! (na mapě zobrazí pouze definiční bod)")
            .warn()
            .bold();
        PropertyGroup valuation = list->group("Ocenění");
        valuation.add("Tržní hodnota (S)", "4 650 000").highlight();
        valuation.add("Věcná hodnota", "5 120 000  (podíl)");
        list->group("Právní vztahy z LV (B1,C,D)")
            .add("LV 1520\nKÚ Kročehlavy\nC  Povinná\nV-3521/2019-203",
                 "Zástavní právo smluvní\nk zajištění pohledávek: dluhy ze smlouvy o úvěru ve výši 3.200.000,- Kč")
            .action("go-next", "Ukázat v právních vztazích LV", [] { user::tell("Právní vztahy LV 1520"); });
    });
    return list;
}

static const GalleryPage page("Seznam vlastností", createProperties);
