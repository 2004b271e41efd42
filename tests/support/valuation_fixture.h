// An open valuation in a folder of its own, with ownership sheets of tests/samples.
#pragma once

#include "foundation/folders.h"
#include "support/test_user.h"
#include "valuation/identity.h"
#include "valuation/open/loadjob.h"

#include <QDir>
#include <QTemporaryDir>

#include <gmock/gmock.h>

class ValuationFixture : public testing::Test {
protected:
    ValuationFixture()
    {
        qputenv("XDG_DATA_HOME", (place.path() + "/home").toLocal8Bit());
        folders().data = place.path() + "/DATA";
        folders().temp = place.path() + "/temp";
        QDir().mkpath(folders().data + "/OCENENI");
        identity.rok = 2026;
        identity.nazev = "Dům";
        EXPECT_TRUE(g_Posudek.Create(identity, "OCENENI"));
    }
    ~ValuationFixture() override
    {
        g_Posudek.Close();
        folders() = {};
        qunsetenv("XDG_DATA_HOME");
    }

    // The sheet of that file.
    LV_Item &load(const char *name)
    {
        g_Posudek.AddLVFiles(PosudekLVitem::Sheet, {{QString(SAMPLES_DIR) + '/' + name}});
        StartLoad(g_Posudek);
        for (const auto &sheet : g_Posudek.sheets->items)
            if (sheet->fileName == name)
                return *sheet;
        throw std::runtime_error(name);
    }

    QTemporaryDir place;
    TestUser user;
    PosudekBase identity;
};
