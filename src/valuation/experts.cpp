#include "valuation/experts.h"

#include "valuation/useridentity.h"

ZP_Cfg g_ZPCfg;

std::span<const Field> ZP_Osoby::fields()
{
    static constexpr Field table[] = {
        field<&ZP_Osoby::Osoba>("Osoba"),
        field<&ZP_Osoby::Znalec>("Znalec"),
        field<&ZP_Osoby::Cinnost>("Cinnost"),
        field<&ZP_Osoby::Podpis>("Podpis", {.fileName = true}),
    };
    return table;
}

std::span<const Field> ZP_Znalec::fields()
{
    static const std::vector<Field> table = [] {
        const auto subject = AresSubjekt::fields();
        std::vector<Field> table(subject.begin(), subject.end());
        for (Field &field : table)
            if (field.name == QByteArray("spolecnost") || field.name == QByteArray("DIC"))
                field.form.use = FieldForm::Memory;
        return table;
    }();
    return table;
}

std::span<const Field> ZP_Cfg::fields()
{
    static constexpr Field table[] = {
        field<&ZP_Cfg::enable>("enable"),
        field<&ZP_Cfg::opravneni>("opravneni"),
        field<&ZP_Cfg::ZnaleckyDenik>("ZnaleckyDenik"),
        field<&ZP_Cfg::Znalec>("Znalec"),
        field<&ZP_Cfg::Osoby>("Osoby"),
        inMemory<&ZP_Cfg::changed>(),
        inMemory<&ZP_Cfg::path>(),
    };
    return table;
}

bool ZP_Cfg::namesExpert(const UserIdentity &user) const
{
    return enable && opravneni == SingleExpert && !user.isNaturalPerson();
}

bool ZP_Cfg::hasSignatureOf(const ZP_Osoby &person) const
{
    return !person.Podpis.isEmpty() && std::ranges::any_of(Osoby, [&](const ZP_Osoby &known) {
        return known.Osoba->trimmed() == person.Osoba->trimmed() && *known.Podpis == *person.Podpis;
    });
}

void ZP_Cfg::Reset()
{
    enable = false;
    opravneni = 0;
    Osoby.clear();
    changed = false;
}

std::span<const Field> ZP_Zpracovatele::fields()
{
    static constexpr Field table[] = {
        field<&ZP_Zpracovatele::Osoby>("Osoby"),
        field<&ZP_Zpracovatele::Konzultanti>("Konzultanti"),
        field<&ZP_Zpracovatele::Odmena>("Odmena"),
        inMemory<&ZP_Zpracovatele::changed>(),
    };
    return table;
}

// ---- code tables

static constexpr IdText experts[] = {{0, ""}, {1, "znalec"}};
const CodeTable ZP_Osoby::ZnalecTable = experts;

static constexpr IdText activities[] = {
    {1, "zpracovatel posudku"},           {2, "konzultant"}, {3, "koordinátor posudku"}, {4, "kontrola posudku"},
    {5, "koordinátor posudku, kontrola"},
};
const CodeTable ZP_Osoby::CinnostTable = activities;

static constexpr IdText licences[] = {{0, "znalec"}, {1, "znalecká kancelář"}, {2, "znalecký ústav"}};
const CodeTable ZP_Cfg::opravneniTable = licences;
