#include "server/update/samples.h"

#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/job.h"
#include "foundation/unpack.h"
#include "platform/platform.h"
#include "pricedata/cache.h"
#include "server/programserver.h"
#include "server/update/programupdate.h"

#include <QDir>

const SampleArchive sampleValuations = {
    .caption = "Stáhnout ukázková ocenění",
    .question = "Stáhnout ukázková ocenění ?\r\n\r\nStáhne ukázková ocenění jako výukový materiál pro nové uživatele "
                "programu\r\n\r\nOcenění budou dostupná ve skupině TEST rok 2024.",
    .jobTitle = "Stahování ukázkových ocenění",
    .file = "DATA.zip",
    .folder = &Folders::data,
};
const SampleArchive samplePrices = {
    .caption = "Stáhnout ukázkové cenové údaje",
    .question = "Stáhnout ukázkové cenové údaje ?\r\n\r\nStáhne zpracované ukázkové cenové údaje z KN.\r\n\r\nJde o "
                "anonymizovaná data z Prachatic 2020/9-12.\r\n\r\nTato data jsou volně dostupná v rámci testovacího "
                "prostředí WSDP.\r\n\r\nS ukázkovými daty si lze volně vyzkoušet práci s cenovými údaji v programu "
                "MerixCORE.",
    .jobTitle = "Stahování ukázkových cenových údajů",
    .file = "CENY_ZP_TEST.zip",
    .folder = &Folders::kn,
    .hasPrices = true,
};
const SampleArchive chosenPrices = {
    .caption = "Stáhnout vybrané cenové údaje",
    .question =
        "Stáhnout vybrané cenové údaje ?\r\n\r\nStáhne zpracované vybrané cenové údaje z KN.\r\n\r\nDATA JSOU "
        "ZABEZPEČENA HESLEM NUTNÝM PRO STAŽENÍ TÉTO DATOVÉ SADY.\r\n\r\nPOKUD VÁM NEBYLO TOTO HESLO POSKYTNUTO, "
        "TAK NA STAŽENÍ DAT NEMÁTE PRÁVO.",
    .jobTitle = "Stahování vybraných cenových údajů",
    .file = "CENY_ZP_PROTECT.zip",
    .folder = &Folders::kn,
    .hasPassword = true,
    .hasPrices = true,
};

namespace {

// The valuations of an archive that are new here. One that is there stays whole: its samples may have been worked on, and
// what was deleted in it must not come back. So half a one must never pass for one that is there.
class NewValuations {
public:
    // Where an entry is unpacked; empty when it isn't.
    QString placeOf(const QString &name)
    {
        // A valuation lies in a group and a year. What lies above counts for itself.
        const QString valuation = QDir::cleanPath(name).section('/', 0, 2);
        const auto [known, isFirst] = places.try_emplace(valuation.toLower());
        if (isFirst && !FileExists(pathOf(valuation)))
            known->second = placeOfNew(valuation);
        const QString &place = known->second.unfinished;
        return place.isEmpty() ? QString() : place + name.mid(valuation.size());
    }
    // Gives them their names, or the system's error code.
    int finish() const
    {
        for (const auto &[key, place] : places)
            if (!place.name.isEmpty()) {
                const QString unfinished = pathOf(place.unfinished);
                if (const int code = replaceFile(unfinished, QFileInfo(unfinished).path() + '/' + place.name))
                    return code;
            }
        return 0;
    }
    void remove() const
    {
        for (const auto &[key, place] : places)
            if (!place.name.isEmpty())
                QDir(pathOf(place.unfinished)).removeRecursively();
    }

private:
    struct Place {
        QString unfinished; // below the data folder
        QString name;       // of a valuation once it is complete
    };

    static QString pathOf(const QString &name) { return existingPath(folders().data + '/' + name); }
    static Place placeOfNew(const QString &name)
    {
        if (name.count('/') < 2)
            return {name, {}};
        return {name.section('/', 0, 1) + '/' + ExtractFileName(unfinishedPath(name)), name.section('/', 2)};
    }

    std::map<QString, Place> places; // by the names in lower case
};

// Samples are anonymous or a choice. They replace no sales that the user has bought, and don't repeat them.
bool hasSales(const QString &name, CacheListing &cache)
{
    if (FileExists(folders().kn + '/' + name))
        return true;
    const auto months = monthsOfArchive("CENY-" + ExtractFileName(name)); // processed, they keep their archive's name
    if (!months)
        return false;
    constexpr quint32 december = 12;
    for (quint32 month = months->firstMonth; month <= std::min(months->lastMonth, december); ++month)
        if (!cache.FindCenoveUdajeFile(months->KU, months->year, month).isEmpty())
            return true;
    return false;
}

class SampleJob {
public:
    SampleJob(const SampleArchive &samples, Progress2 &job)
        : samples(samples)
        , job(job)
    {
    }
    ~SampleJob()
    {
        if (!path.isEmpty())
            QFile::remove(path);
    }

    bool run(const std::optional<QString> &password)
    {
        return isUsable(password) && download() && unpack(password.value_or(QString()));
    }

private:
    bool fail(const QString &logLines)
    {
        job.AppendProblem(logLines + "\r\n");
        return false;
    }

    bool isUsable(const std::optional<QString> &password)
    {
        constexpr qsizetype length = 16;
        if (!samples.hasPassword)
            return true;
        if (!password)
            return fail("CHYBA - Nezadané heslo");
        return password->size() == length || fail("CHYBA - špatné heslo");
    }

    bool download()
    {
        job.AppendLog("Stahuji data ...\r\n");
        QString error;
        CreateFolderPath(folders().temp);
        const int answer = DownloadServerFile(samples.file, folders().temp, path, followTransfer(job), &error);
        return answer == Downloaded || fail(QString("Chyba stahování (%1)\r\n%2").arg(answer).arg(error));
    }

    bool unpack(const QString &password)
    {
        job.setBusy(1, true);
        job.AppendLog("Rozbaluji data na disk ...\r\n");
        ZipReader archive;
        if (!archive.open(path))
            return fail("Nelze otevřít zip soubor.");
        archive.setPassword(password);

        int kept = 0;
        NewValuations valuations;
        CacheListing sales;
        const auto nameOfNew = [&](const QString &name) {
            const QString place = !samples.hasPrices ? valuations.placeOf(name) : hasSales(name, sales) ? "" : name;
            kept += place.isEmpty() && !name.endsWith('/') ? 1 : 0;
            return place;
        };
        QString error;
        const auto files = unpackInto(folders().*samples.folder, archive, &error, nameOfNew);
        const int code = files ? valuations.finish() : 0;
        if (code)
            error = platform::errorText(code);
        if (!files || code) {
            valuations.remove();
            return fail("Chyba při rozbalování zipu.\r\n" + error);
        }
        job.AppendLog(QString("Uloženo celkem %1 souborů.\r\n").arg(*files));
        if (kept > 0)
            job.AppendLog(QString("Beze změny zůstalo souborů, které už máte: %1\r\n").arg(kept));
        if (samples.hasPrices)
            writeAllCountFiles();
        return true;
    }

    const SampleArchive &samples;
    Progress2 &job;
    QString path; // of the downloaded archive
};

} // namespace

void fetchSamples(const SampleArchive &samples, const std::optional<QString> &password, Progress2 &job)
{
    const bool isDone = SampleJob(samples, job).run(password);
    job.result = isDone ? 0 : 1;
    job.setBusy(1, false);
    job.ShowDone(isDone ? "HOTOVO" : "HOTOVO - CHYBA !");
}
