#include "wsdp/subject.h"

#include "foundation/number.h"

// A proceeding stands in one element: <rizeni typ="V" cislo="1234" rok="2020" prares="101"/>
template <> struct FieldCodec<KN_Rizeni> {
    static void write(const KN_Rizeni &rizeni, XmlNode record, const Field &field)
    {
        XmlNode element = record.add(field.name);
        element.setAttribute("typ", *rizeni.typriz_kod);
        element.setAttribute("cislo", rizeni.poradove_cislo);
        element.setAttribute("rok", rizeni.rok);
        element.setAttribute("prares", rizeni.prares_kod);
    }
    static void read(KN_Rizeni &rizeni, XmlNode element, const Field &)
    {
        const auto number = [element](const char *name) { return uintFromXml(element.attribute(name)); };
        rizeni = {element.attribute("typ"), number("cislo"), number("rok"), number("prares")};
    }
};

std::span<const Field> WsdpSubject::fields()
{
    static constexpr Field table[] = {
        field<&WsdpSubject::kind>("kind"),
        field<&WsdpSubject::id>("id", {.optional = true}),
        field<&WsdpSubject::KU_Kod>("KU_Kod", {.optional = true}),
        field<&WsdpSubject::LV_Cislo>("LV_Cislo", {.optional = true}),
        field<&WsdpSubject::rok>("rok", {.optional = true}),
        field<&WsdpSubject::mesicOd>("mesicOd", {.optional = true}),
        field<&WsdpSubject::mesicDo>("mesicDo", {.optional = true}),
        field<&WsdpSubject::rizeni>("rizeni", {.optional = true}),
        field<&WsdpSubject::name>("name", {.optional = true}),
        field<&WsdpSubject::datumK>("datumK", {.optional = true}),
    };
    return table;
}

bool WsdpSubject::overlaps(const WsdpSubject &other) const
{
    if (kind != other.kind || datumK != other.datumK)
        return false;
    if (kind == WsdpKind::Prices)
        return KU_Kod == other.KU_Kod && rok == other.rok && mesicOd <= other.mesicDo && other.mesicOd <= mesicDo;
    return (id && id == other.id) || (LV_Cislo && LV_Cislo == other.LV_Cislo && KU_Kod == other.KU_Kod);
}

QString WsdpSubject::FormatText() const
{
    const QString sheet = LV_Cislo ? QString("LV %1").arg(LV_Cislo) + territoryPart(KU_Kod) : "LV: " + name;
    const QString day = datumK.isSet() ? " k " + dateToText(datumK) : QString();
    switch (kind) {
    case WsdpKind::Sheet: return sheet + day;
    case WsdpKind::SheetPdf: return sheet + " (PDF)" + day;
    case WsdpKind::Overview: return ("Přehled vlastnictví " + name).trimmed() + day;
    case WsdpKind::Prices:
        return QString("Cenové údaje %1-%2/%3").arg(mesicOd).arg(mesicDo).arg(rok) + territoryPart(KU_Kod);
    case WsdpKind::Deed: return ("Listina " + rizeni.label() + ' ' + name).trimmed();
    case WsdpKind::Other: break;
    }
    return {};
}
