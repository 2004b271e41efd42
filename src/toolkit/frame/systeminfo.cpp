#include "toolkit/frame/systeminfo.h"

#include <QCoreApplication>
#include <QGuiApplication>
#include <QScreen>

SystemInfo SystemInfo::current()
{
    SystemInfo info;
    info.computer = platform::computerInfo();
    const auto screens = QGuiApplication::screens();
    for (const QScreen *screen : screens.first(std::min<qsizetype>(3, screens.size()))) {
        const double ratio = screen->devicePixelRatio();
        info.monitors += {screen->size() * ratio, qRound(screen->logicalDotsPerInch() * ratio),
                          screen == QGuiApplication::primaryScreen()};
    }
    return info;
}

static QString describeMonitors(const QList<SystemInfo::Monitor> &monitors)
{
    QStringList lines;
    for (const auto &monitor : monitors)
        lines += QString("%1 x %2   %3 DPI  %4")
                     .arg(monitor.size.width())
                     .arg(monitor.size.height())
                     .arg(monitor.dpi)
                     .arg(monitor.primary ? "hlavní" : "");
    return lines.join("\r\n");
}

QString FormatComputerInfo(const SystemInfo &info, bool withProgramVersion)
{
    const platform::ComputerInfo &computer = info.computer;
    const QString &office = computer.officeSuite;
    QString text = "Název počítače / uživatel:\r\n" + computer.computer + "  (" + computer.user + ")\r\n\r\n";
    text += "Operační systém:\r\n" + computer.system + "\r\n\r\n";
    text += QString("CPU:\r\n%1C/%2T  ").arg(computer.cores).arg(computer.threads) + computer.processor + "\r\n\r\n";
    text += QString("RAM:    %1 GB\r\n\r\n").arg(computer.memoryGb);
    text += "Monitory:\r\n" + describeMonitors(info.monitors) + "\r\n\r\n";
    text += "Kancelářský balík:\r\n" + (office.isEmpty() ? "LibreOffice nenalezen" : office) + "\r\n\r\n";
    if (withProgramVersion)
        text += "MerixCORE  " + QCoreApplication::applicationVersion();
    return text;
}

SystemFindings evaluateSystem(const SystemInfo &info)
{
    SystemFindings findings;
    const auto error = [&](const char *text) {
        ++findings.errors;
        findings.text += text;
    };
    const auto warning = [&](const char *text) {
        ++findings.warnings;
        findings.text += text;
    };
    if (info.computer.cores < 4)
        warning("CPU:  doporučeno je nejméně 4 jádrové CPU. (varování)\r\n"
                "Odezva programu v náročnějších operacích bude pomalejší.\r\n\r\n");
    if (info.computer.memoryGb < 4)
        error("RAM:  nedostatečná velikost RAM ! (chyba)\r\n\r\n");
    else if (info.computer.memoryGb <= 7)
        warning("RAM:  nedostatečná velikost RAM ! (varování)\r\n"
                "Při větších posudcích může program selhat na nedostatek RAM.\r\n\r\n");
    const auto suffices = [](const SystemInfo::Monitor &monitor) {
        return monitor.size.width() >= 1920 && monitor.size.height() >= 1080;
    };
    if (std::none_of(info.monitors.begin(), info.monitors.end(), suffices))
        warning("Monitor:  Nízké rozlišení monitoru (varování)\r\n"
                "Program bude velmi nepohodlný až nepoužitelný na ovládání.\r\n\r\n");
    if (info.computer.officeSuite.isEmpty())
        error("LibreOffice:  nenalezen ! (chyba)\r\n\r\n");
    return findings;
}
