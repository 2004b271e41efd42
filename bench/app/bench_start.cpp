// The start of the whole program: how long the user waits for a main window that he can use, while the outlines of the
// whole country are loaded in the background; when they are there, and the memory that the program then takes.
#include "app/config.h"
#include "app/window/application.h"
#include "cadastre/territory/ruianmanager.h"
#include "platform/platform.h"
#include "support/ruian_world.h"
#include "views/shell/shell.h"

#include <benchmark/benchmark.h>

#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>
#include <QTimer>

#include <chrono>
#include <cstdio>

namespace {

// Tells the program that is started here where its data lie, and that it is only measured.
constexpr const char *folderVariable = "MERIX_BENCH_FOLDER";

constexpr int areasOfCountry = 13074;

double usedMegabytes()
{
    QFile status("/proc/self/status");
    if (!status.open(QIODevice::ReadOnly))
        return 0;
    for (const QByteArray &line : status.readAll().split('\n'))
        if (line.startsWith("VmRSS:"))
            return line.mid(6).chopped(3).trimmed().toDouble() / 1024;
    return 0;
}

// The program as it is, except that it tells when its window is ready, then when the outlines are, and ends there.
int runMeasured(int argc, char **argv)
{
    platform::setProgramFolder(qEnvironmentVariable(folderVariable));
    const auto tellWhenReady = [] {
        QTimer::singleShot(0, [] {
            QCoreApplication::processEvents(); // what is still to be drawn
            std::puts("window");
            std::fflush(stdout);
            if (g_RuianManager.waitForAreas(0) && g_RuianManager.areas().list().size() == areasOfCountry)
                std::printf("%.1f\n", usedMegabytes());
            std::fflush(stdout);
            std::_Exit(0);
        });
    };
    return runApplication(argc, argv,
                          [&](Shell &shell) { shell.steps.startingWork.add(1'000'000, "ready", tellWhenReady); });
}

// The program's folders, as somebody has chosen them before.
void configure(const QString &folder)
{
    platform::setProgramFolder(folder);
    Master_Cfg master;
    master.cfgChoice = master.dataChoice = master.knChoice = ProgramFolder;
    master.Save(folder + "/CFG/Config_Master.xml");
    User_Cfg().Save(folder + "/CFG/Config_User.xml");
    QDir().mkpath(folder + "/_RUIAN_CACHE");
    RuianWorld{.areas = areasOfCountry, .packed = true}.writeIndex(folder + "/_RUIAN_CACHE");
}

// Empty when the program has ended without one.
QByteArray nextLine(QProcess &program)
{
    while (!program.canReadLine())
        if (!program.waitForReadyRead())
            return {};
    return program.readLine().trimmed();
}

void startProgram(benchmark::State &state)
{
    const QTemporaryDir folder;
    configure(folder.path());
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert(folderVariable, folder.path());
    for (const char *place : {"XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_RUNTIME_DIR"})
        environment.insert(place, folder.path());
    if (!environment.contains("DISPLAY") && !environment.contains("WAYLAND_DISPLAY"))
        environment.insert("QT_QPA_PLATFORM", "offscreen");

    double megabytes = 0, outlineSeconds = 0;
    for (auto _ : state) {
        QProcess program;
        program.setProcessEnvironment(environment);
        const auto begin = std::chrono::steady_clock::now();
        const auto seconds = [begin] {
            return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
        };
        program.start(QFile::symLinkTarget("/proc/self/exe"), {});
        const bool hasWindow = nextLine(program) == "window";
        state.SetIterationTime(seconds());
        megabytes = nextLine(program).toDouble();
        outlineSeconds += seconds();
        program.waitForFinished();
        if (!hasWindow || megabytes == 0) {
            state.SkipWithError("the program did not start, or has no outlines");
            break;
        }
    }
    state.counters["MB"] = megabytes;
    state.counters["outlines ms"] = benchmark::Counter(outlineSeconds * 1000, benchmark::Counter::kAvgIterations);
}
BENCHMARK(startProgram)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(20);

} // namespace

int main(int argc, char **argv)
{
    if (qEnvironmentVariableIsSet(folderVariable))
        return runMeasured(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
