// Runs the benchmarks of a program in the project's folder, wherever it was started.
#include <QCoreApplication>
#include <QDir>

#include <benchmark/benchmark.h>

int main(int count, char **arguments)
{
    benchmark::Initialize(&count, arguments);
    if (benchmark::ReportUnrecognizedArguments(count, arguments))
        return 1;
    QDir::setCurrent(PROJECT_FOLDER);
    benchmark::RunSpecifiedBenchmarks();
    delete QCoreApplication::instance(); // before all static data, as in the program; Qt crashes otherwise
}
