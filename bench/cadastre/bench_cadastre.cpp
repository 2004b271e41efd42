// A thousand ownership sheets of the usual size (35 kB): how long the XML parser takes, and how long with all records.
#include "cadastre/officefiles.h"

#include <QFile>

#include <benchmark/benchmark.h>

static QByteArray usualExtract()
{
    QFile file(SAMPLES_DIR "/house_with_garden.xml");
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

template <class Read> static void thousandExtracts(benchmark::State &state, Read read)
{
    const QByteArray bytes = usualExtract();
    if (bytes.isEmpty())
        state.SkipWithError("the sample file is missing");
    for (auto _ : state)
        for (int i = 0; i < 1000; ++i) {
            XmlDocument document;
            document.parse(bytes);
            read(document.root());
        }
}

static void parseOnly(benchmark::State &state)
{
    thousandExtracts(state, [](XmlNode root) { benchmark::DoNotOptimize(root.tag()); });
}
BENCHMARK(parseOnly)->Unit(benchmark::kMillisecond);

static void readExtracts(benchmark::State &state)
{
    thousandExtracts(state, [](XmlNode root) {
        KN_LV_Ex sheet;
        readExtract(root, sheet);
        benchmark::DoNotOptimize(sheet);
    });
}
BENCHMARK(readExtracts)->Unit(benchmark::kMillisecond);
