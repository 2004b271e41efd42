// Writes the parts of a large valuation and reads them back.
#include "foundation/changedfiles.h"
#include "valuation/comparables.h"
#include "valuation/head.h"
#include "valuation/methodology.h"
#include "valuation/risks.h"
#include "valuation/sheets.h"
#include "valuation/sources.h"

#include <QTemporaryDir>

#include <benchmark/benchmark.h>

namespace {

const QString sentence = "Věcné břemeno chůze a jízdy ve prospěch vlastníka sousední parcely bez vlivu na cenu. ";

struct Valuation {
    PosudekHead head;
    PosudekMetodika methodology;
    PosudekLV sheets;
    Podklady sources;
    Rizika risks;
    std::vector<PorovnavaciDB> comparables;
};

Valuation largeValuation()
{
    Valuation valuation;
    valuation.head.nazev = "Zemědělský areál Lhota";
    for (quint32 number = 1; number <= 50; ++number) {
        PosudekLVitem &sheet = valuation.sheets.LV.emplace_back();
        sheet.KU = 600000;
        sheet.LV = number;
        sheet.LV_FNAME = QString("LV-%1_[600000].xml").arg(number);
        for (quint64 id = 0; id < 10; ++id)
            sheet.NEM_LIST.push_back(3000000000 + number * 100 + id);
        PodkladyLV1 &extract = valuation.sources.LVSeznam.emplace_back();
        extract.CISLO_TEL = number;
        extract.filename = QString("LV-%1_[600000].pdf").arg(number);
    }
    for (quint64 id = 0; id < 200; ++id) {
        ListinyLV1 &deed = valuation.sources.ListinySeznam.emplace_back();
        deed.ID = 5000000000 + id;
        deed.Rizeni = QString("V-%1/2024-701").arg(id);
        deed.Nazev = sentence;
    }
    for (quint64 id = 0; id < 500; ++id) {
        Rizika_LVC &risk = valuation.risks.rizika_LVC.emplace_back();
        risk.rizeni = QString("V-%1/2024-701").arg(id);
        risk.ID.resize(2);
        risk.r_text = sentence.repeated(3);
    }
    for (int number = 0; number < 300; ++number) {
        PorovnavaciDB &comparable = valuation.comparables.emplace_back();
        comparable.ID = QUuid::createUuidV5(QUuid(), QString::number(number));
        comparable.nazev = "Prodej rodinného domu 120 m², pozemek 640 m²";
        comparable.popis = sentence.repeated(15);
        comparable.cena = 5490000;
        comparable.POS_lat = 49.1951;
        comparable.POS_lon = 16.6068;
    }
    return valuation;
}

// Visits every part with the path of its file.
template <class Visitor> void eachPart(Valuation &valuation, const QString &folder, Visitor visit)
{
    visit(valuation.head, folder + "/1.xml");
    visit(valuation.methodology, folder + "/Metodika.xml");
    visit(valuation.sheets, folder + "/LV_list.xml");
    visit(valuation.sources, folder + "/Podklady.xml");
    visit(valuation.risks, folder + "/Rizika.xml");
    for (PorovnavaciDB &comparable : valuation.comparables)
        visit(comparable, folder + "/DB_" + comparable.ID.toString(QUuid::WithoutBraces) + ".xml");
}

// The work on the records alone.
void writeAndReadText(benchmark::State &state)
{
    Valuation valuation = largeValuation();
    for (auto _ : state)
        eachPart(valuation, {}, [&](auto &part, const QString &) {
            XmlDocument written, read;
            WriteXml(part, written.createRoot("Valuation"));
            if (!read.parse(written.toBytes()))
                state.SkipWithError("a part could not be read");
            Reset(part);
            ReadXml(part, read.root());
        });
}
BENCHMARK(writeAndReadText)->Unit(benchmark::kMillisecond);

// With the disk, which confirms every file.
void writeAndReadFiles(benchmark::State &state)
{
    QTemporaryDir folder;
    Valuation valuation = largeValuation();
    for (auto _ : state) {
        ChangedFiles files;
        eachPart(valuation, folder.path(), [&](auto &part, const QString &path) {
            part.changed = true;
            files.add(part, path);
        });
        if (!files.save())
            state.SkipWithError("a part could not be written");
        eachPart(valuation, folder.path(), [](auto &part, const QString &path) { loadOwnFile(part, path); });
    }
}
BENCHMARK(writeAndReadFiles)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
