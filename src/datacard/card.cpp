#include "datacard/card.h"

#include "cadastre/codelists.h"
#include "datacard/facts/changes.h"
#include "valuation/head.h"
#include "valuation/open/openvaluation.h"

std::span<const Field> DKartaBase::fields()
{
    static constexpr Field table[] = {
        field<&DKartaBase::KU>("KU"),           field<&DKartaBase::IdKN>("IdKN"),
        field<&DKartaBase::DK_Typ>("DK_Typ"),   field<&DKartaBase::DK_Version>("DK_Version"),
        field<&DKartaBase::Nazev>("Nazev"),     field<&DKartaBase::ke_dni>("ke_dni"),
        field<&DKartaBase::KursEUR>("KursEUR"), field<&DKartaBase::CenyRekap>("CenyRekap"),
        inMemory<&DKartaBase::changed>(),       inMemory<&DKartaBase::inSubject>(),
        inMemory<&DKartaBase::ownKind>(),
    };
    return table;
}

std::span<const Field> DKartaStavba::fields()
{
    static constexpr Field table[] = {
        inherits<DKartaStavba, DKartaBase>(),
        field<&DKartaStavba::parcelaKN>("KN_ParcelaBase"),
        field<&DKartaStavba::stavbaKN>("KN_Stavba"),
        field<&DKartaStavba::IdKN_zapsane>("IdKN_zapsane", {.optional = true}),
        field<&DKartaStavba::parcelaRUIAN>("Parcela"),
        field<&DKartaStavba::stavbaRUIAN>("Stavba"),
        field<&DKartaStavba::NazevStavby>("NazevStavby"),
        field<&DKartaStavba::Popis>("Popis"),
        field<&DKartaStavba::PENB>("PENB"),
        field<&DKartaStavba::Provedeni>("Provedeni"),
        field<&DKartaStavba::TechStav>("TechStav"),
        field<&DKartaStavba::Prostor>("Prostor"),
        field<&DKartaStavba::Nakladova>("Nakladova"),
        field<&DKartaStavba::NakladovaP>("NakladovaP"),
        field<&DKartaStavba::Vymery>("Vymery_Dispozice"),
        field<&DKartaStavba::Vynosova>("VynosovaMetoda"),
        field<&DKartaStavba::PorovnavaciP>("PorovnavaciP"),
        field<&DKartaStavba::PozOdpocet>("PozOdpocet"),
    };
    return table;
}

std::span<const Field> DKartaParcela::fields()
{
    static constexpr Field table[] = {
        inherits<DKartaParcela, DKartaBase>(),
        field<&DKartaParcela::parcelaKN>("KN_ParcelaBase"),
        field<&DKartaParcela::stavbaKN>("KN_Stavba"),
        field<&DKartaParcela::parcelaRUIAN>("Parcela"),
        field<&DKartaParcela::Popis>("Popis"),
        field<&DKartaParcela::NakladovaP>("NakladovaP"),
        field<&DKartaParcela::PorovnavaciP>("PorovnavaciP"),
        field<&DKartaParcela::Vynosova>("VynosovaMetoda"),
    };
    return table;
}

std::span<const Field> DKartaJednotka::fields()
{
    static constexpr Field table[] = {
        inherits<DKartaJednotka, DKartaBase>(),
        field<&DKartaJednotka::jednotkaKN>("KN_jednotka"),
        field<&DKartaJednotka::stavbaKN>("KN_Stavba"),
        field<&DKartaJednotka::parcelaKN>("KN_ParcelaBase"),
        field<&DKartaJednotka::stavbaRUIAN>("Stavba"),
        field<&DKartaJednotka::parcelaRUIAN>("Parcela"),
        field<&DKartaJednotka::Jednotka_Popis>("Jednotka_Popis"),
        field<&DKartaJednotka::PENB>("PENB"),
        field<&DKartaJednotka::Provedeni>("Provedeni"),
        field<&DKartaJednotka::TechStav>("TechStav"),
        field<&DKartaJednotka::Prislusenstvi>("Jednotka_Prislusenstvi"),
        field<&DKartaJednotka::Vymery>("Vymery_Dispozice"),
        field<&DKartaJednotka::Nakladova>("Jednotka_Nakladova"),
        field<&DKartaJednotka::Vynosova>("VynosovaMetoda"),
    };
    return table;
}

std::span<const Field> DKartaPS::fields()
{
    static constexpr Field table[] = {
        inherits<DKartaPS, DKartaBase>(),        field<&DKartaPS::parcelaKN>("KN_ParcelaBase"),
        field<&DKartaPS::stavbaKN>("KN_Stavba"), field<&DKartaPS::parcelaRUIAN>("Parcela"),
        field<&DKartaPS::Popis>("Popis"),
    };
    return table;
}

// ---- parts

DKarta_Vynosova *DKartaBase::GetVynosova()
{
    return visit([](auto &card) -> DKarta_Vynosova * {
        if constexpr (requires { card.Vynosova; })
            return &card.Vynosova;
        else
            return nullptr;
    });
}

DKarta_Vymery *DKartaBase::GetVymery()
{
    if (auto *building = as<DKartaStavba>())
        return &building->Vymery;
    auto *unit = as<DKartaJednotka>();
    return unit ? &unit->Vymery : nullptr;
}

QString DKartaBase::GetDisplayName() const
{
    const auto with = [this](const QString &detail) { return *Nazev + " (" + detail + ')'; };
    if (const auto *building = as<DKartaStavba>(); building && !building->NazevStavby.isEmpty())
        return with(building->NazevStavby);
    if (const auto *unit = as<DKartaJednotka>(); unit && unit->jednotkaKN.ZPVYJE_KOD)
        return with(ZPVYJE_Table.name(unit->jednotkaKN.ZPVYJE_KOD));
    return Nazev;
}

bool DKartaBase::UsesNakladovaPozemek() const
{
    return includesLand(DK_Typ) && (CenyRekap.uses(Method::Cost, DK_Typ) || CenyRekap.needsGuidePrice(DK_Typ));
}

bool DKartaBase::sortRows()
{
    Changes order;
    if (DKarta_Vymery *areas = GetVymery())
        order.note(areas->sortRows());
    if (DKarta_Vynosova *income = GetVynosova())
        order.note(income->sortRows());
    return order.any();
}

// ---- what the valuation sets

bool DKartaBase::SyncWithOceneni(const CardBasis &basis)
{
    const PosudekMetodika &metodika = *basis.valuation.metodika;
    Changes changes;
    changes.note(SetMetodikaCena(metodika.soucasna, metodika.budouci));
    changes.note(SetValuationDate(basis.valuation.head->ke_dni, metodika.KursEUR));
    SetValuedShare(basis.valuedShare(KU, IdKN));
    // The methodology's names are only the preset ones: those that the appraiser gave this card stay.
    const auto name = [](const Text<30> &own, const Text<30> &preset) { return own->isEmpty() ? preset : own; };
    changes.note(
        SetKNames(name(CenyRekap.K1, metodika.K1), name(CenyRekap.K2, metodika.K2), name(CenyRekap.K3, metodika.K3)));
    return changes.any();
}

bool DKartaBase::SetMetodikaCena(const MetodikaCena &current, const MetodikaCena &future)
{
    Changes choice;
    choice.store(CenyRekap.soucasna, current);
    choice.store(CenyRekap.budouci, future);
    // Units are always priced by area, and parcels have nothing built.
    if (GetKind() != CardKind::Unit && GetKind() != CardKind::Parcel)
        CenyRekap.VecnaJednotka = future.Nakladova_jednotka != 0;
    const bool repriced = CenyRekap.UpdateCena(DK_Typ);
    changed |= choice.any() || repriced;
    return repriced;
}

bool DKartaBase::SetValuationDate(const DateDMY &date, double rateOfEUR)
{
    Changes changes;
    changes.store(ke_dni, date);
    changes.store(KursEUR, rateOfEUR);
    changed |= changes.any();
    return changes.any();
}

bool DKartaBase::SetKNames(const Text<30> &K1, const Text<30> &K2, const Text<30> &K3)
{
    Changes changes;
    changes.store(CenyRekap.K1, K1);
    changes.store(CenyRekap.K2, K2);
    changes.store(CenyRekap.K3, K3);
    changed |= changes.any();
    return changes.any();
}

bool DKartaBase::SetValuedShare(const ValuedShare &share)
{
    if (!share.sheet) // it was removed or couldn't be read, which values nothing more or less of the property
        return false;
    Changes changes;
    changes.store(CenyRekap.Podil_Zadan, share.valuedOwners != 0);
    changes.store(CenyRekap.Podil_Hodnota, share.share);
    CenyRekap.Podil_Text = share.text; // other owners may make up the same share
    changed |= changes.any();
    return changes.any() && UpdateCeny();
}
