#include "toolkit/frame/systeminfo.h"

#include <gmock/gmock.h>

TEST(SystemInfo, TellsWhatFallsShort)
{
    const SystemInfo good{.computer = {.cores = 4, .threads = 4, .memoryGb = 8, .officeSuite = "LibreOffice 7"},
                          .monitors = {{{1366, 768}}, {{1920, 1200}}}};
    EXPECT_EQ(evaluateSystem(good).text, "");

    struct Case {
        std::function<void(SystemInfo &)> spoil;
        int errors, warnings;
    };
    const Case cases[] = {
        {[](SystemInfo &info) { info.computer.cores = 2; }, 0, 1},
        {[](SystemInfo &info) { info.computer.memoryGb = 7; }, 0, 1},
        {[](SystemInfo &info) { info.computer.memoryGb = 3; }, 1, 0},
        {[](SystemInfo &info) { info.monitors.removeLast(); }, 0, 1},
        {[](SystemInfo &info) { info.computer.officeSuite.clear(); }, 1, 0},
    };
    for (const Case &each : cases) {
        SystemInfo info = good;
        each.spoil(info);
        const SystemFindings findings = evaluateSystem(info);
        EXPECT_EQ(std::pair(findings.errors, findings.warnings), std::pair(each.errors, each.warnings))
            << findings.text.toStdString();
    }
}
