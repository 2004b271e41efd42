// Kills a program while it saves, again and again, and counts what was reported as saved and is missing afterwards:
//
//     build/develop/bench/bench_kills [kills] [kind of write ...]
//
// Each round is a program of its own, this one with another command line. It opens the valuation as after a crash, looks
// for all that earlier rounds have reported, and goes on writing until it is killed at a random moment; every fourth is
// killed while it opens the valuation. A kind of write is one entry of kinds(): a writer and a check. All of it happens in the
// system's temporary folder, so with TMPDIR=/mnt/share it tries a share.
#include "chapters/photoalbum.h"
#include "datacard/card.h"
#include "datacard/store/cardstore.h"
#include "datacard/store/cardwiring.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/job.h"
#include "foundation/net/http.h"
#include "foundation/user.h"
#include "foundation/zip.h"
#include "platform/platform.h"
#include "server/valuationarchive.h"
#include "support/wsdp_server.h"
#include "valuation/conclusion.h"
#include "valuation/head.h"
#include "valuation/noise.h"
#include "valuation/open/loadjob.h"
#include "valuation/open/valuationlist.h"
#include "wsdp/login.h"
#include "wsdp/ordering.h"
#include "wsdp/orderlists.h"
#include "wsdp/reportlist.h"

#include <QBuffer>
#include <QCoreApplication>
#include <QDir>
#include <QImage>
#include <QProcess>
#include <QRandomGenerator>
#include <QTemporaryDir>
#include <QThread>

#include <cstdio>
#include <mutex>
#include <thread>

namespace {

// Writes are numbered from 1 on. Both functions work on the open valuation.
struct Kind {
    const char *name;
    // Returns when the user takes the write for done; false when it failed.
    std::function<bool(int number)> write;
    // What of the writes up to that number is lost or damaged, empty when all is there. The next one may be there, too.
    std::function<QString(int done)> missing;
};

constexpr const char *group = "OCENENI";
constexpr int lookBack = 30; // a longer search would leave no time to write

QString place; // of the round's files

QByteArray contentOf(const QString &path)
{
    QByteArray bytes;
    ReadFileBytes(path, bytes);
    return bytes;
}

// A text that tells its number, and whether it is whole.
QString numbered(int number)
{
    return QString("%1 ").arg(number) + QString(800, 'x') + QString(" %1").arg(number);
}

QString judge(const QString &what, const QString &text, int done)
{
    const int found = text.section(' ', 0, 0).toInt();
    return (done == 0 && text.isEmpty()) || (found >= done && text == numbered(found))
               ? QString()
               : QString("%1 has number %2").arg(what).arg(found);
}

// A new file that is to be taken into the valuation.
QString arriving(const QString &name, const QByteArray &content)
{
    const QString path = place + "/arriving/" + name;
    QDir().mkpath(place + "/arriving");
    QFile file(path);
    if (!file.open(QIODevice::WriteOnly) || file.write(content) != content.size())
        throw std::runtime_error(qPrintable(path));
    return path;
}

// ---- parts and cards

bool writeParts(int number)
{
    g_Posudek.zaver->komentar = g_Posudek.hluk->Prohlidka = numbered(number);
    g_Posudek.zaver->changed = g_Posudek.hluk->changed = true;
    return g_Posudek.Keep(OnFailure::Tell);
}

QString missingParts(int done)
{
    return judge("the conclusion", g_Posudek.zaver->komentar, done)
           + judge("the noise", g_Posudek.hluk->Prohlidka, done);
}

bool writeCards(int number)
{
    for (DKartaStavba &card : g_DKarty.list<DKartaStavba>(false)) {
        card.Popis = numbered(number);
        card.changed = true;
    }
    return g_Posudek.Save();
}

QString missingCards(int done)
{
    QString missing;
    int count = 0;
    for (const DKartaStavba &card : g_DKarty.list<DKartaStavba>(false)) {
        missing += judge("a card", card.Popis, done);
        ++count;
    }
    return count ? missing : "all cards";
}

// ---- photographs

QByteArray photo(int number)
{
    static const QByteArray jpeg = [] {
        QImage picture(400, 300, QImage::Format_RGB32);
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x)
                picture.setPixel(x, y, qRgb(x, y, x * y));
        QBuffer bytes;
        picture.save(&bytes, "JPEG");
        return bytes.data();
    }();
    // Told by a comment behind the picture's first mark.
    const QByteArray note = QByteArray::number(number).rightJustified(8, '0');
    return QByteArray(jpeg).insert(2, QByteArray("\xFF\xFE\0\x0A", 4) + note);
}

constexpr int perList = 4;

std::shared_ptr<PhotoAlbum> albumOf(int number)
{
    return PhotoAlbum::open(PhotoPlace::property(g_Posudek.folders.foto, quint64(1000 + number)));
}

bool writePhotos(int number)
{
    if (albumOf(number)->count()) // saved just before the last kill
        return true;
    QStringList files;
    for (int index = 0; index < perList; ++index)
        files += arriving(QString("foto_%1_%2.jpg").arg(number).arg(index), photo(number));
    albumOf(number)->insertFiles(files);
    for (const QString &file : files)
        QFile::remove(file);
    return albumOf(number)->count() == perList;
}

QString missingPhotos(int done)
{
    for (int number = std::max(1, done - lookBack); number <= done; ++number) {
        const auto album = albumOf(number);
        if (album->count() != perList)
            return QString("%1 of %2 photographs of list %3").arg(perList - album->count()).arg(perList).arg(number);
        for (int index = 0; index < perList; ++index)
            if (contentOf(album->place.archive() + '/' + album->photo(index).arch_fname) != photo(number)
                || QImage(album->picturePath(index)).isNull())
                return QString("the files of photograph %1 in list %2").arg(index + 1).arg(number);
    }
    return {};
}

// ---- ownership sheets, each replaced by a newer extract; every other time by a file of the same name

bool writeSheet(int number)
{
    const QString name = QString("list_%1").arg(number / 2);
    const QByteArray mark = QByteArray("<!-- ") + QByteArray::number(number) + " -->";
    const QString file = arriving(name + ".xml", contentOf(SAMPLES_DIR "/house_with_garden.xml") + mark);
    arriving(name + ".pdf", "%PDF " + QByteArray::number(number));
    const LV_Item &sheet = *g_Posudek.sheets->items.at(0);
    g_Posudek.AddLVFiles(PosudekLVitem::Sheet, {{file, sheet.key()}});
    StartLoad(g_Posudek);
    QDir(place + "/arriving").removeRecursively();
    return g_Posudek.Save();
}

QString missingSheet(int done)
{
    const auto &items = g_Posudek.sheets->items;
    if (items.size() != 1 || items.front()->Parcely.empty())
        return QString("%1 sheets are there").arg(items.size());
    const QString path = g_Posudek.folders.lv + '/' + items.front()->fileName, pdf = pdfCompanion(path);
    const auto numberIn = [](const QString &file, const char *before) {
        return QString::fromUtf8(contentOf(file)).section(before, -1).section(' ', 0, 0).toInt();
    };
    const int found = numberIn(path, "<!-- ");
    if (found < done)
        return QString("the sheet has number %1").arg(found);
    // Of one that wasn't reported yet, the document may not have come.
    const bool hasPdf = found && QFile::exists(pdf), needsPdf = found && found == done;
    return hasPdf ? (numberIn(pdf, "%PDF ") == found ? "" : "the document of the sheet")
                  : (needsPdf ? "the sheet's document" : "");
}

// ---- a second sheet, which comes and goes in turn

const LV_Item *secondSheet()
{
    const auto &items = g_Posudek.sheets->items;
    const auto isFarm = [](const auto &sheet) { return sheet->fileName == "farm.xml"; };
    const auto farm = std::ranges::find_if(items, isFarm);
    return farm == items.end() ? nullptr : farm->get();
}

bool writeRemoval(int number)
{
    const bool comes = number % 2;
    if (const LV_Item *sheet = secondSheet(); sheet && !comes) {
        g_Posudek.RemoveLV(*sheet);
    } else if (!sheet && comes) { // otherwise done just before the last kill
        g_Posudek.AddLVFiles(PosudekLVitem::Sheet, {{SAMPLES_DIR "/farm.xml"}});
        StartLoad(g_Posudek);
        return secondSheet() && g_Posudek.Save();
    }
    return !secondSheet() || comes;
}

QString missingRemoval(int)
{
    const auto &sheets = *g_Posudek.sheets;
    const bool isSecondThere = secondSheet();
    if (sheets.list.LV.size() != sheets.items.size() || sheets.items.size() != 1u + isSecondThere)
        return QString("%1 sheets of %2 are there").arg(sheets.items.size()).arg(sheets.list.LV.size());
    return {};
}

// ---- whole valuations, copied and moved; and their archives

QStringList filesOf(const QString &folder)
{
    QStringList files;
    WalkFolder(folder, Walk::FilesDeep, "*.*", [&](const QString &name, const QString &below) {
        if (name != "lock.txt" && !name.startsWith('~') && name != ExtractFileName(folder).section('_', 0, 0) + ".xml")
            files += below + '/' + name;
    });
    return files;
}

PosudekBase copyNumbered(int number)
{
    PosudekBase copy = *g_Posudek.head;
    copy.cislo1 = quint32(number);
    return copy;
}

bool writeValuation(int number)
{
    PosudekBase copy = copyNumbered(number), moved = copy;
    if (!copyValuation(*g_Posudek.head, group, copy, "TEST"))
        return false;
    moved = copy;
    moved.cislo2 = 1;
    return moveValuation(copy, "TEST", moved, "TEST");
}

QString missingValuations(int done)
{
    const QStringList expected = filesOf(g_Posudek.folders.root);
    PosudkyList list{.year = g_Posudek.head->rok, .group = "TEST"};
    list.LoadPosudkyList();
    QString missing;
    bool isThere = done == 0;
    for (const PosudekHead &head : list.heads) {
        const QString folder = valuationFolder(head, "TEST");
        if (head.damaged || filesOf(folder) != expected)
            missing += QString("copy %1 is listed without being whole; ").arg(head.cislo1);
        if (int(head.cislo1) == done)
            isThere = true;
        else
            QDir(folder).removeRecursively(); // judged, and in the way of more
    }
    return isThere ? missing : missing + QString("copy %1").arg(done);
}

QString archiveOf(int number)
{
    return place + QString("/archives/%1.zip").arg(number);
}

bool writeArchive(int number)
{
    Progress2 job;
    QFile::remove(archiveOf(number - 3));
    return ZipValuation(g_Posudek.folders.root, PhotoArchive::Packed, archiveOf(number), job) == 0;
}

QString missingArchive(int done)
{
    QString missing;
    for (const QString &name : fileNames(place + "/archives", "*.zip")) {
        ZipReader archive;
        bool isWhole = archive.load(place + "/archives/" + name) && archive.names().size() > 10;
        for (qsizetype index = 0; isWhole && index < archive.names().size(); ++index)
            isWhole = archive.read(index).has_value();
        if (!isWhole)
            missing += name + " can't be unpacked; ";
    }
    return done && !QFile::exists(archiveOf(done)) ? missing + archiveOf(done) : missing;
}

// ---- purchases: a deed each, at an office that outlives the kills and keeps the bill

constexpr const char *officeUrl = "BENCH_OFFICE", *officeCertificate = "BENCH_OFFICE_CERTIFICATE";

void logIn()
{
    if (g_WsdpLogin.isLoggedIn())
        return;
    folders().kn = place + "/KN";
    folders().own = place + "/own";
    QDir().mkpath(folders().kn);
    QDir().mkpath(folders().own);
    httpTrustAuthority(qgetenv(officeCertificate));
    services().wsdp = qEnvironmentVariable(officeUrl);
    g_WsdpPause = {};
    g_WsdpLogin.logInAndStore(0, {.user = "kancelar"}, WsdpServer::password, {});
}

bool hasDeed(int number)
{
    return !fileNames(folders().kn + "/LISTINY", QString("%1_*.pdf").arg(number)).isEmpty();
}

// As somebody who pays for what he has ordered, but orders nothing again.
bool writePurchase(int number)
{
    const user::Handler before = user::install([](const user::Message &message) {
        return message.heading.startsWith("Stáhnout") ? user::Answer::Yes : user::Answer::No;
    });
    logIn();
    wsdpOrderLists().deeds.items = {{quint64(number), {"V", quint32(number), 2020, 101}}};
    orderDeeds({});
    CUZK_WSDP_Sestavy list;
    list.refresh();
    std::vector<quint64> ordered;
    for (const WsdpReportRow &report : list.rows())
        if (report.isPreselected())
            ordered.push_back(report.id);
    list.download(ordered);
    user::install(before);
    return hasDeed(number);
}

QString missingPurchase(int done)
{
    logIn();
    QString missing;
    for (int number = 1; number <= done; ++number)
        if (!hasDeed(number))
            missing += QString("deed %1; ").arg(number);
    return missing;
}

int billedTwice(const WsdpServer &office)
{
    const QStringList orders = office.fieldsOf("generujVystupZeSbirkyListin");
    QStringList bought;
    for (const quint64 report : office.bill())
        bought += orders.at(qsizetype(report - WsdpServer::firstReport));
    return int(bought.removeDuplicates());
}

const std::vector<Kind> &kinds()
{
    static const std::vector<Kind> all = {
        {"parts", writeParts, missingParts},         {"cards", writeCards, missingCards},
        {"photographs", writePhotos, missingPhotos}, {"sheets", writeSheet, missingSheet},
        {"removals", writeRemoval, missingRemoval},  {"valuations", writeValuation, missingValuations},
        {"archives", writeArchive, missingArchive},  {"purchases", writePurchase, missingPurchase},
    };
    return all;
}

// ---- the program that is killed

void say(const QString &line)
{
    std::puts(qPrintable(line));
    std::fflush(stdout);
}

void openValuation(QObject &receiver)
{
    qputenv("XDG_DATA_HOME", (place + "/home").toLocal8Bit());
    folders().data = place + "/DATA";
    folders().temp = place + "/temp";
    QDir().mkpath(folders().data + '/' + group);
    connectDataCards(&receiver);
    valuationSteps().saving.add(400, "photos", PhotoAlbum::addChanged);
    valuationSteps().closing.add(400, "photos", [](PosudekData &) { PhotoAlbum::forgetAll(); });

    PosudkyList list{.year = 2026};
    list.LoadPosudkyList();
    if (!list.heads.empty()) {
        g_Posudek.Open(list.heads.front(), group);
        return;
    }
    PosudekBase identity;
    identity.rok = 2026;
    identity.nazev = "Dům";
    g_Posudek.Create(identity, group);
    g_Posudek.AddLVFiles(PosudekLVitem::Sheet, {{SAMPLES_DIR "/house_with_garden.xml"}});
    StartLoad(g_Posudek);
    g_Posudek.Save();
}

int writeUntilKilled(const Kind &kind, int done, bool isLast)
{
    bool isTold = false;
    user::install([&isTold](const user::Message &message) {
        if (message.buttons != user::Buttons::Ok)
            return user::Answer::Yes;
        say("missing " + QString(message.text).replace("\r\n", " "));
        isTold = true;
        return user::Answer::Ok;
    });
    QObject receiver;
    openValuation(receiver);
    if (const QString missing = kind.missing(done); !missing.isEmpty())
        say("missing " + missing);
    say("ready");
    isTold = false;
    for (int number = done + 1; !isLast; ++number) {
        if (!kind.write(number) || isTold) {
            say(QString("missing write %1, which failed").arg(number));
            return 1;
        }
        say(QString("done %1").arg(number));
    }
    g_Posudek.Close();
    return 0;
}

// ---- the one that kills

struct Result {
    int kills = 0, writes = 0, missing = 0;
};

Result killAgainAndAgain(const Kind &kind, int kills)
{
    const QTemporaryDir folder;
    Result result;
    for (; result.kills <= kills; ++result.kills) {
        const bool isLast = result.kills == kills, opensOnly = result.kills % 4 == 3 && !isLast;
        QProcess writer;
        writer.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        writer.start(QCoreApplication::applicationFilePath(),
                     {"--write", kind.name, folder.path(), QString::number(result.writes), isLast ? "last" : "on"});
        bool isReady = false;
        const auto read = [&] {
            while (writer.canReadLine()) {
                const QString line = QString::fromUtf8(writer.readLine()).trimmed(), rest = line.section(' ', 1);
                isReady |= line == "ready";
                if (line.startsWith("done "))
                    result.writes = rest.toInt();
                else if (line.startsWith("missing ")) {
                    ++result.missing;
                    std::fprintf(stderr, "%s, kill %d: %s\n", kind.name, result.kills, qPrintable(rest));
                }
            }
        };
        constexpr int longest = 60'000;
        const int mostWriting = platform::isNetworkPath(folder.path()) ? 5000 : 250;
        while (!isReady && !opensOnly && writer.waitForReadyRead(longest))
            read();
        if (isLast) {
            writer.waitForFinished(longest);
            break;
        }
        if (!isReady && !opensOnly)
            ++result.missing;
        QThread::usleep(QRandomGenerator::global()->bounded(mostWriting * 1000));
        writer.kill();
        writer.waitForFinished(longest);
        read();
    }
    return result;
}

} // namespace

int main(int argc, char **argv)
{
    const QCoreApplication application(argc, argv);
    QStringList arguments = application.arguments().mid(1);
    if (arguments.value(0) == "--write") {
        place = arguments.at(2);
        const auto kind = std::ranges::find(kinds(), arguments.at(1), &Kind::name);
        return writeUntilKilled(*kind, arguments.at(3).toInt(), arguments.at(4) == "last");
    }

    int kills = arguments.isEmpty() ? 1000 : arguments.takeFirst().toInt();
    std::vector<const Kind *> chosen;
    for (const Kind &kind : kinds())
        if (arguments.isEmpty() || arguments.contains(kind.name))
            chosen.push_back(&kind);
    const WsdpServer office;
    qputenv(officeUrl, services().wsdp->toUtf8());
    qputenv(officeCertificate, office.pem());
    std::vector<Result> results(chosen.size());
    std::vector<std::thread> killers;
    for (std::size_t index = 0; index < chosen.size(); ++index) {
        const int share = kills / int(chosen.size() - index);
        kills -= share;
        killers.emplace_back([&, index, share] { results[index] = killAgainAndAgain(*chosen[index], share); });
    }
    for (std::thread &killer : killers)
        killer.join();

    int missing = billedTwice(office);
    std::printf("billed twice: %d of %zu\n", missing, office.bill().size());
    std::puts("kind          kills   writes  missing");
    for (std::size_t index = 0; index < chosen.size(); ++index) {
        const auto &[killed, writes, lost] = results[index];
        std::printf("%-12s %6d %8d %8d\n", chosen[index]->name, killed, writes, lost);
        missing += lost;
    }
    return missing > 0;
}
