// An open valuation whose loading finds floods and risks, and answers of the risk service for it.
#pragma once

#include "chapters/floods.h"
#include "chapters/risklists.h"
#include "foundation/files.h"
#include "support/valuation_fixture.h"
#include "valuation/risks.h"

class RiskFixture : public ValuationFixture {
protected:
    RiskFixture() { addRiskLoadSteps(); }

    static QByteArray parcelRisk(quint64 id, int zone, const QByteArray &more = {})
    {
        return "<parcelRisk><parcelId>" + QByteArray::number(id) + "</parcelId><parcelRiskFlood>"
               + QByteArray::number(zone) + "</parcelRiskFlood>" + more + "</parcelRisk>";
    }
    static QByteArray answerOf(const QByteArray &parcels)
    {
        return "<s:Envelope xmlns:s='http://www.w3.org/2003/05/soap-envelope'><s:Body><GetRisksResponse>"
               "<GetRisksResult><parcelRisks>"
               + parcels + "</parcelRisks></GetRisksResult></GetRisksResponse></s:Body></s:Envelope>";
    }
    static QString answerPath(const LV_Item &sheet) { return floodAnswerPath(g_Posudek.folders.dibavod, sheet); }

    // Stores the answer that the sheet's first parcel lies in that zone, and loads it.
    static void flood(const LV_Item &sheet, int zone)
    {
        ASSERT_TRUE(writeFileSafely(answerPath(sheet), answerOf(parcelRisk(sheet.Parcely[0].IdKN, zone))));
        StartLoad(g_Posudek);
    }

    Rizika &risks = *g_Posudek.rizika;
};
