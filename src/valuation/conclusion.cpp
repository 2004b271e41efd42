#include "valuation/conclusion.h"

std::span<const Field> Zaver::fields()
{
    static constexpr Field table[] = {
        field<&Zaver::komentar>("komentar"),
        field<&Zaver::silne_stranky>("silne_stranky"),
        field<&Zaver::slabe_stranky>("slabe_stranky"),
        field<&Zaver::kupni_enable>("kupni_enable"),
        field<&Zaver::kupni_cena>("kupni_cena"),
        field<&Zaver::kupni_doklad_kod>("kupni_doklad_kod"),
        field<&Zaver::kupni_doklad_txt>("kupni_doklad_txt"),
        field<&Zaver::kupni_ze_dne>("kupni_ze_dne"),
        field<&Zaver::kupni_vyhodnoceni>("kupni_vyhodnoceni"),
        field<&Zaver::prodejnost_kod>("prodejnost_kod"),
        field<&Zaver::prodejnost_txt>("prodejnost_txt"),
        inMemory<&Zaver::changed>(),
    };
    return table;
}

// ---- code tables

static constexpr IdText purchaseDocuments[] = {
    {0, ""},
    {1, "Návrh budoucí kupní smlouvy"},
    {2, "Budoucí kupní smlouva podepsaná"},
    {3, "Návrh kupní smlouvy"},
    {4, "Kupní smlouva podepsaná"},
    {5, "Kupní smlouva s provedeným vkladem do KN"},
    {6, "Dle sdělení"},
};
const CodeTable Zaver::kupni_dokladTable = purchaseDocuments;

static constexpr IdText saleabilities[] = {
    {0, ""},
    {1, "prodejná do 6 měsíců"},
    {2, "prodejná od 6 do 12 měsíců"},
    {3, "prodejná nad 1 rok"},
};
const CodeTable Zaver::prodejnostTable = saleabilities;
