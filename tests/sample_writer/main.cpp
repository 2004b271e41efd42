// sample_writer FOLDER
// The folder is where the program keeps DATA, KN and _RUIAN_CACHE. What is there already stays as it is.
#include "foundation/files.h"
#include "support/sample_valuation.h"
#include "valuation/open/openvaluation.h"

#include <QDir>
#include <QFileInfo>
#include <QGuiApplication>
#include <QThread>

#include <iostream>

static bool copyMissing(const QString &source, const QString &target)
{
    return QFileInfo::exists(target) || (QDir().mkpath(QFileInfo(target).path()) && QFile::copy(source, target));
}

static bool copyFolder(const QString &source, const QString &target)
{
    bool done = QDir().mkpath(target);
    WalkFolder(source, Walk::FoldersDeep, "*.*", [&](const QString &name, const QString &subfolder) {
        done &= QDir().mkpath(target + '/' + subfolder + '/' + name);
    });
    WalkFolder(source, Walk::FilesDeep, "*.*", [&](const QString &name, const QString &subfolder) {
        const QString file = '/' + subfolder + '/' + name;
        done &= name == "lock.txt" || copyMissing(source + file, target + file);
    });
    return done;
}

// What lies in the samples' subfolders is no sheet to be loaded.
static bool copySheets(const QString &target)
{
    bool done = true;
    WalkFolder(SAMPLES_DIR, Walk::Files, "*.xml", [&](const QString &name, const QString &) {
        done &= copyMissing(QString(SAMPLES_DIR) + '/' + name, target + '/' + name);
    });
    return done;
}

static bool writeValuation(SampleValuation::Kind kind, const QString &folder)
{
    QThread::sleep(1); // a valuation's number is the second in which it was created
    const SampleValuation sample(kind);
    const QFileInfo written(g_Posudek.folders.root);
    const QString name = written.dir().dirName() + '/' + written.fileName();
    std::cout << g_Posudek.displayName.toStdString() << std::endl;
    return g_Posudek.Save() && copyFolder(written.filePath(), folder + "/DATA/TEST/" + name);
}

int main(int argc, char **argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication application(argc, argv);
    if (argc != 2) {
        std::cerr << "usage: sample_writer FOLDER\n";
        return 2;
    }
    const QString folder = QDir(QString::fromLocal8Bit(argv[1])).absolutePath();
    const QTemporaryDir territories;
    SampleTerritories::write(territories.path());
    const bool done = copyFolder(territories.path(), folder + "/_RUIAN_CACHE") && copySheets(folder + "/KN/LV")
                      && writeValuation(SampleValuation::House, folder)
                      && writeValuation(SampleValuation::Flats, folder)
                      && writeValuation(SampleValuation::Farm, folder);
    if (!done)
        std::cerr << "Not everything could be written to " << folder.toStdString() << '\n';
    return done ? 0 : 1;
}
