#include "support/record_check.h"
#include "valuation/access.h"
#include "valuation/banks.h"
#include "valuation/comparables.h"
#include "valuation/conclusion.h"
#include "valuation/experts.h"
#include "valuation/head.h"
#include "valuation/locality.h"
#include "valuation/methodology.h"
#include "valuation/noise.h"
#include "valuation/photos.h"
#include "valuation/pledgesettings.h"
#include "valuation/prices.h"
#include "valuation/protocols.h"
#include "valuation/reportauthor.h"
#include "valuation/risks.h"
#include "valuation/sheets.h"
#include "valuation/sources.h"
#include "valuation/useridentity.h"
#include "valuation/zoningplan.h"

TEST(ValuationRecords, KeepEveryField)
{
    expectEveryFieldKept<AresSubjekt, Objednatel, Adresa, PosudekBase, PosudekHead, MetodikaCena, DKarta_VynosVydaje,
                         VynosNaklady, PM_PredmetExport, PM_Solar, PosudekMetodika, ZPCena, ZPCenaNakl,
                         ZemedelskePozemkyCeny, PosudekCeny, PosudekVlItem, PosudekLVitem, PosudekLV, PodkladyLV1,
                         ListinyLV1, PodkladyDalsi1, Podklady, FotoDoc1, FotoDoc, Mistopis, UzemniPlan, Hluk, Zaver,
                         ZastavyNastaveni, Riziko, Rizika_LVC_ID, Rizika_LVC, Rizika_LVNem_ID, Rizika_Ochrany,
                         Rizika_KN, Rizika_Zaplavy, Rizika_Ostatni, Rizika, ZP_Osoby, ZP_Znalec, ZP_Cfg,
                         ZP_Zpracovatele, ContactPerson, UserIdentity, Banka_CS, Banka_CS_Cfg, Banka_FIO_Cfg, Banky_Cfg,
                         ReportAuthor, Protokol, PorovnavaciDB, PorovnavaciUpr, AnalyzaVyhodnoceniItem,
                         AnalyzaVyhodnoceni, CUZK_RUIAN_Parcela, PristupParcela, Pristup, Pristupy>();
}
