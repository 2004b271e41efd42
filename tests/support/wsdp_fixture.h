// For tests of the cadastre's web services: the office, empty folders and settings, and nobody logged in.
#pragma once

#include "foundation/folders.h"
#include "support/wsdp_server.h"
#include "wsdp/login.h"
#include "wsdp/orderlists.h"

#include <QTemporaryDir>

class WsdpFixture {
public:
    // Two of the office's sheets.
    static inline const WSDP_LV_Item house{.KU_Kod = 781118, .LV_Cislo = 212}, farm{.KU_Kod = 612952, .LV_Cislo = 48};
    static constexpr quint64 houseId = 300100707;

    WsdpFixture();
    ~WsdpFixture();

    // As "kancelar", or with a free account as "urad"; its order lists are empty the first time.
    void logIn(WsdpAccount::Kind kind = WsdpAccount::Paying);
    // The files below the KN folder that have an extension: "LV/LV_781118_212_5000000001.xml".
    QStringList savedFiles() const;

    WsdpServer office;
    const QTemporaryDir root;

private:
    const Folders before = folders();
    QSet<WsdpOrderLists *> usedLists;
};
