// The web service that tells in which flood zones parcels lie, and its answers. Its address is services().riskService.
#pragma once

#include "foundation/xml.h"

#include <atomic>
#include <span>
#include <vector>

// What the service knows of one parcel. Zones are those of Rizika_Zaplavy; -1 is no value.
struct Dibavod_Parcela {
    quint64 parcelId = 0;
    qint32 parcelRiskFlood = -1;
    quint64 buildingId = 0; // of the first building on it
    qint32 buildingRiskFlood = -1;
};

// The answer for one ownership sheet.
struct Dibavod_Parcely {
    std::vector<Dibavod_Parcela> parcels;

    // Takes the parcels of an answer; any other document has none.
    void ParseResponse(const XmlDocument &answer);
    // The same from a stored answer. False, and no parcels, when the file is missing or damaged.
    bool LoadResponseFile(const QString &path);
};

// One exchange with the service. It waits for the answer, so it belongs into a job.
class RiskServiceClient {
public:
    static constexpr int NoAnswer = -1;

    static bool isConfigured();

    // 0 when the service has answered with status 200, otherwise its status or NoAnswer.
    int GetRisks(std::span<const quint64> parcelIds, const std::atomic<int> *stop = nullptr);

    XmlDocument response; // empty when it was no XML
    QString error;        // for people: why there is no answer
};
