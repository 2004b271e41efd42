// Asks the public company register: by a company's number, or by its name.
//
//     AresQuery query(&job.abortRequest());
//     if (query.LookupIco(client.ICO)) client = query.result; else query.ShowResultMessage();
#pragma once

#include "valuation/clients.h"

#include <atomic>
#include <vector>

class AresQuery {
public:
    // A question fails as soon as the flag is set.
    explicit AresQuery(const std::atomic<int> *stop = nullptr)
        : stop(stop)
    {
    }

    // True when the register knows the company; the result then describes it.
    bool LookupIco(quint64 ICO);
    // Adds the name of the entrepreneur behind a company number to the result.
    bool LookupRzp(quint64 ICO);
    // True when there are companies whose names hold the text. Only the first ones come as hits.
    bool SearchByName(const QString &name);

    // Tells the user why there is no result; false when there is one.
    bool ShowResultMessage() const;

    AresSubjekt result;
    struct Hit {
        quint64 ICO;
        QString text; // number, name and address
    };
    std::vector<Hit> hits;
    quint32 total = 0; // how many companies the search has found

private:
    void begin(quint64 ICO, const QString &name);

    const std::atomic<int> *stop;
    quint64 searchedIco = 0;
    QString searchedName;
    bool found = false;
    int error = 0; // the status of an answer, -1 without any, -2 when it can't be read
    QString errorText;
};
