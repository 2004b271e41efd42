#include "wsdp/orderrequest.h"

#include "wsdp/orderlists.h"

// Without the version the office writes its newest, which the readers of sheets don't know.
static WsdpRequest asXml(WsdpRequest request)
{
    return request.text("format", "xml").text("verze", "1.0");
}

static WsdpRequest ofSheet(const WsdpSubject &sheet)
{
    if (sheet.id)
        return WsdpRequest("sestavy", "generujLV").number("lvId", sheet.id).datumK(sheet.datumK);
    return WsdpRequest("sestavy", "generujLVZjednodusene")
        .number("katastrUzemiKod", sheet.KU_Kod)
        .number("lvCislo", sheet.LV_Cislo)
        .datumK(sheet.datumK);
}

static WsdpRequest ofOverview(const WsdpSubject &person)
{
    return WsdpRequest("sestavy", "generujPrehledVlastnictviSNemovitostmi")
        .number("osId", person.id)
        .datumK(person.datumK);
}

static WsdpRequest ofPrices(const WsdpSubject &prices)
{
    constexpr quint32 firstYear = WSDP_CENY_LIST_Item::firstYear;
    const QDate lastMonth(int(prices.rok), int(prices.mesicDo), 1);
    return WsdpRequest("sestavy", "generujCenoveUdajeDleKu")
        .number("katastrUzemiKod", prices.KU_Kod)
        .number("rok", prices.rok)
        .number("mesicOd", prices.mesicOd)
        .number("mesicDo", prices.mesicDo)
        .require(prices.rok >= firstYear, QString("Cenové údaje se vedou od roku %1.").arg(firstYear))
        .require(prices.mesicOd <= prices.mesicDo, "První měsíc nesmí následovat po posledním.")
        .require(lastMonth.addMonths(1) <= QDate::currentDate(), "Objednat lze jen měsíce, které už skončily.");
}

WsdpRequest orderRequest(const WsdpSubject &subject)
{
    switch (subject.kind) {
    case WsdpKind::Sheet: return asXml(ofSheet(subject));
    case WsdpKind::SheetPdf: return ofSheet(subject).text("format", "pdf");
    case WsdpKind::Overview: return asXml(ofOverview(subject));
    case WsdpKind::Prices: return ofPrices(subject);
    case WsdpKind::Deed: return WsdpRequest("sestavy", "generujVystupZeSbirkyListin").number("listinaId", subject.id);
    case WsdpKind::Other: break;
    }
    return WsdpRequest("sestavy", "generuj").require(false, "Takovou sestavu nelze objednat.");
}
