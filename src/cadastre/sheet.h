// A whole ownership sheet (list vlastnictví, LV), and what the rest of the program asks it.
#pragma once

#include "cadastre/items.h"
#include "cadastre/relation.h"

#include <algorithm>
#include <array>
#include <functional>

struct KN_LV {
    static constexpr const char *element = "KN_LV";
    static std::span<const Field> fields();

    quint64 Tel_ID = 0;
    quint32 KU_Kod = 0; // cadastral territory
    quint32 LV_Cislo = 0;
    QDateTime Platnost; // the extract is valid to
    quint32 Obec = 0;
    quint32 CisRada = 0; // series in which the territory numbers its parcels: 1 or 2
};

// A protection and the valued items that lie under it.
struct Ochrany_item {
    quint32 ZPOCHR_KOD = 0;
    QString text;
};

enum class SheetSource : quint8 { Extract, Overview, PropertySet };

struct KN_LV_Ex : KN_LV {
    static constexpr const char *element = "KN_LVe";
    static constexpr const char *fileRoot = "LV_User"; // of the sheets that the program itself writes
    static std::span<const Field> fields();

    std::vector<KN_Vlastnik> Vlastnici;
    std::vector<KN_Parcela_Ex> Parcely;
    std::vector<KN_Stavba_Ex> Stavby;
    std::vector<KN_Jednotka> Jednotky;
    std::vector<KN_PS> PravaStavby;
    std::vector<KN_Parcela_PZE> ParcelyZE; // of the simplified register
    std::vector<KN_JPV> CastB1;            // in favour of the sheet's properties
    std::vector<KN_JPV> CastC;             // burdening them
    std::vector<KN_JPV> CastD;             // other records
    std::vector<KN_Upozorneni> CastD1;
    std::vector<KN_Nabyvaci> CastE;

    // Reset() keeps these.
    SheetSource source = SheetSource::Extract;
    QString sourceOverview;               // path of the ownership overview that the sheet came from
    bool changed = false;                 // the program changed the content: it is to be saved
    std::array<quint32, 4> territories{}; // that the sheet touches, 0 a free place
    std::vector<Ochrany_item> protections;

    void Reset();

    // Adds the territories of buildings on the sheet's parcels and of the properties in its relations.
    void CollectKuCodes();

    bool IsParcelInSubject(quint64 IdKN) const;

    // Whose share somebody manages. The office doesn't tell, so whoever may be meant by the kinds of both rights and by
    // the share: several owners if need be.
    std::vector<const KN_Vlastnik *> ownersManagedBy(const KN_Vlastnik &manager) const;

    // Lists the valued items under each protection.
    void BuildOchranyList();
    void AddOchranaItem(quint32 ZPOCHR_KOD, const QString &text);

    // Calls visit with every parcel, building, unit, building right and simplified-register parcel.
    template <class Visit> void forEachItem(Visit visit) { visitItems(*this, visit); }
    template <class Visit> void forEachItem(Visit visit) const { visitItems(*this, visit); }

private:
    template <class Sheet, class Visit> static void visitItems(Sheet &sheet, Visit &visit)
    {
        std::ranges::for_each(sheet.Parcely, std::ref(visit));
        std::ranges::for_each(sheet.Stavby, std::ref(visit));
        std::ranges::for_each(sheet.Jednotky, std::ref(visit));
        std::ranges::for_each(sheet.PravaStavby, std::ref(visit));
        std::ranges::for_each(sheet.ParcelyZE, std::ref(visit));
    }
};
