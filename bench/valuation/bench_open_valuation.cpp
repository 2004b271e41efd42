// A large valuation: 200 ownership sheets with 10,000 parcels, and how long the user waits until it is open. Once
// without the territorial register, and once with a large area of it on the disk, which holds every one of the parcels.
#include "cadastre/territory/ruianmanager.h"
#include "foundation/folders.h"
#include "support/ruian_world.h"
#include "valuation/open/openvaluation.h"

#include <QCoreApplication>
#include <QFile>
#include <QTemporaryDir>

#include <benchmark/benchmark.h>

namespace {

constexpr int sheetCount = 200, parcelsOfSheet = 50;
constexpr quint32 territory = 612952; // of the farm

// A farm's sheet with its legal relations and the first so many of its parcels; each gets a number and ids of its own.
class SheetFiles {
public:
    SheetFiles()
    {
        QFile file(SAMPLES_DIR "/farm.xml");
        if (!file.open(QIODevice::ReadOnly))
            qFatal("no sample");
        text = file.readAll();
        const QByteArray end = "</PARCELA>";
        qsizetype last = 0;
        for (int parcel = 0; parcel < parcelsOfSheet; ++parcel)
            last = text.indexOf(end, last) + end.size();
        text.remove(last, text.indexOf("</POZEMKY>") - last);
    }
    void write(int number, const QString &path) const
    {
        const QByteArray digits = QByteArray::number(number).rightJustified(3, '0');
        QByteArray sheet = text;
        sheet.replace("<CISLO_LV>48<", "<CISLO_LV>" + digits + '<');
        for (const char *end : {"</ID>", "</id>", "</HJPV_ID>", "</TEL_ID>", "</tel_id>"})
            sheet.replace(QByteArray("707") + end, digits + end);
        QFile file(path);
        if (!file.open(QIODevice::WriteOnly) || file.write(sheet) != sheet.size())
            qFatal("a sheet can't be written");
    }

private:
    QByteArray text;
};

// An area of 20,000 parcels and 8,000 buildings, among which those of the sheets are strewn.
void writeRegister(const QString &folder, const LoadedSheets &sheets)
{
    constexpr int number = territory - RuianWorld::firstCode;
    const RuianWorld world{.areas = number + 1, .parcelRows = 142, .buildings = 8000, .packed = true};
    CUZK_RUIAN_Manager_KU area = world.records(number);
    constexpr std::size_t stride = 7919; // a prime, so no record is taken twice
    std::size_t parcels = 0, buildings = 0;
    for (const auto &sheet : sheets.items)
        for (const KN_Parcela_Ex &parcel : sheet->Parcely) {
            CUZK_RUIAN_Parcela &registered = area.parcely[parcels++ * stride % area.parcely.size()];
            registered.Id = parcel.IdKN;
            registered.VYM = parcel.VYMERA_PARCELY;
            registered.DRUPOZ = parcel.DRUPOZ_KOD;
            registered.ZPVYPA = parcel.ZPVYPA_KOD;
            if (parcel.SOUCASTI_STAVBA.exists())
                area.stavby[buildings++ * stride % area.stavby.size()].IsKnId = parcel.SOUCASTI_STAVBA.IdKN;
        }
    world.writeArea(folder, area);
}

std::ptrdiff_t parcelsInRegister(const LoadedSheets &sheets)
{
    std::ptrdiff_t count = 0;
    for (const auto &sheet : sheets.items)
        count += std::ranges::count(sheet->Parcely, RuianMatch::Complete, &KN_Parcela_Ex::ruianMatch);
    return count;
}

void openValuation(benchmark::State &state)
{
    static int count = 1;
    static char name[] = "bench_open_valuation", *arguments[] = {name, nullptr};
    const QCoreApplication application(count, arguments);
    const QTemporaryDir place;
    folders().data = place.path() + "/DATA";
    folders().temp = place.path() + "/temp";
    const QString cache = place.path() + "/register";
    g_RuianManager.setup(cache, {});
    PosudekBase identity;
    identity.nazev = "Pozemková držba";
    PosudekData valuation;
    if (!valuation.Create(identity, "OCENENI"))
        qFatal("the valuation can't be created");

    const SheetFiles files;
    std::vector<PosudekData::NewFile> sheets;
    for (int number = 1; number <= sheetCount; ++number) {
        sheets.push_back({place.path() + QString("/LV-%1.xml").arg(number)});
        files.write(number, sheets.back().path);
    }
    valuation.AddLVFiles(PosudekLVitem::Sheet, sheets);
    valuation.Save();
    valuation.Close();
    valuation.Open(identity, "OCENENI"); // for the first time: everything is valued from now on
    valuation.Save();
    const bool withRegister = state.range(0);
    if (withRegister)
        writeRegister(cache, *valuation.sheets);

    for (auto _ : state) {
        state.PauseTiming();
        valuation.Close();
        state.ResumeTiming();
        valuation.Open(identity, "OCENENI");
    }
    const SubjectCounts counts = valuation.sheets->CountSubjectItems(*valuation.sheets->items.back());
    if (valuation.sheets->items.size() != sheetCount || counts.parcels != parcelsOfSheet)
        state.SkipWithError("not all sheets were loaded");
    if (withRegister && parcelsInRegister(*valuation.sheets) != sheetCount * parcelsOfSheet)
        state.SkipWithError("not all parcels were found in the register");
    valuation.Close();
}
BENCHMARK(openValuation)->ArgName("register")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
